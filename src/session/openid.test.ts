/*
 * Signs a user in at a test provider and follows the tokens through restore, renewal, reconnect
 * and sign-out. The tests share one `auth`, the app's store and one server, whose next answers are
 * spoiled by `server.control`. Around each test, frank is signed in with fresh tokens and signed
 * out again. Renewals are not waited for: the spy `schedule` records the callback that the app
 * hands to `scheduleTokenRefresh`, and the tests call it themselves.
 */
import { until } from '../../scripts/testing/appSession';
import { browser } from '../../scripts/testing/provider';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { setServer, setServers } from '../data/account/actions';
import { ServiceRegistry } from '../data/services';
import type { OIDCState } from '../data/storedSettings';
import { OpenIdClient } from '../platform/openid';
import { dialogs } from '../platform/overlays';
import { AppStore } from '../root/store';
import { SessionManager } from './SessionManager';
import { createAuth } from './authState';
import { getStoredAuth, saveAuth } from './credentials';
import { OIDCAuthService } from './openid';
import { preLoginCheck } from './preLogin';
import { reconnect } from './reconnect';
import { cancelReconnect, session } from './session';

// Jest lifts these mocks above the imports, so the factories load the module themselves instead of
// using an imported name.
jest.mock('expo-crypto', () => jest.requireActual('../../scripts/testing/provider').crypto);
jest.mock('expo-constants', () => ({}));
jest.mock('expo-web-browser', () => jest.requireActual('../../scripts/testing/provider').browser);

const { dispatch, getState } = AppStore;
const auth = createAuth();
/**
 * Holds only while somebody is signed in: after a cancelled sign-in there is an error code here,
 * and after a sign-out null.
 */
const stateOf = () => auth.get().authenticationState as OIDCState;
const tokens = { idToken: expect.any(String), accessToken: expect.any(String), refreshToken: expect.any(String) };

/**
 * The real method still runs. Of each call, the second argument is the callback that renews and
 * the result is the function that cancels.
 */
const schedule = jest.spyOn(OIDCAuthService, 'scheduleTokenRefresh');

let server: TestServer;

const signIn = async (person?: string) => {
  // Has to be set before the provider's page opens; `undefined` stands for somebody who closes it.
  browser.person = person;
  // Fills `oidProviders`, from which the next line takes the first provider.
  await preLoginCheck();
  const [{ id, issuer, clients }] = getState().settings.oidProviders;
  const { id: clientId, secret: clientSecret, redirectUrl, scopes, usePKCE } = clients[0];
  return auth.get().signIn({ type: 'oidc', providerId: id, config: { issuer, clientId, clientSecret, redirectUrl, scopes, usePKCE } });
};

/** Starts the app anew with other tokens than those that were saved. */
const reopenWith = async (change: Partial<OIDCState['tokenResponse']>, clientId = stateOf().config.clientId) => {
  // Taken before anything is saved or restored, so that what `change` does not name stays as it
  // was: with only `idToken` given, the refresh token is still good.
  const state = stateOf();
  const tokenResponse = { ...state.tokenResponse, ...change };
  await saveAuth('frank', server.address, { ...state, config: { ...state.config, clientId }, tokenResponse });
  await auth.restore('elsewhere.test');
  await auth.restore(server.address);
};

beforeAll(async () => {
  server = await startServer();
  dispatch(setServers({ 1: { name: 'Test', address: server.address } }));
  dispatch(setServer('1'));
});
beforeEach(() => signIn('frank'));
afterEach(async () => {
  await auth.get().signOut(true);
  // The log-out at the server goes on after `signOut`; without this wait it could run into the
  // sign-in of the next test.
  await session.serverLogout;
});
afterAll(() => server.stop());

test("the provider's word is enough to be signed in", () => {
  expect(auth.get()).toMatchObject({ username: 'frank', authorizationState: { isAuthorized: true } });
  expect(stateOf().tokenResponse).toMatchObject(tokens);
});

test('who closes the page of the provider is not signed in', async () => {
  await signIn(undefined);
  expect(auth.get()).toMatchObject({ authenticationState: { code: 'cancelled' }, authorizationState: null });
});

test('tokens that the server no longer takes are renewed, and the user comes back signed in', async () => {
  await reopenWith({ idToken: 'ended' });
  expect(auth.get().authorizationState).toEqual({ isAuthorized: true });
  // The renewed tokens have to be saved too: a refresh token is taken only once, so the next start
  // could do nothing with the old one.
  expect(await getStoredAuth('frank', server.address)).toEqual(stateOf());
  expect(stateOf().tokenResponse).toMatchObject(tokens);
});

