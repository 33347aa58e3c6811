import { browser } from '../../scripts/testing/provider';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { setServer, setServers } from '../data/account/actions';
import type { OIDCState } from '../data/storedSettings';
import { OpenIdClient } from '../platform/openid';
import { AppStore } from '../root/store';
import { createAuth } from './authState';
import { getStoredAuth, saveAuth } from './credentials';
import { OIDCAuthService } from './openid';
import { preLoginCheck } from './preLogin';

jest.mock('expo-crypto', () => jest.requireActual('../../scripts/testing/provider').crypto);
jest.mock('expo-constants', () => ({}));
jest.mock('expo-web-browser', () => jest.requireActual('../../scripts/testing/provider').browser);

const { dispatch, getState } = AppStore;
const auth = createAuth();
const stateOf = () => auth.get().authenticationState as OIDCState;
const tokens = { idToken: expect.any(String), accessToken: expect.any(String), refreshToken: expect.any(String) };

const schedule = jest.spyOn(OIDCAuthService, 'scheduleTokenRefresh');

let server: TestServer;

const signIn = async (person?: string) => {
  browser.person = person;
  await preLoginCheck();
  const [{ id, issuer, clients }] = getState().settings.oidProviders;
  const { id: clientId, secret: clientSecret, redirectUrl, scopes, usePKCE } = clients[0];
  return auth.get().signIn({ type: 'oidc', providerId: id, config: { issuer, clientId, clientSecret, redirectUrl, scopes, usePKCE } });
};

/** Starts the app anew with other tokens than those that were saved. */
const reopenWith = async (change: Partial<OIDCState['tokenResponse']>) => {
  const state = stateOf();
  await saveAuth('frank', server.address, { ...state, tokenResponse: { ...state.tokenResponse, ...change } });
  await auth.restore('elsewhere.test');
  await auth.restore(server.address);
};

beforeAll(async () => {
  server = await startServer();
  dispatch(setServers({ 1: { name: 'Test', address: server.address } }));
  dispatch(setServer('1'));
});
beforeEach(() => signIn('frank'));
afterEach(() => auth.get().signOut(true));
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
  expect(await getStoredAuth('frank', server.address)).toEqual(stateOf());
  expect(stateOf().tokenResponse).toMatchObject(tokens);
});

/** What happens a minute before the tokens end. */
const renewalBegins = () => {
  const ask = jest.spyOn(OpenIdClient, 'refresh');
  schedule.mock.lastCall![1]();
  return ask.mock.results.at(-1)!.value as Promise<unknown>;
};

test('tokens are renewed before they end', async () => {
  const { accessToken } = stateOf().tokenResponse;
  await renewalBegins();
  await new Promise(setImmediate);
  expect(stateOf().tokenResponse).toMatchObject(tokens);
  expect(stateOf().tokenResponse.accessToken).not.toBe(accessToken);
});

test('a renewal that ends after the sign-out brings nobody back', async () => {
  const renewal = renewalBegins();
  await auth.get().signOut(true);
  await renewal;
  await new Promise(setImmediate);
  expect(auth.get().authenticationState).toBeNull();
  expect(await getStoredAuth('frank', server.address)).toBeNull();
});

test.each([
  ['the first of the two tokens ends', 10, 5, 4],
  ['they are about to end, so the server tells', 10, 0.5, undefined],
])('the moment of a renewal: %s', (_, idToken, accessToken, minutes) => {
  jest.useFakeTimers();
  const at = (left: number) => Date.now() + left * 60_000;
  const state = stateOf();
  const tokenResponse = {
    idToken: `head.${btoa(JSON.stringify({ exp: at(idToken) / 1000 }))}.signature`,
    accessTokenExpirationDate: new Date(at(accessToken)).toISOString(),
  };
  const refresh = jest.fn();
  const cancel = OIDCAuthService.scheduleTokenRefresh({ ...state, tokenResponse }, refresh);
  jest.advanceTimersByTime((minutes ?? 20) * 60_000 - 1);
  expect(refresh).not.toHaveBeenCalled();
  jest.advanceTimersByTime(1);
  expect(refresh).toHaveBeenCalledTimes(minutes ? 1 : 0);
  cancel();
  jest.useRealTimers();
});

test('a refresh token is good for one renewal: those who ask at once share it, later ones have to sign in', async () => {
  const state = stateOf();
  const [one, two] = await Promise.all([OIDCAuthService.reauthenticate(state), OIDCAuthService.reauthenticate(state)]);
  expect(one).toBe(two);
  const over = { name: 'OIDCError', errorType: 'invalid_grant' };
  await expect(OIDCAuthService.reauthenticate(state)).rejects.toMatchObject(over);
  const withoutToken = { ...state, tokenResponse: { ...state.tokenResponse, refreshToken: undefined } };
  await expect(OIDCAuthService.reauthenticate(withoutToken)).rejects.toMatchObject(over);
});
