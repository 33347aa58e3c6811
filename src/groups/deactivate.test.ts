/*
 * Checks against a test server which notices a user gets when sets end. A group is ended from this
 * session, then an incident from a second one, and the toasts must tell of the second alone.
 */
import { signInApp, until } from '../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { myGroups } from '../data/sets/selectors';
import { toasts } from '../platform/overlays';
import { AppStore } from '../root/store';
import { deactivate } from './deactivate';

const { dispatch, getState } = AppStore;
const [ALPHA, HARBOUR_FIRE] = ['g1@group.localhost', 'i1@incident.localhost'];
let server: TestServer;

beforeAll(async () => {
  server = await startServer();
  await (await signInApp(server, 'alice')).connect();
});
afterAll(() => server.stop());

test('whoever is in a set that ends is told once, though an incident takes its groups along, but not who has ended it', async () => {
  // With fewer than two groups in the incident, a single notice would prove nothing.
  const groups = Object.values(myGroups(getState())).filter(({ incident }) => incident === HARBOUR_FIRE);
  expect(groups.length).toBeGreaterThan(1);
  await dispatch(deactivate(getState().groups[ALPHA], true));
  await until((state) => !(ALPHA in myGroups(state)));

  // The same user, but past this store: nothing here knows that the end was her own.
  const elsewhere = await server.signIn('alice');
  await elsewhere.post('/api/incidents/deactivate', { jid: HARBOUR_FIRE, archive: 't' });
  const notices = () => toasts.entries().map(({ value }) => value);
  await until(() => notices().length > 0);
  expect(notices()).toEqual(['You have been removed from Harbour Fire']);
});