/** Pauses of about this length are over at once. */
const skipPauses = (longest: number) => {
  // Kept from before the spy, since `hurry` would otherwise call itself without end.
  const wait = globalThis.setTimeout;
  // With 15,000 as `longest`, waits of 14,001 to 15,000 ms end at once, while one of 14,000 or
  // 15,001 keeps its length. Other timeouts are thus not cut short.
  const hurry = (work: () => void, ms = 0) => wait(work, ms > longest - 1000 && ms <= longest ? 0 : ms);
  return jest.spyOn(globalThis, 'setTimeout').mockImplementation(hurry as typeof setTimeout);
};

const [DISCOVERY, TOKENS] = ['/oidc/.well-known/openid-configuration', '/oidc/token'];

test.each([
  ['the provider is out of order', [{ path: DISCOVERY, status: 503 }]],
  ['the provider gives no tokens', [{ path: TOKENS, status: 503 }]],
  ['the line is gone', [{ path: TOKENS, status: 0 }]],
  [
    'the server is out of order after that',
    [
      { path: '/user/login', status: 400, reason: 'ID token validation error' },
      { path: '/user/login', status: 503 },
    ],
  ],
])('whoever comes back with ended tokens while %s is signed in as soon as that is over', async (_, faults) => {
  const pauses = skipPauses(15_000);
  // The order counts for the two faults at the same path: the refusal leads to a renewal, and the
  // 503 meets the log-in with the renewed tokens.
  for (const fault of faults) await server.control('spoil', fault);
  await reopenWith({ idToken: 'ended' });
  pauses.mockRestore();
  expect(auth.get()).toMatchObject({ authorizationState: { isAuthorized: true }, waitsForNetwork: false });
});

test.each([
  ['the person', { refreshToken: 'made up' }, undefined],
  ['the app', {}, 'unknown'],
])('a provider that no longer takes %s ends the log-in', async (_, change, clientId) => {
  await reopenWith({ ...change, idToken: 'ended' }, clientId);
  expect(auth.get()).toMatchObject({ authorizationState: null, waitsForNetwork: false, logsInAgain: false });
  await auth.get().reauthorize();
  // The code is that of the server's refusal, not of the provider's: `renewRefused` throws the
  // former when waiting cannot help.
  expect(auth.get().authenticationState).toMatchObject({ code: 'ID_TOKEN_VALIDATION_ERROR' });
});

/** What happens a minute before the tokens end. */
const renewalBegins = async () => {
  // Cleared, so that `results[0]` below is the renewal started here and not an earlier one.
  const ask = jest.spyOn(OpenIdClient, 'refresh').mockClear();
  schedule.mock.lastCall![1]();
  await until(() => ask.mock.results.length);
  // Wrapped in an object, because an async function that returned the promise itself would make
  // the caller wait for the end of the renewal.
  return { renewal: ask.mock.results[0].value as Promise<unknown> };
};

test('tokens are renewed before they end', async () => {
  const { accessToken } = stateOf().tokenResponse;
  await renewalBegins();
  await until(() => stateOf().tokenResponse.accessToken !== accessToken);
  expect(stateOf().tokenResponse).toMatchObject(tokens);
});

test('a provider that is out of order when the tokens are to be renewed is asked again', async () => {
  const { accessToken } = stateOf().tokenResponse;
  const pauses = skipPauses(60_000);
  await server.control('spoil', { path: DISCOVERY, status: 503 });
  schedule.mock.lastCall![1]();
  await until(() => stateOf().tokenResponse.accessToken !== accessToken);
  pauses.mockRestore();
});

test('a renewal that ends after the sign-out brings nobody back', async () => {
  const { renewal } = await renewalBegins();
  await auth.get().signOut(true);
  await renewal;
  // Lets whatever waits for the same renewal run first, so that a late result would already be in
  // place when the checks look.
  await new Promise(setImmediate);
  expect(auth.get().authenticationState).toBeNull();
  expect(await getStoredAuth('frank', server.address)).toBeNull();
});

test.each([
  ['the first of the two tokens ends', 10, 5, 4],
  ['they are about to end, so the server tells', 10, 0.5, undefined],
])('the moment of a renewal: %s', (_, idToken, accessToken, minutes) => {
  jest.useFakeTimers();
  // The clock stands still under fake timers, so the moments come out exact.
  const at = (left: number) => Date.now() + left * 60_000;
  const state = stateOf();
  // `exp` counts seconds and the other field is an ISO date. Tokens with 10 and 5 minutes left
  // give min(10, 5) - 1 = 4 minutes; with 0.5 minutes left the delay is negative and no timer is
  // set.
  const tokenResponse = {
    idToken: `head.${btoa(JSON.stringify({ exp: at(idToken) / 1000 }))}.signature`,
    accessTokenExpirationDate: new Date(at(accessToken)).toISOString(),
  };
  const refresh = jest.fn();
  const cancel = OIDCAuthService.scheduleTokenRefresh({ ...state, tokenResponse }, refresh);
  // One millisecond short of the moment, then exactly there: 239,999 and 240,000 ms in the first
  // case. Where no renewal is due, 20 minutes go by, longer than either token lasts.
  jest.advanceTimersByTime((minutes ?? 20) * 60_000 - 1);
  expect(refresh).not.toHaveBeenCalled();
  jest.advanceTimersByTime(1);
  expect(refresh).toHaveBeenCalledTimes(minutes ? 1 : 0);
  cancel();
  jest.useRealTimers();
});

