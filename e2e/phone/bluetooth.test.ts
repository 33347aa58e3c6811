/*
 * Walks through the settings to the Bluetooth page while the simulated adapter is still starting,
 * and expects the button nearby to be listed once it is on.
 */
import { closePhones, openApp } from '../../scripts/testing/phone/phone';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { until } from '../../scripts/testing/until';

let server: TestServer;

beforeAll(async () => void (server = await startServer()));
afterEach(closePhones);
afterAll(() => server.stop());

test('talk buttons are found, also by somebody who has only just switched on Bluetooth', async () => {
  const grace = await openApp(server, 'grace');
  const { bluetooth } = grace.device;
  bluetooth.near.push('Talk button');
  // Not yet on when the page opens, so the app has to wait for the change of state.
  bluetooth.turn('turning_on');
  await grace.press(/, Connected$/, 'Settings', /^Device/, /^Push-to-Talk/, /^Push-to-Talk Buttons/, /^Manage Bluetooth/);
  // Switched on only after the app has asked.
  await until(() => bluetooth.isAsked);
  bluetooth.turn('on');
  await grace.see(/^Talk button/);
});
