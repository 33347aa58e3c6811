/*
 * One phone moves while its app is in the background, and the map page of another is watched for
 * the new place. After a kill the position task itself must go.
 */
import { closePhones, openApp } from '../../scripts/testing/phone/phone';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { until } from '../../scripts/testing/until';

let server: TestServer;

beforeAll(async () => void (server = await startServer()));
afterEach(closePhones);
afterAll(() => server.stop());

test('others see where somebody goes whose phone lies in a pocket, until the app has ended', async () => {
  const [alice, grace] = await Promise.all([openApp(server, 'alice'), openApp(server, 'grace')]);
  for (const person of [alice, grace]) await person.press('Alpha Team', /^Map/);
  const map = await grace.page();
  map.say({ type: 'loaded' });
  alice.leave();
  // A move before the task is registered would reach nobody.
  await until(() => alice.device.positionTasks.size > 0);
  alice.device.move(52.3456, 4.8765);
  // The move gives the latitude first, the script the longitude.
  await until(() => map.heard().some((script) => script.includes('alice@') && script.includes('4.8765,52.3456')));

  alice.kill();
  alice.device.move(52.3457, 4.8765);
  await until(() => alice.device.positionTasks.size === 0);
});
