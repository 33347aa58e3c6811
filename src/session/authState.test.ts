/*
 * Runs the auth state against a test server, together with the real store and what is saved on the
 * device. Each test starts with a fresh auth object from openApp, and compares what it exposes
 * with the store, the stored credentials or the server's own view from whoAmI. Delayed, refused or
 * unreachable log-ins open the gaps in which a test acts while one is still running. Store,
 * session and server are shared, so a full sign-out follows each test.
 */
import { types } from 'node:util';
import { until } from '../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { Config } from '../core/deviceConfig';
import { setServer, setServers } from '../data/account/actions';
import { caches, documents, uploadsFolder } from '../data/files/folders';
import { LocalDatabase } from '../net/database';
import { buildEndpoint } from '../net/servers';
import { Files } from '../platform/files';
import type { OpenIdConfig } from '../platform/openid';
import { dialogs } from '../platform/overlays';
import { ServiceManager } from '../platform/service';
import { AppStore } from '../root/store';
import { createAuth } from './authState';
import { getStoredAuth } from './credentials';
import { OIDCAuthService } from './openid';
import { session } from './session';
import { AuthApi } from './sessionApi';

const { dispatch, getState } = AppStore;
const ann = { type: 'native', username: 'alice', password: 'password' } as const;

let server: TestServer;
let auth: ReturnType<typeof createAuth>;

/** What a fresh start of the app does once it knows its server. */
const openApp = async () => {
  // Assigned before restore is awaited, so a test that has not awaited openApp can already watch
  // the new object. Only this object is new; store and session stay.
  auth = createAuth();
  await auth.restore(server.address);
  return auth.get();
};

/** A log-in whose request is on its way. */
const askServer = async () => {
  const ask = jest.spyOn(globalThis, 'fetch');
  const login = auth.get().signIn(ann);
  const isAsked = () => ask.mock.calls.some(([url]) => String(url).endsWith('/user/login'));
  // Yields to the event loop until the request has gone out. setImmediate stays real where a test
  // fakes the timers, so this ends there too.
  while (!isAsked()) await new Promise(setImmediate);
  ask.mockRestore();
  // Wrapped in an object, since an async function that returned the promise itself would not
  // complete before the log-in did.
  return { login };
};

/** Whom the server takes this device for. */
const whoAmI = async () => {
  const reply = await fetch(buildEndpoint('/api/requestItems'), {
    method: 'POST',
    headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
    body: 'q={"me":1}',
  });
  return reply.ok ? (await reply.json()).query.me.jid : reply.status;
};

beforeAll(async () => {
  server = await startServer();
  dispatch(setServers({ 1: { name: 'Test', address: server.address }, 2: { name: 'Elsewhere', address: 'elsewhere.test' } }));
});
afterAll(() => server.stop());

beforeEach(async () => {
  localStorage.clear();
  dispatch(setServer('1'));
  await openApp();
});
// Reads auth late, so it ends the newest object that a test has opened. The sign-out takes a new
// turn, which makes a log-in still under way count for nothing.
afterEach(() => auth.get().signOut(true));

test('who signs in stays signed in until signing out, and is forgotten only on request', async () => {
  await auth.get().signIn(ann);
  expect(auth.get()).toMatchObject({ username: 'alice', authenticationState: ann, authorizationState: { isAuthorized: true } });
  expect(getState()).toMatchObject({ route: '/permission-wizard', authentication: { status: 'success' } });
  expect(await whoAmI()).toBe('alice@localhost');
  const { myResource } = getState();

  expect(await openApp()).toMatchObject({ authorizationState: { isAuthorized: true } });
  expect(getState().myResource).toBe(myResource);

  await auth.get().signOut();
  // signOut does not wait for the server to end the session, so without this whoAmI could still be
  // answered as alice.
  await session.serverLogout;
  expect(getState()).toMatchObject({ route: '/login', capabilities: {} });
  expect(await whoAmI()).toBe(401);
  expect(await openApp()).toMatchObject({ username: 'alice', authenticationState: ann, authorizationState: null });

  await auth.get().reauthorize();
  expect(auth.get().authorizationState).toEqual({ isAuthorized: true });
  await auth.get().signOut(true);
  expect(await openApp()).toMatchObject({ username: null, authenticationState: null });
  expect(await getStoredAuth('alice', server.address)).toBeNull();
});

