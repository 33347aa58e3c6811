import { signInApp, until } from '../../../scripts/testing/appSession';
import { startServer, type Colleague, type TestServer } from '../../../scripts/testing/server';
import { nextLogin } from '../../core/loginNumber';
import { getXmppDate } from '../../net/xmpp/time';
import { AppStore } from '../../root/store';
import { toggleActiveGroup } from '../sets/actions';
import { callForHelp, resumeCallsForHelp } from './callForHelp';

const { dispatch, getState } = AppStore;
const PATH = '/api/groups/chat/set';
let server: TestServer;
let bob: Colleague;
let me: string;

/** Long waits pass twenty times as fast. */
const hurry = () => {
  const wait = globalThis.setTimeout;
  const faster = (work: () => void, ms = 0) => wait(work, ms < 1000 ? ms : ms / 20);
  return jest.spyOn(globalThis, 'setTimeout').mockImplementation(faster as typeof setTimeout);
};

/** Gives the time that the call carries, by which it is told from another that arrives twice. */
const press = () => {
  const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.now());
  dispatch(callForHelp());
  const stamp = `stamp="${getXmppDate()}"`;
  clock.mockRestore();
  return stamp;
};

beforeAll(async () => {
  server = await startServer();
  bob = await server.signIn('bob');
  await bob.connect();
  ({ me } = await signInApp(server, 'alice'));
});
afterAll(() => server.stop());
afterEach(() => jest.restoreAllMocks());

test.each([
  ['behind a request that hangs', [{ delay: 20_000, isLost: true }], 'g1@group.localhost'],
  ['while the server is out of order', [{ status: 502 }, { status: 0 }, { status: 401 }], 'g1@group.localhost'],
  // It is passed on to everybody in the department.
  ['from my own workspace', [], 'd1@agency.localhost'],
])('a call for help %s arrives, and says so', async (_, faults, address) => {
  for (const fault of faults) await server.control('spoil', { path: PATH, ...fault });
  dispatch(toggleActiveGroup(address.startsWith('d') ? me : address));
  hurry();
  const stamp = press();
  expect(getState().emergencyAlert.calling).toHaveLength(1);
  await bob.frame('(~)EMERGENCY| Emergency Alert', `to="${address}"`, stamp);
  await until(({ emergencyAlert }) => emergencyAlert.calling.length === 0);
});

test('a call that was interrupted by a restart goes on, and then no more', async () => {
  await server.control('spoil', { path: PATH, status: 502, times: 1 });
  const stamp = press();
  const [call] = getState().emergencyAlert.calling;
  // Nobody waits any more for what another log-in has begun.
  nextLogin();
  dispatch({ type: 'CLEAR_STATE' });
  await dispatch(resumeCallsForHelp());
  expect(getState().emergencyAlert.calling).toEqual([call]);
  await bob.frame('(~)EMERGENCY|', stamp);
  await until(({ emergencyAlert }) => emergencyAlert.calling.length === 0);
  await dispatch(resumeCallsForHelp());
  expect(getState().emergencyAlert.calling).toEqual([]);
});
