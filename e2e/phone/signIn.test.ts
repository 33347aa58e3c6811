/*
 * Covers the way from a new or prepared phone to the main screen, and what becomes of the session
 * when storage, network, permissions or the app itself fail. The tests share one server, and
 * faults are set on the device or the server before the step that is to meet them. The service
 * notification and the alarm are read from the device, because nobody sees a screen while the app
 * is away.
 */
import { createDevice } from '../../scripts/testing/phone/device';
import { closePhones, createTrustingDevice, mainScreen, openApp, takePhone } from '../../scripts/testing/phone/phone';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { until } from '../../scripts/testing/until';

let server: TestServer;

beforeAll(async () => void (server = await startServer()));
afterEach(closePhones);
afterAll(() => server.stop());

test('who signs in finds all five tabs', async () => {
  const alice = await openApp(server, 'alice');
  const tabs = alice.read().filter((text) => text.includes(', tab'));
  // In order and in full, so this also holds which tab is selected at the start and which one is
  // marked.
  expect(tabs.slice(0, 2)).toEqual(['Groups and Incidents, New Content, tab, selected', 'Messages, tab']);
  for (const [tab, content] of [
    ['Groups and Incidents', 'Harbour Fire'],
    ['Messages', 'Select recipient, Yourself'],
    ['Map', 'Go to My Location'],
    ['Files', 'Recycle Bin'],
    ['Archive', /./],
  ] as const) {
    // The mark for new content may or may not stand behind the name, and both ends are anchored so
    // that nothing else with that name is pressed.
    await alice.press(new RegExp(`^${tab}(, New Content)?$`));
    await alice.see(content);
  }
});

test('a new phone is asked for each permission, and who refuses one gets to work all the same', async () => {
  const device = createDevice();
  // The camera page still offers its Grant button below; it is the system that says no after the
  // press.
  device.refuses.add('android.permission.CAMERA');
  const grace = await takePhone(device);
  await grace.signIn(server, 'grace');
  await grace.press('Continue');
  for (const page of ['Access Device Location', 'Background Location', 'Microphone', 'Camera']) {
    await grace.see(page);
    await grace.press('Grant');
  }
  await grace.press('No Thanks', 'skip', 'Skip');
  for (const page of ['Nearby Devices', 'Background Notifications', 'Unrestricted Battery Use']) {
    await grace.see(page);
    await grace.press('Grant');
  }
  device.isUnrestricted = true;
  await grace.choose();
  await mainScreen(grace);
});

test('on a full phone people sign in all the same, are connected again after a loss, and hear what it cannot keep', async () => {
  const device = createTrustingDevice();
  device.isFull = true;
  const frank = await takePhone(device);
  await frank.signIn(server, 'frank');
  await frank.see(/There is no room left on this device\./);
  await frank.press('OK');
  await mainScreen(frank);
  await server.control('drop', { user: 'frank' });
  // Which of the two states is seen first depends on how soon the app tries again.
  await frank.see(/, (Disconnected|Connecting)$/);
  await frank.see(/, Connected$/);
  await frank.press('Messages');
  await frank.write(/^To: /, 'Can you hear me?');
  await frank.press('Send');
  await frank.see(/There is no room left on this device\./);
});

test('who puts the phone away while the app still signs in is reached by a call for help', async () => {
  const grace = await takePhone(createTrustingDevice());
  // Half a second in which the login hangs, so that the phone can be put away in the middle of it.
  await server.control('spoil', { path: '/user/login', delay: 500 });
  await grace.signIn(server, 'grace');
  // Leaving any earlier would test an app whose service has not yet begun.
  await until(() => grace.device.notifications.has('service'));
  grace.leave();
  await grace.see(/, Connected$/);
  await server.control('emergency', { user: 'bob', set: 'g1@group.localhost' });
  await until(() => grace.device.isAlarming);

  // Nobody has responded when the app starts anew, without a connection and with a permission less.
  grace.kill();
  grace.device.grants.set('android.permission.CAMERA', 'denied');
  grace.device.setOnline(false);
  grace.open();
  await grace.see(/^Unable to reach the server/);
  grace.leave();
  // The network returns only when the app is out of sight, so the alarm has to come without
  // anybody opening it.
  grace.device.setOnline(true);
  await until(() => grace.device.isAlarming);
});

test('who swipes the app away before it has found a network is signed in all the same, and reached by a call for help', async () => {
  const grace = await openApp(server, 'grace');
  grace.kill();
  grace.device.setOnline(false);
  grace.open();
  await grace.see(/^Unable to reach the server/);
  grace.swipeAway();
  // No app is open at this point: connecting and sounding the alarm must both happen before `open`
  // is called again.
  grace.device.setOnline(true);
  await server.control('emergency', { user: 'bob', set: 'g1@group.localhost' });
  await until(() => grace.device.isAlarming);
  grace.open();
  await grace.press('Respond');
  await grace.see(/, Connected$/);
});

test('nothing keeps running for whom the server refuses', async () => {
  const dave = await takePhone(createTrustingDevice());
  await dave.signIn(server, 'dave');
  await dave.see(/locked/);
  await until(() => !dave.device.notifications.has('service'));
});