test.each([
  ['alice', 'wrong', 'INCORRECT_CREDENTIALS'],
  ['dave', 'password', 'ACCOUNT_LOCKED'],
  ['erin', 'password', 'TOO_MANY_ATTEMPTS'],
])('%s with the password "%s" is told why not', async (username, password, code) => {
  await auth.get().signIn({ type: 'native', username, password });
  expect(auth.get()).toMatchObject({ authenticationState: { code }, authorizationState: null });
  // adopt runs only after a log-in has succeeded, so the refused password was never saved and a
  // restart finds nothing.
  expect(await openApp()).toMatchObject({ authenticationState: null });
});

test('a server that is too old is refused with a notice, and the form stays as it is', async () => {
  await auth.get().signIn({ ...ann, username: 'old' });
  expect(dialogs.entries().at(-1)?.value.title).toBe('Error: Server is outdated');
  expect(auth.get().authenticationState).toBeNull();
  expect(getState().route).toBe('/login');
});

test('who was signed in is signed in again as soon as the network is back, after a restart and after a touch', async () => {
  const page = new EventTarget();
  globalThis.window = page as typeof window;
  await auth.get().signIn(ann);
  const waiting = (isWaiting: boolean) => until(() => auth.get().waitsForNetwork === isWaiting);
  for (const begin of [openApp, () => auth.get().reauthorize()]) {
    await server.control('unreachable', { unreachable: true });
    const login = begin();
    await waiting(true);
    expect(auth.get()).toMatchObject({ authenticationState: ann, authorizationState: null });
    await server.control('unreachable', { unreachable: false });
    // Fired only once the server can be reached: the event ends the pause at once, and another
    // failed attempt would pause for up to 15 seconds.
    page.dispatchEvent(new Event('online'));
    await login;
    expect(auth.get()).toMatchObject({ waitsForNetwork: false, authorizationState: { isAuthorized: true } });
    await auth.get().signOut();
    void Config.set('autoLogin', '1');
  }
  await server.control('unreachable', { unreachable: true });
  const login = auth.get().reauthorize();
  await waiting(true);
  // Takes a new turn, so when the pause ends the loop finds itself no longer current and stops
  // without another attempt.
  await auth.get().switchUser();
  await server.control('unreachable', { unreachable: false });
  page.dispatchEvent(new Event('online'));
  await login;
  expect(auth.get()).toMatchObject({ username: null, authenticationState: null, waitsForNetwork: false });
});

test('a password cannot be renewed, so the log-in does not wait for that when the server takes it for ended tokens', async () => {
  await auth.get().signIn(ann);
  // If this reason leads to a renewal, renew throws a plain Error for a native state.
  // logInWhenPossible pauses only for NETWORK_ERROR, so it passes that on, and restore ends the
  // service but keeps the state for the form.
  await server.control('spoil', { path: '/user/login', status: 400, reason: 'Userinfo request failed: 401' });
  expect(await openApp()).toMatchObject({ authenticationState: ann, authorizationState: null });
});

test('nothing keeps running for whoever turns to a provider while the app waits for the network, and gives up there', async () => {
  const page = new EventTarget();
  globalThis.window = page as typeof window;
  await auth.get().signIn(ann);
  await auth.get().signOut();
  await server.control('unreachable', { unreachable: true });
  const login = auth.get().reauthorize();
  await until(() => auth.get().waitsForNetwork);
  // Spied on only once the log-in waits, so the call comes from the failed sign-in: the older
  // log-in leaves its loop quietly and never reaches showFailure.
  const stop = jest.spyOn(ServiceManager, 'stopService');
  jest.spyOn(OIDCAuthService, 'signIn').mockRejectedValueOnce(new Error('Cancelled'));
  await auth.get().signIn({ type: 'oidc', providerId: '1', config: {} as OpenIdConfig });
  expect(stop).toHaveBeenCalled();
  await server.control('unreachable', { unreachable: false });
  page.dispatchEvent(new Event('online'));
  await login;
});

test('a press on the button waits for the log-in that the app has begun by itself, and is told why that fails', async () => {
  await auth.get().signIn(ann);
  await auth.get().signOut();
  await Config.set('autoLogin', '1');
  for (const press of [async () => {}, () => auth.get().reauthorize()]) {
    await server.control('spoil', { path: '/user/login', status: 400, reason: 'This account is locked', delay: 300 });
    const ask = jest.spyOn(AuthApi, 'login');
    const start = openApp();
    await until(() => ask.mock.calls.length > 0);
    expect(auth.get()).toMatchObject({ authenticationState: ann, logsInAgain: true });
    await press();
    await start;
    // In the second round the press joins the running attempt through again, as logsInAgain is
    // true and nothing waits for the network.
    expect(ask).toHaveBeenCalledTimes(1);
    ask.mockRestore();
  }
  // reauthorize hands the error to showFailure, while restore alone swallows it. The round without
  // a press therefore left autoLogin at 1, and the second start could log in by itself.
  expect(auth.get()).toMatchObject({ authenticationState: { code: 'ACCOUNT_LOCKED' }, logsInAgain: false });
});