test('two windows that renew their tokens at once both stay signed in', async () => {
  const window = createAuth();
  await window.restore(server.address);
  // The last two calls belong to the sign-in of `auth` and to the restore of `window`. Both start
  // from the same saved tokens, though a refresh token is taken only once.
  const renewals = schedule.mock.calls.slice(-2).map(([, renew]) => renew);
  const ask = jest.spyOn(OpenIdClient, 'refresh').mockClear();
  renewals.forEach((renew) => renew());
  await until(() => ask.mock.results.length === 2);
  const [one, two] = await Promise.all(ask.mock.results.map(({ value }) => value));
  expect(one).toMatchObject(tokens);
  expect(two).toMatchObject(tokens);
  await window.get().signOut();
});

test('a window whose session is in another one renews nothing until it is back', async () => {
  const ask = jest.spyOn(OpenIdClient, 'refresh').mockClear();
  // What promises need to go on stays real, while timeouts move only when they are told to.
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'nextTick', 'queueMicrotask', 'Date'] });
  session.isElsewhere = true;
  // The planned renewal is cancelled and its callback called by hand, so that it begins while the
  // session is elsewhere.
  const [cancel, renew] = [schedule.mock.results.at(-1)!.value, schedule.mock.lastCall![1]];
  cancel();
  renew();
  jest.advanceTimersByTime(10 * 60_000);
  expect(ask).not.toHaveBeenCalled();
  session.isElsewhere = false;
  jest.advanceTimersByTime(60_000);
  jest.useRealTimers();
  await until(() => ask.mock.calls.length === 1);
});

test('tokens that end before the first connect are renewed', async () => {
  const { accessToken } = stateOf().tokenResponse;
  await server.control('spoil', { path: '/settings', status: 500 });
  expect(await dispatch(SessionManager.connect())).toBe(false);
  // Enough for both connects below: the first is refused and its renewal fails at the 503, the
  // second is refused again, renews and gets in.
  await server.control('spoil', { path: '/user/login', status: 400, reason: 'Userinfo request failed: 401', times: 2 });
  await server.control('spoil', { path: DISCOVERY, status: 503 });
  expect(await dispatch(SessionManager.connect())).toBe(false);
  expect(await dispatch(SessionManager.connect())).toBe(true);
  expect(stateOf().tokenResponse.accessToken).not.toBe(accessToken);
});

test.each([
  ['invalid_grant', 'session expired', false],
  ['interaction_required', 'user interaction required', true],
])('whom the provider no longer signs in by itself (%s) is told so once, also out of sight', async (code, words, goesOn) => {
  await until(() => dispatch(SessionManager.connect()));
  const notify = jest.spyOn(ServiceRegistry.Notification, 'tellOutOfSight');
  jest.spyOn(OpenIdClient, 'refresh').mockRejectedValue(Object.assign(new Error(), { code }));
  // A session that goes on meets the refusal in both rounds. After `invalid_grant` the first round
  // signs out and the second `reconnect` returns at once, so a second fault would be left over for
  // the next test.
  await server.control('spoil', { path: '/user/login', status: 400, reason: 'ID token validation error', times: goesOn ? 2 : 1 });
  for (let tries = 0; tries < 2; tries++) {
    // Drops the timer that a failed round has set, so that only the calls made here count.
    cancelReconnect();
    await reconnect();
  }
  expect(dialogs.entries().filter(({ value }) => value.title.includes(words))).toHaveLength(1);
  expect(notify).toHaveBeenCalledTimes(1);
  expect(session.sessionActive).toBe(goesOn);
  // Takes away the spy `schedule` as well, so tests that rely on it have to stand above this one.
  jest.restoreAllMocks();
});

test('whom the server locks out while the tokens are renewed is told so', async () => {
  await until(() => dispatch(SessionManager.connect()));
  // The first refusal makes the tokens be renewed, the second meets the log-in with the new ones,
  // and its reason becomes the title.
  for (const reason of ['ID token validation error', 'This account is locked'])
    await server.control('spoil', { path: '/user/login', status: 400, reason });
  cancelReconnect();
  await reconnect();
  expect(dialogs.entries().at(-1)?.value.title).toBe('This account is locked');
});
