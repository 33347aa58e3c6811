/*
 * Runs the app's real store against a test server, to check that a call for help which arrives as
 * ordinary text makes the app ask for its settings again. The first call finds the button still
 * off and stays a text. The second finds it on, and then both count as emergencies.
 */
import { signInApp, until } from '../../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../../scripts/testing/server';
import { AppStore } from '../../root/store';
import { loginComplete } from '../../session/actions';
import { setSettings } from '../account/actions';
import { SettingsApi } from '../account/serverApi';
import { EmergencyAlertActions } from './emergencyAlert';

const { dispatch, getState } = AppStore;
const ALPHA = 'g1@group.localhost';
let server: TestServer;

beforeAll(async () => {
  server = await startServer();
  await (await signInApp(server, 'alice')).connect();
});
afterAll(() => server.stop());

test('a call for help alarms although the panic button was off when this phone connected', async () => {
  const call = (user: string) => server.control('emergency', { user, set: ALPHA });
  // The body is searched, not the type, so a call is found before and after it turns into an
  // emergency.
  const typesOf = ({ chat }: ReturnType<typeof getState>) =>
    Object.values(chat[ALPHA] ?? {}).flatMap(({ type, body }) => (body.includes('Emergency Alert') ? type : []));
  await server.control('settings', { panicButtonEnabled: false });
  dispatch(setSettings({ panicButtonEnabled: false }));
  dispatch(loginComplete());
  dispatch(EmergencyAlertActions.restore({ ...getState().emergencyAlert, begun: Date.now() }));

  const ask = jest.spyOn(SettingsApi, 'settings');
  await call('bob');
  // Until the settings have been asked for, results[0] is undefined, and reading its value below
  // would throw.
  await until((state) => typesOf(state).length === 1 && ask.mock.results[0]);
  expect(await ask.mock.results[0].value).toMatchObject({ panicButtonEnabled: false });
  expect([typesOf(getState()), getState().emergencyAlert.alert]).toEqual([['text'], null]);

  await server.control('settings', { panicButtonEnabled: true });
  await call('grace');
  await until(({ emergencyAlert }) => emergencyAlert.events[ALPHA]?.target.startsWith('grace@'));
  expect(typesOf(getState())).toEqual(['emergency', 'emergency']);
});
