/*
 * Checks what lies over what on the screen: a map under menus, a button that appears under a
 * finger, a notice in the app and a layout after a turn. Presence and reach are asked for
 * separately, since something can be on the screen and still not take a tap.
 */
import { closePhones, openApp } from '../../scripts/testing/phone/phone';
import { startServer, type TestServer } from '../../scripts/testing/server';

let server: TestServer;

beforeAll(async () => void (server = await startServer()));
afterEach(closePhones);
afterAll(() => server.stop());

test('the map stays in its window while menus open and close over it', async () => {
  const grace = await openApp(server, 'grace');
  await grace.press(/^Map/);
  const { around } = await grace.page();
  const before = around();
  expect(before).toBeDefined();
  await grace.press('Options');
  await grace.see('Close');
  expect(around()).toEqual(before);
  await grace.press('Close');
  await grace.miss('Close');
  expect(around()).toEqual(before);
});

test.each([
  ['Sort By', 'Close'],
  ['Plans', 'Barriers'],
])('the second tap of a hurried hand does not meet what the first one has opened: %s', async (opened, next) => {
  const grace = await openApp(server, 'grace');
  await grace.press(/^Alpha Team/, /^Files/);
  // The listener has to be there before the press. It answers at the first change that shows the
  // next button, and later calls of `resolve` do nothing, so the value tells of that first moment
  // alone.
  const atOnce = new Promise((resolve) => {
    grace.app().renderer.changes.add(() => grace.has(next) && resolve(grace.canReach(next)));
  });
  await grace.press(opened);
  expect(await atOnce).toBe(false);
  // The same button has to work a little later, so the lock may only be a short one.
  await grace.press(next);
});

test('a notice says the whole reason while the app is seen', async () => {
  const alice = await openApp(server, 'alice');
  const reason = 'The team is full. Ask somebody who leads it to take out those who have gone home, and try again after that.';
  await server.control('spoil', { path: '/api/groups/deactivate', status: 400, reason });
  await alice.press('Options, Alpha Team', 'Manage Group', 'Delete Group', 'Confirm');
  await alice.see(reason);
  // The reason has to stand in the app itself and not in a toast of the system.
  expect(alice.device.toasts).toEqual([]);
});

test('on a turned phone everything can still be reached, and a half-written message is there', async () => {
  const grace = await openApp(server, 'grace');
  await grace.press(/^Messages/);
  await grace.write(/^To:/, 'Half a sen');
  // The turn comes while the text is still unsent, and two changes of tab follow before it is
  // looked for.
  grace.device.turn();
  await grace.press(/^Files/, 'Upload');
  await grace.choose();
  await grace.press(/^Messages/);
  expect(grace.screen()).toContain('Half a sen');
});
