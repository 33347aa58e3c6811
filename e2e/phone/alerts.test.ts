/*
 * Follows alarms and notifications on simulated phones while the server raises emergencies, new
 * content and lone worker checks. Each test opens the app, often leaves it so that it is in the
 * background, has the server act through control, and then polls the device with until, as the
 * effects arrive some time later. The notifications are read from the device, which remains when
 * the app is ended. One server serves all the tests, and the phones are closed after each.
 */
import { closePhones, openApp, type Phone } from '../../scripts/testing/phone/phone';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { until } from '../../scripts/testing/until';

let server: TestServer;

beforeAll(async () => void (server = await startServer()));
afterEach(closePhones);
afterAll(() => server.stop());

/** The app's notifications, besides the one that says that it runs. */
const shown = ({ device }: Phone) => [...device.notifications].filter(([id]) => id !== 'service').map(([, notification]) => notification);

test('a call for help sounds the alarm of a phone that lies in a pocket, until somebody answers', async () => {
  const grace = await openApp(server, 'grace');
  // Left before the emergency is raised, so the alarm has to come from an app that is not in
  // front.
  grace.leave();
  await server.control('emergency', { user: 'bob', set: 'g1@group.localhost' });
  await until(() => grace.device.isAlarming && grace.device.isVibrating);
  await until(() => shown(grace).some(({ title }) => title === 'Emergency Alert'));
  grace.open();
  await grace.press('Respond');
  // Answering has to stop both sound and vibration, and the notification has to go as well.
  await until(() => !grace.device.isAlarming && !grace.device.isVibrating);
  await until(() => shown(grace).length === 0);
});

test('new content is announced until somebody opens the app, also when the system has ended it meanwhile', async () => {
  const grace = await openApp(server, 'grace');
  grace.leave();
  await server.control('write', { user: 'bob', set: 'g1@group.localhost', text: 'Come to the quay' });
  await until(() => shown(grace).some(({ text }) => text === 'New Content'));
  // The app is ended while its notification is still up, so the new start has to clear what an
  // earlier run has posted.
  grace.kill();
  grace.open();
  await until(() => shown(grace).length === 0);
});

test('who reaches for the emergency button while the control centre still slides calls for help', async () => {
  // Two phones are needed, as the call made on the one is seen by the help button that appears on
  // the other.
  const [alice, grace] = await Promise.all([openApp(server, 'alice'), openApp(server, 'grace')]);
  await alice.press('Alpha Team', /, Connected$/);
  await alice.hold('EMERGENCY', 2200);
  await grace.see('Respond');
});

test('a lone worker hears the question for a sign of life, and a call for help neither hides nor ends its alarm', async () => {
  const grace = await openApp(server, 'grace');
  grace.leave();
  await server.control('vigilance', { user: 'grace', state: 'pending' });
  // The channel is checked along with the text, because it decides whether the notification makes
  // a sound and vibrates.
  await until(() => shown(grace).some(({ text, channel }) => text.endsWith('Required') && channel === 'loneWorker-sound-vibration'));
  await server.control('vigilance', { user: 'grace', state: 'no-response' });
  // The alarm is running because of the overdue check before the emergency comes, so that there
  // are two reasons for it from then on.
  await until(() => grace.device.isAlarming && shown(grace).some(({ text }) => text.endsWith('Overdue')));
  await server.control('emergency', { user: 'bob', set: 'g1@group.localhost' });
  grace.open();
  await grace.press('Respond');
  // Waits until the call for help is gone from the screen. The alarm that is still on after that
  // can only belong to the lone worker check.
  await grace.miss('Respond');
  expect(grace.device.isAlarming).toBe(true);

  // Makes the check-in fail for a thousand requests, more than the test is likely to send, so the
  // confirmation never gets through. The alarm and the notifications still have to stop on the
  // phone, while the overdue notice stays on the screen.
  await server.control('spoil', { path: '/vigilance/checkin', status: 502, times: 1000 });
  await grace.press('Confirm');
  await until(() => !grace.device.isAlarming && shown(grace).length === 0);
  await grace.see('Lone Worker Response Overdue');
});
