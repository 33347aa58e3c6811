/*
 * Plays emergencies and changes of session through pages in one Chromium against one test server.
 * Both are started once and shared by the tests; only the pages are closed after each, so what a
 * test does to the server stays for the next. A test gives orders with server.control, acts in a
 * page as a user would, and then waits for what another page shows. Two users get pages of their
 * own from openApp, while signIn opens a further page in the context of the first, as a second
 * window of the same browser.
 */
import type { Browser, Page } from 'playwright-core';
import { openApp, signIn } from '../scripts/testing/app';
import { closePages, launchChromium } from '../scripts/testing/chromium';
import { startServer, type TestServer } from '../scripts/testing/server';
import { holdBack, holdUntil, press } from '../scripts/testing/steps';

let browser: Browser;
let server: TestServer;

// Both variables are set together once browser and server are up; void keeps the pair from
// becoming the result of the hook.
beforeAll(async () => void ([browser, server] = await Promise.all([launchChromium(), startServer()])));
afterEach(() => closePages(browser));
afterAll(() => Promise.all([browser.close(), server.stop()]));

/**
 * The comma and the end belong to the pattern: a plain "Connected" would be found in
 * "Disconnected" as well.
 */
const strip = (page: Page, state: string) => page.getByRole('button', { name: new RegExp(`, ${state}$`) });
const workIn = async (page: Page, group: string) => {
  await page.getByRole('button', { name: group, exact: true }).click();
  await strip(page, 'Connected').filter({ hasText: group }).waitFor();
};
const picture = (page: Page, name: string) => page.screenshot({ path: `e2e/pictures/${name}.png` });

test('a call for help from a dead spot goes out when the network is back, and reaches whoever was cut off meanwhile', async () => {
  const [alice, bob] = await Promise.all([openApp(browser, server, 'alice'), openApp(browser, server, 'bob')]);
  await workIn(alice, 'Alpha Team');
  await alice.context().setOffline(true);
  await bob.context().setOffline(true);
  // Both pages are offline by now, so neither can come back before its own setOffline(false).
  await server.control('drop');
  await strip(alice, 'Disconnected').click();
  const waits = alice.getByText('Emergency Alert not sent yet');
  await holdUntil(alice.getByRole('button', { name: 'EMERGENCY' }), waits);
  await strip(alice, 'Disconnected').click();
  await waits.waitFor();
  await picture(alice, 'call-waits');

  await alice.context().setOffline(false);
  await alice.getByText('Emergency Alert sent').waitFor();
  await picture(alice, 'call-sent');
  // Bob is still offline, so the call lies under fifteen newer messages, 0 to 14, when he returns
  // and must still open its dialog.
  for (let i = 0; i < 15; i++) await server.control('write', { user: 'carol', set: 'g1@group.localhost', text: `On my way ${i}` });
  await bob.context().setOffline(false);
  await bob.getByRole('dialog', { name: 'Emergency Alert' }).getByText('Alice').waitFor();
  await picture(bob, 'call-missed');
});

test('who responds to a call to a whole department, after a restart too, follows the caller and can still call for help', async () => {
  const grace = await openApp(browser, server, 'grace');
  await server.control('emergency', { user: 'bob', set: 'd1@agency.localhost' });
  const respond = grace.getByRole('button', { name: 'Respond' });
  await respond.waitFor();
  // The response comes before the app knows who there is.
  await server.control('spoil', { path: '/api/requestItems', delay: 1500 });
  await grace.reload();
  await respond.click();
  const map = (await (await grace.waitForSelector('iframe')).contentFrame())!;
  // While the map loads there may be no bridge yet. The list is then empty, some() gives false and
  // the wait goes on until an item of the caller is there.
  await map.waitForFunction(() => [...((window as any).bridge?.whiteboard?.items.keys() ?? [])].some((id) => id.startsWith('bob@')));
  await picture(grace, 'call-answered');
  await strip(grace, 'Connected').click();
  await grace.getByRole('button', { name: 'EMERGENCY', exact: true }).waitFor();
});

test('of two pages of one browser the one that was opened or touched last has the session, and the alarms', async () => {
  const first = await openApp(browser, server, 'grace');
  const overdue = (page: Page) => page.getByRole('dialog', { name: 'Lone Worker Response Overdue' });
  await server.control('vigilance', { user: 'grace', state: 'no-response' });
  await server.control('emergency', { user: 'bob', set: 'g1@group.localhost' });
  await first.getByRole('button', { name: 'Respond' }).waitFor();
  const second = await signIn(first.context(), server, 'grace');
  await second.getByRole('button', { name: 'Respond' }).click();
  await overdue(second).getByRole('button', { name: 'Confirm' }).click();
  await strip(second, 'Connected').waitFor();
  await first.getByText('open in another window').waitFor();
  await overdue(first).waitFor({ state: 'detached' });
  await picture(first, 'open-elsewhere');
  await server.control('unreachable', { unreachable: true });
  await first.getByRole('button', { name: 'Continue here' }).click();
  // The second page has to give way while the server is still set to unreachable; the first needs
  // to be connected only afterwards.
  await second.getByText('open in another window').waitFor();
  await server.control('unreachable', { unreachable: false });
  await strip(first, 'Connected').waitFor();
  await server.control('write', { user: 'bob', set: 'g1@group.localhost', text: 'Are you there?' });
  await first.getByRole('tab', { name: 'Groups and Incidents, New Content' }).waitFor();

  // Both come back at once, and one still signs in when the other has the session.
  const letGo = await holdBack(second, '**/user/login');
  // The wait for the request is set up before the reload, or a quick request could be missed. The
  // login stays held until the first page is connected.
  await Promise.all([second.waitForRequest('**/user/login'), second.reload()]);
  await first.reload();
  await strip(first, 'Connected').waitFor();
  letGo();
  await second.getByText('open in another window').waitFor();
  await press(first, 'Options', 'Log out', 'Logout and forget me');
  const form = (page: Page) => page.getByRole('textbox', { name: 'Username' });
  await form(first).waitFor();
  await form(second).waitFor();
});

test('whoever closes the page that has the session has it in one of the others again, without a touch', async () => {
  const first = await openApp(browser, server, 'grace');
  const second = await signIn(first.context(), server, 'grace');
  await first.getByText('open in another window').waitFor();
  const third = await signIn(first.context(), server, 'grace');
  await second.getByText('open in another window').waitFor();
  await third.close();
  // Either page may take over. The other one goes on waiting in vain, and race() also takes care
  // of its late failure.
  await Promise.race([first, second].map((page) => strip(page, 'Connected').waitFor()));
});
