/*
 * Checks what handleLinkData does to the chosen server, the route and the running session. The
 * tests share the real store, so each one starts from the state that beforeEach sets up: two saved
 * servers, home chosen, nobody signed in.
 */
import { clearState, setServer, setServers } from '../data/account/actions';
import { setRoute } from '../data/view/navigation';
import { dialogs, toasts } from '../platform/overlays';
import { setInitialLogin } from '../session/actions';
import { loadSession } from '../session/load';
import { session } from '../session/session';
import { handleLinkData } from './links';
import { AppStore } from './store';

const { dispatch, getState } = AppStore;
const servers = { home: { name: 'Home', address: 'home.test' }, away: { name: 'Away', address: 'away.test' } };

beforeAll(() => loadSession());
// clearState has to come first, since it would undo the others. The toasts are kept outside the
// store and are removed one by one.
beforeEach(() => {
  dispatch(clearState());
  dispatch(setServers(servers));
  dispatch(setServer('home'));
  dispatch(setRoute('/login'));
  dispatch(setInitialLogin(true));
  session.sessionActive = false;
  toasts.entries().forEach(({ id }) => toasts.remove(id));
});

const entity = (host: string) => ({ type: 'entity', payload: { host, address: { kind: 'chat', class: 'group', id: '7' } } }) as const;
const follow = (host: string) => handleLinkData(entity(host));
const logIn = (host: string, username: string, password?: string) =>
  ({ type: 'server_add', payload: { host, username, password } }) as const;
/**
 * Answers the open question with its last button, which is the one that adds the server. Nothing
 * else here empties dialogs, so the entry is removed too.
 */
const addServer = () => {
  const [{ id, value }] = dialogs.entries();
  dialogs.remove(id);
  value.buttons.at(-1)!.onPress!();
};

test("a link that names a saved server's id does not take its place", () => {
  handleLinkData({ type: 'server_add', payload: { id: 'home', host: 'evil.test' } });
  const { server, servers: now } = getState();
  expect(now).toMatchObject(servers);
  expect(now[server!]).toEqual({ name: 'evil.test', address: 'evil.test' });
});

test('who has signed in while a new server was offered stays with the own one', () => {
  follow('new.test');
  // Comes after follow, so that the sign-in happens while the question is still open.
  dispatch(setInitialLogin(false));
  dispatch(setRoute('/command/groups'));
  addServer();
  expect(getState()).toMatchObject({ server: 'home', route: '/command/groups' });
  expect(toasts.entries()[0].value).toContain('This link is for new.test');
});

// Each row gives the expected route, whether the session goes on, and the link. It goes on only
// for home.test with nothing new: another server, another name or a password ends it, while
// 'Alice' counts as 'alice'.
test.each([
  ['/login', false, entity('away.test')],
  ['/loggingIn', true, entity('home.test')],
  ['/login', false, logIn('away.test', 'alice')],
  ['/login', false, logIn('home.test', 'bob')],
  ['/login', false, logIn('home.test', 'alice', 'new')],
  ['/loggingIn', true, logIn('home.test', 'Alice')],
])("in the middle of alice's log-in this leads to %s: %s %j", (route, goesOn, link) => {
  Object.assign(session, { sessionActive: true, username: 'alice' });
  dispatch(setRoute('/loggingIn'));
  handleLinkData(link);
  expect([getState().route, session.sessionActive]).toEqual([route, goesOn]);
});