test.each([
  ['another network is found', 'window', 'online', () => auth.get().reauthorize()],
  ['the user comes back to the app', 'document', 'visibilitychange', () => auth.get().signIn(ann)],
] as const)('a log-in that fails after %s begins anew at once', async (_, place, event, logIn) => {
  const page = new EventTarget();
  globalThis[place] = page as any;
  await auth.get().signIn(ann);
  await auth.get().signOut();
  await session.serverLogout;
  await server.control('spoil', { path: '/user/login', status: 503, delay: 300 });
  const pauses = jest.spyOn(globalThis, 'setTimeout');
  const ask = jest.spyOn(globalThis, 'fetch');
  const login = logIn();
  await until(() => ask.mock.calls.length > 0);
  // Comes while the first attempt is unanswered and sets hasChance, so the 503 leads straight to
  // the next attempt. Without it, reauthorize would pause for 15,000 ms and the typed sign-in
  // would report the failure.
  page.dispatchEvent(new Event(event));
  await login;
  expect(auth.get().authorizationState).toEqual({ isAuthorized: true });
  expect(pauses.mock.calls.map(([, ms]) => ms)).not.toContain(15_000);
  jest.restoreAllMocks();
});

test('only the newest log-in counts, whatever the server answers last', async () => {
  await server.control('spoil', { path: '/user/login', delay: 300 });
  const first = auth.get().signIn(ann);
  // signIn takes its turn synchronously, so this one has overtaken the first before loadSession
  // resolves for it. The first then returns from logIn without an error, and both promises
  // complete.
  const second = auth.get().signIn({ ...ann, username: 'frank' });
  await Promise.all([first, second]);
  expect(auth.get()).toMatchObject({ username: 'frank', authenticationState: { username: 'frank' } });
  expect(await whoAmI()).toBe('frank@localhost');
});

// In the last row dispatch returns the action, which is truthy, so restore gets the address after
// the store has switched to server 2.
test.each([
  ['signs out', () => auth.get().signOut(true)],
  ['leaves the account to another user', () => auth.get().switchUser()],
  ['chooses another server', () => auth.restore(dispatch(setServer('2')) && 'elsewhere.test')],
])('a log-in that is answered after the user %s comes to nothing', async (_, leave) => {
  await server.control('spoil', { path: '/user/login', delay: 200 });
  const { login } = await askServer();
  await leave();
  await login;
  expect(auth.get()).toMatchObject({ authenticationState: null, authorizationState: null });
  expect(getState().route).toBe('/login');
  expect(await getStoredAuth('alice', server.address)).toBeNull();
  dispatch(setServer('1'));
  // The server may have accepted the late log-in, so its session has to end there before 401 can
  // be expected.
  await session.serverLogout;
  expect(await whoAmI()).toBe(401);
});

test('a password is never offered to another server', async () => {
  await auth.get().signIn(ann);
  await auth.get().signOut();
  // The username is kept for the whole device, but credentials are looked up by username and
  // address, so alice comes back without a password.
  await auth.restore('elsewhere.test');
  expect(auth.get()).toMatchObject({ username: 'alice', authenticationState: null });
});

test('a link prepares the log-in that it names, but not while somebody is signed in', async () => {
  const link = (username: string, password?: string) =>
    auth.followLink({ type: 'server_add', payload: { host: 'elsewhere.test', username, password } });
  await auth.get().signIn(ann);
  await link('frank', 'secret');
  // The next start must not sign in there by itself.
  expect(await Config.get('autoLogin')).toBe('0');
  // followLink has already set this address and a usable state, so restore returns at once. The
  // saved copy would bring isUntried along, and toEqual would fail.
  await auth.restore('elsewhere.test');
  expect(auth.get().authenticationState).toEqual({ type: 'native', username: 'frank', password: 'secret' });
  await link('grace');
  expect(auth.get()).toMatchObject({ username: 'grace', authenticationState: null });

  await auth.get().signIn(ann);
  // signIn alone leaves the initial login open, which is why the links above came through. Once it
  // is closed, followLink returns before it touches the state.
  dispatch({ type: 'SET_INITIAL_LOGIN', initialLogin: false });
  await link('frank', 'secret');
  expect(auth.get()).toMatchObject({ username: 'alice', authenticationState: ann });
});

