/*
 * Opens the app without the location permission, so that it asks for it, and lets an emergency
 * arrive on top of that question.
 */
import { closePhones, mainScreen, openApp } from '../../scripts/testing/phone/phone';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { Permissions } from '../../src/platform/permissionTypes';

let server: TestServer;

beforeAll(async () => void (server = await startServer()));
afterEach(closePhones);
afterAll(() => server.stop());

test('a question hides no call for help, and waits when the app is swiped away', async () => {
  const grace = await openApp(server, 'grace');
  grace.revoke(Permissions.ACCESS_FINE_LOCATION);
  grace.open();
  await grace.press('Continue', 'skip', 'Skip');
  await grace.see('No Thanks');
  await server.control('emergency', { user: 'bob', set: 'g1@group.localhost' });
  await grace.hear(/Initiated by\s+Bob/);
  await grace.press('Respond');
  // The question is still there after the call was answered, and after the swipe below it has to
  // be put again.
  await grace.see('No Thanks');
  grace.swipeAway();
  grace.open();
  await grace.press('Ok');
  await mainScreen(grace);
});
