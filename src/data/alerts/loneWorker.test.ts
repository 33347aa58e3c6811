/*
 * Checks that a lone worker's sign of life survives a failed request, but not its own expiry.
 * `ask` first brings the app into `no-response`, and the outcome is read from the `vigilance`
 * state, since `checkIn` swallows its errors.
 */
import { signInApp, until } from '../../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../../scripts/testing/server';
import { AppStore } from '../../root/store';
import { LoneWorkerService } from './loneWorker';

const PATH = '/vigilance/checkin';
const worker = new LoneWorkerService();
let server: TestServer;

beforeAll(async () => {
  server = await startServer();
  await (await signInApp(server, 'alice')).connect();
});
afterAll(() => server.stop());
afterEach(() => jest.restoreAllMocks());

const ask = async () => {
  await server.control('vigilance', { user: 'alice', state: 'no-response' });
  await until(({ vigilance }) => vigilance === 'no-response');
};

test.each([
  ['without a connection', 0],
  ['while the server is out of order', 502],
  ['after the server has ended the session', 401],
])('a sign of life that is given %s arrives later', async (_, status) => {
  await ask();
  await server.control('spoil', { path: PATH, status });
  await worker.checkIn();
  await until(({ vigilance }) => vigilance === 'active');
});

test('a sign of life that is two minutes old does not call off the search', async () => {
  await ask();
  await server.control('spoil', { path: PATH, status: 502 });
  const pressed = Date.now();
  // Not awaited yet: `checkIn` fixes its deadline before it first waits, and the clock must jump
  // only after that.
  const over = worker.checkIn();
  // Just past the 120,000 ms for which the sign is good, so `isWanted` turns false and no further
  // try is made.
  jest.spyOn(Date, 'now').mockReturnValue(pressed + 120_001);
  await over;
  // Whatever the server has made of it would come before this.
  await server.control('write', { user: 'bob', set: 'g1@group.localhost', text: 'Where are you?' });
  // Bob's message serves as a marker: once it is here, an earlier change of state would be too.
  await until(({ newMessages }) => 'g1@group.localhost' in newMessages);
  expect(AppStore.getState().vigilance).toBe('no-response');
});