test('a link that brings nothing new ends no log-in that the app makes by itself, however early it comes', async () => {
  await auth.get().signIn(ann);
  for (const isEarly of [true, false]) {
    await auth.get().signOut();
    await session.serverLogout;
    await Config.set('autoLogin', '1');
    await server.control('spoil', { path: '/user/login', delay: 200 });
    const start = openApp();
    if (!isEarly) await until(() => auth.get().logsInAgain);
    // Host and name match the last log-in, apart from the capital letter, and no password comes
    // along, so followLink returns before giveUp. Otherwise it would take a new turn and set
    // autoLogin to 0.
    await auth.followLink({ type: 'server_add', payload: { host: server.address, username: 'Alice' } });
    expect(await start).toMatchObject({ authorizationState: { isAuthorized: true } });
    expect(await Config.get('autoLogin')).toBe('1');
  }
});

test('a password that a link has left here signs in nobody who does not press, however often links lead to its server', async () => {
  await auth.followLink({ type: 'server_add', payload: { host: 'elsewhere.test', username: 'alice', password: 'secret' } });
  // Moves the auth object to the test server's address, so the restore below has to read the saved
  // password again. The name stays alice, under which the link stored it for the other server.
  await auth.get().signIn(ann);
  await auth.get().signOut();
  // With autoLogin on, only the isUntried mark of the saved password keeps the app from signing
  // in.
  await Config.set('autoLogin', '1');
  const ask = jest.spyOn(AuthApi, 'login');
  void auth.restore('elsewhere.test');
  await until(() => auth.get().authenticationState);
  expect(auth.get()).toMatchObject({ authenticationState: { password: 'secret' }, logsInAgain: false });
  expect(ask).not.toHaveBeenCalled();
  ask.mockRestore();
});

test('a server that does not tell the name leaves the account under the name that was entered', async () => {
  const { login } = AuthApi;
  jest.spyOn(AuthApi, 'login').mockImplementationOnce(async (...given) => ({ ...(await login(...given)), username: undefined }));
  await auth.get().signIn(ann);
  expect(await getStoredAuth('alice', server.address)).toEqual(ann);
});

test('a server that does not answer keeps nobody waiting', async () => {
  await server.control('spoil', { path: '/user/login', delay: 1000 });
  // Has to come before the request, so that its time limit runs on a faked timer. setImmediate
  // stays real because askServer loops on it.
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'nextTick', 'queueMicrotask', 'Date'] });
  const { login } = await askServer();
  jest.advanceTimersByTime(10_000);
  await login;
  jest.useRealTimers();
  expect(auth.get().authenticationState).toMatchObject({ code: 'NETWORK_ERROR' });
});

test('a saved password cannot be read on the device, and after the sign-out nothing tells whose account it was', async () => {
  await auth.get().signIn({ type: 'native', username: 'carol', password: 'password' });
  await auth.get().updatePassword('new-secret');
  expect(await getStoredAuth('carol', server.address)).toMatchObject({ password: 'new-secret' });
  expect(await readDevice()).not.toContain('new-secret');
  // The first three files go with the account, while the one that waits for its upload stays; the
  // four results at the end follow this order.
  const [opened, waiting] = [
    [`${documents()}/5/plan.pdf`, `${caches()}/roof.jpg`, `${Files.caches}/Camera/roof.jpg`],
    `${uploadsFolder()}/1/roof.jpg`,
  ];
  for (const path of [...opened, waiting]) await Files.write(path, new Uint8Array(1));
  const pictures = LocalDatabase.getTable('whiteboards');
  await pictures.set('roof', 'picture');
  await auth.get().signOut(true);
  expect(await pictures.get('roof')).toBeUndefined();
  expect(await readDevice()).not.toMatch(/carol|new-secret/);
  expect(await Promise.all([...opened, waiting].map(Files.exists))).toEqual([false, false, false, true]);
});

/** All that somebody sees who opens the browser's files. */
const readDevice = async () => {
  const answer = <T>(request: IDBRequest<T>) => new Promise<T>((resolve) => (request.onsuccess = () => resolve(request.result)));
  // As a replacer this turns binary values into one character per byte, so the bytes 110, 101, 119
  // read as "new". Otherwise an ArrayBuffer would become {} and a password in plain bytes would go
  // unnoticed.
  const asText = (_key: string, value: any) =>
    types.isAnyArrayBuffer(value) || types.isTypedArray(value) ? Buffer.from(value as ArrayBuffer).toString('latin1') : value;
  const texts = [JSON.stringify({ ...localStorage })];
  for (const { name } of await indexedDB.databases()) {
    const db = await answer(indexedDB.open(name!));
    for (const store of db.objectStoreNames) {
      texts.push(name!, JSON.stringify(await answer(db.transaction(store).objectStore(store).getAll()), asText));
    }
    db.close();
  }
  return texts.join();
};
