import { closePhones, openApp } from '../../scripts/testing/phone/phone';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { until } from '../../scripts/testing/until';

let server: TestServer;

beforeAll(async () => void (server = await startServer()));
afterEach(closePhones);
afterAll(() => server.stop());

test('a call for help sounds the alarm of a phone that lies in a pocket, until somebody answers', async () => {
  const grace = await openApp(server, 'grace');
  grace.leave();
  await server.control('emergency', { user: 'bob', set: 'g1@group.localhost' });
  await until(() => grace.device.isAlarming);
  await until(() => [...grace.device.notifications.values()].some(({ title }) => title === 'Emergency Alert'));
  grace.open();
  await grace.press('Respond');
  await until(() => !grace.device.isAlarming);
});

test('who reaches for the emergency button while the control centre still slides calls for help', async () => {
  const [alice, grace] = await Promise.all([openApp(server, 'alice'), openApp(server, 'grace')]);
  await alice.press('Alpha Team', /, Connected$/);
  await alice.hold('EMERGENCY', 2200);
  await grace.see('Respond');
});
