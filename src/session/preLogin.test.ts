/*
 * Checks what `preLoginCheck` puts into the settings and the upgrade policy when a server answers,
 * fails, is old or is no longer the chosen one. The tests share the store and the address that was
 * checked last, so each builds on the server its predecessor left behind, and their order matters.
 */
import { until } from '../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { nextLogin } from '../core/loginNumber';
import { setServer, setServers } from '../data/account/actions';
import { UpgradePolicyState } from '../data/account/upgradePolicy';
import { AppStore } from '../root/store';
import { preLoginCheck } from './preLogin';

const { dispatch, getState } = AppStore;

let server: TestServer;

beforeAll(async () => {
  server = await startServer();
  // One server under two addresses: changing between them counts as a change of server, which
  // clears what the former one has said.
  dispatch(
    setServers({
      1: { name: 'Test', address: server.address },
      2: { name: 'The same', address: server.address.replace('localhost', '127.0.0.1') },
    }),
  );
  dispatch(setServer('1'));
});
afterAll(() => server.stop());

test('a server tells which sign-on it offers and which app it wants', async () => {
  await server.control('preLogin', { minimum_required_mobile_version: '999.0.0', appID: '' });
  await preLoginCheck();
  const { settings, upgradePolicy } = getState();
  expect(settings.allowResetPassword).toBe(true);
  expect(settings.oidProviders[0]).toMatchObject({ id: 'oidc1', name: 'Demo ID', issuer: `https://${server.address}/oidc` });
  expect(settings.oidProviders[0].clients[0]).toEqual({
    name: 'Demo ID',
    id: 'quelm-web',
    display: '\\|localhost',
    scopes: ['openid', 'profile', 'offline_access'],
    redirectUrl: `https://${server.address}/`,
    usePKCE: true,
  });
  expect(upgradePolicy.state).toBe(UpgradePolicyState.DEPRECATED);
  expect(upgradePolicy.policy).toMatchObject({
    minVersion: '999.0.0',
    supportedAppIds: null,
    downloadURL: `https://${server.address}/app.apk`,
  });
});

test('an older server wants nothing, and is not offered the sign-on of the last one', async () => {
  dispatch(setServer('2'));
  await server.control('spoil', { path: '/user/pre_login', status: 404 });
  // The 404 counts as an answer and leads to the older question. The 503 does not, so that
  // question is asked again until it brings the `true` below.
  await server.control('spoil', { path: '/sysadmin/password_reset_is_allowed', status: 503 });
  await preLoginCheck();
  expect(getState()).toMatchObject({
    settings: { allowResetPassword: true, oidProviders: [] },
    upgradePolicy: { state: UpgradePolicyState.VALID },
  });
});

test.each([
  ['is not reached', 0],
  ['is too busy', 503],
])('a server that %s is asked until it answers, also when a log-in begins meanwhile', async (_, status) => {
  dispatch(setServer('1'));
  await server.control('spoil', { path: '/user/pre_login', status, times: 1 });
  const check = preLoginCheck();
  // Falls in the middle of the check, which is not awaited yet: a new log-in number must not make
  // it drop the answer.
  nextLogin();
  await check;
  expect(getState().settings.oidProviders).toHaveLength(1);
});

test.each([401, 503])('a server that answers the newer question with %i offers to reset the password meanwhile', async (status) => {
  dispatch(setServer('2'));
  // Two failures keep the newer question open while the older one is answered, so the password
  // reset shows up before any provider does.
  await server.control('spoil', { path: '/user/pre_login', status, times: 2 });
  const check = preLoginCheck();
  await until(({ settings }) => settings.allowResetPassword === true);
  expect(getState().settings.oidProviders).toEqual([]);
  await check;
  expect(getState().settings.oidProviders).toHaveLength(1);
  // Back to the first address, so that the next round changes servers again and starts with an
  // empty list of providers.
  dispatch(setServer('1'));
  await preLoginCheck();
});

test('an answer that comes after another server was chosen is dropped', async () => {
  dispatch(setServer('2'));
  const check = preLoginCheck();
  // The check has already noted the second address and cleared the providers, as it runs up to its
  // first wait at once. The list stays empty because its answer no longer fits the chosen server.
  dispatch(setServer('1'));
  await check;
  expect(getState().settings.oidProviders).toEqual([]);
});
