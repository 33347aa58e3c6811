/*
 * Sends calls for help from alice's app through a test server and watches bob's connection for
 * their arrival. A call counts as finished when its id leaves `calling`, whether it was delivered
 * or given up. The server, both sign-ins and the store are shared by all tests, so the workspace
 * made active in one is still there for the next.
 */
import { signInApp, until } from '../../../scripts/testing/appSession';
import { startServer, type Colleague, type TestServer } from '../../../scripts/testing/server';
import { nextLogin } from '../../core/loginNumber';
import { getXmppDate } from '../../net/xmpp/time';
import { dialogs } from '../../platform/overlays';
import { AppStore } from '../../root/store';
import { toggleActiveGroup } from '../sets/actions';
import { callForHelp, resumeCallsForHelp } from './callForHelp';

const { dispatch, getState } = AppStore;
const PATH = '/api/groups/chat/set';
const [ALPHA, BRAVO, DEPARTMENT] = ['g1@group.localhost', 'g2@group.localhost', 'd1@agency.localhost'];
let server: TestServer;
let bob: Colleague;

/** Long waits pass twenty times as fast. */
const hurry = () => {
  // Taken before the spy is set: a call to the global inside `faster` would otherwise come back to
  // itself without end.
  const wait = globalThis.setTimeout;
  // A wait of 20,000 ms takes 1,000, while one of 999 stays as it is.
  const faster = (work: () => void, ms = 0) => wait(work, ms < 1000 ? ms : ms / 20);
  return jest.spyOn(globalThis, 'setTimeout').mockImplementation(faster as typeof setTimeout);
};

/** Gives the time that the call carries, by which it is told from another that arrives twice. */
const press = () => {
  // Both clocks stand still until the stamp is made, so it names the same instant as the `delay`
  // that `callForHelp` writes. A tick between the two could make the expected frame differ from
  // the one sent.
  const clocks = [jest.spyOn(Date, 'now').mockReturnValue(Date.now()), jest.spyOn(performance, 'now').mockReturnValue(performance.now())];
  dispatch(callForHelp());
  const stamp = `stamp="${getXmppDate()}"`;
  clocks.forEach((clock) => clock.mockRestore());
  return stamp;
};

beforeAll(async () => {
  server = await startServer();
  bob = await server.signIn('bob');
  await bob.connect();
  await signInApp(server, 'alice');
});
afterAll(() => server.stop());
afterEach(() => jest.restoreAllMocks());

test.each([
  ['behind a request that hangs', [{ delay: 20_000, isLost: true }], ALPHA, ALPHA],
  ['while the server is out of order', [{ status: 502 }, { status: 0 }, { status: 401 }], ALPHA, ALPHA],
  // It is passed on to everybody in the department.
  ['from my own workspace', [], 'alice@localhost', DEPARTMENT],
  ['from a group that has let me go, which I cannot know,', [], BRAVO, DEPARTMENT],
])('a call for help %s arrives, and says so', async (_, faults, workspace, address) => {
  for (const fault of faults) await server.control('spoil', { path: PATH, ...fault });
  await server.control('join', { user: 'alice', set: BRAVO, affiliation: 'none' });
  dispatch(toggleActiveGroup(workspace));
  hurry();
  const stamp = press();
  // The call is listed synchronously, before any request has been answered.
  expect(getState().emergencyAlert.calling).toHaveLength(1);
  await bob.frame('(~)EMERGENCY| Emergency Alert', `to="${address}"`, stamp);
  await until(({ emergencyAlert }) => emergencyAlert.calling.length === 0);
});

test('only a call that the own workspace does not take either is given up, with the reason', async () => {
  // One refusal is for the active workspace, the other for alice's own, which is tried next. A
  // reason makes each an answer, so neither is repeated. This needs an active workspace other than
  // her own, or the first refusal would already be final.
  await server.control('spoil', { path: PATH, status: 400, reason: 'Nobody may write', times: 2 });
  press();
  await until(({ emergencyAlert }) => emergencyAlert.calling.length === 0);
  expect(dialogs.entries().map(({ value }) => [value.title, value.text])).toEqual([['Failed to send message', 'Nobody may write']]);
});

test('a call that was interrupted by a restart goes on, and then no more', async () => {
  // A 502 without a reason is no answer, so the call stays in the table.
  await server.control('spoil', { path: PATH, status: 502, times: 1 });
  const stamp = press();
  const [call] = getState().emergencyAlert.calling;
  // Nobody waits any more for what another log-in has begun.
  nextLogin();
  // Empties `calling` as a restart would. Only the stored record can bring the call back, and it
  // must come with the same id.
  dispatch({ type: 'CLEAR_STATE' });
  await dispatch(resumeCallsForHelp());
  expect(getState().emergencyAlert.calling).toEqual([call]);
  await bob.frame('(~)EMERGENCY|', stamp);
  await until(({ emergencyAlert }) => emergencyAlert.calling.length === 0);
  // Delivery has removed the record, so there is nothing left to resume.
  await dispatch(resumeCallsForHelp());
  expect(getState().emergencyAlert.calling).toEqual([]);
});
