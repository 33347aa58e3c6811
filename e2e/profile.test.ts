/*
 * Checks what users can change about themselves, from the settings page to what colleagues and the
 * server get to see of it. The tests share one browser and one test server, and the pages are
 * closed after each test. Most steps go through the user interface, while `server.control` brings
 * about what a user cannot, such as a lost connection or a removal from a group. Changes stay on
 * the server for the tests that follow, so the order and the choice of users matter: the last test
 * takes alice out of her group.
 */
import type { Browser, Page } from 'playwright-core';
import { mainScreen, openApp, startApp } from '../scripts/testing/app';
import { closePages, launchChromium } from '../scripts/testing/chromium';
import { startServer, type TestServer } from '../scripts/testing/server';
import { button, notice, press } from '../scripts/testing/steps';

let browser: Browser;
let server: TestServer;

beforeAll(async () => void ([browser, server] = await Promise.all([launchChromium(), startServer()])));
afterEach(() => closePages(browser));
afterAll(() => Promise.all([browser.close(), server.stop()]));

const openSettings = async (page: Page, pageName: RegExp) => {
  // The name of this button ends in 'Connected' only while there is a connection, so the tap also
  // waits for one. Without a network this helper would not get through.
  await page.getByRole('button', { name: /, Connected$/ }).tap();
  await press(page, 'Settings', pageName);
};
const fill = async (page: Page, row: RegExp, field: string, text: string) => {
  // The row opens a dialog with the field and 'Confirm' ends it, so each call starts and ends on
  // the list of rows.
  await press(page, row);
  const box = page.getByRole('textbox', { name: field });
  // The box puts the caret behind its text as it takes the focus.
  await box.focus();
  await box.fill(text);
  await press(page, 'Confirm');
};
/**
 * A row is a button whose name holds both label and value, so a pattern such as `/^Alias\s*Ally$/`
 * checks the value too.
 */
const isShown = (page: Page, row: RegExp) => button(page, row).waitFor();

test('what somebody says about herself without a network shows at once, and others see the last of it once she is back', async () => {
  const [alice, bob] = await Promise.all([openApp(browser, server, 'alice'), openApp(browser, server, 'bob')]);
  await openSettings(alice, /^Active Profile/);
  await fill(alice, /^Alias/, 'Alias', 'Bob');
  await notice(alice, 'A colleague is called "Bob" already');

  // The picker is fetched when it is first shown, or a while after the start.
  await press(alice, /^Color/, 'Cancel');
  await alice.context().setOffline(true);
  // The server drops her as well, so no connection from before is left to carry the changes.
  await server.control('drop', { user: 'alice' });
  await fill(alice, /^Alias/, 'Alias', 'Ally');
  await isShown(alice, /^Alias\s*Ally$/);
  // The blanks around the name have to go: the row and the server both hold 'Captain'. It also
  // replaces 'Ally', which was never sent.
  await fill(alice, /^Alias/, 'Alias', ' Captain ');
  await isShown(alice, /^Alias\s*Captain$/);
  await press(alice, /^Status/);
  await alice.getByRole('radio', { name: 'On scene' }).tap();
  // Only red is changed. The 1 becomes the first pair of digits in '01ff00', and the other two
  // pairs are the green and blue she had.
  await fill(alice, /^Color/, 'Red', '1');
  await press(bob, 'Create');
  await bob.getByRole('textbox', { name: 'Name' }).fill('Night Watch');
  await press(bob, 'Confirm', 'Add Users');
  // Bob has the list open before she is back, so the new name and status must reach a screen that
  // is already shown. The `s` flag below lets the dot match line breaks between them.
  await isShown(bob, /Alice/);
  await alice.context().setOffline(false);
  await isShown(bob, /Captain.*On scene/s);

  await press(alice, /^Status/);
  await alice.getByRole('radio', { name: 'Not set' }).tap();
  await notice(alice, 'Successfully updated "Status"!');
  // A separate session asks the server itself, so the answer does not depend on what a page keeps.
  // 'Not set' has to arrive there as null.
  const told = await server.signIn('bob');
  const { reply } = await told.post('/api/requestItems', { q: '{"alice@localhost":1}' });
  expect(reply.users['alice@localhost']).toMatchObject({ alias: 'Captain', color: '01ff00', status: null });
});

test('a new password counts from then on, and the session goes on', async () => {
  const grace = await openApp(browser, server, 'grace');
  await openSettings(grace, /^Advanced Tools/);
  await press(grace, /^Change Password/);
  const change = async (current: string, next: string, repeated = next) => {
    const entries = { 'Current Password': current, 'New Password': next, 'Re-enter New Password': repeated };
    // Without `exact`, 'New Password' would also match 'Re-enter New Password', and the locator
    // would be ambiguous.
    for (const [name, text] of Object.entries(entries)) await grace.getByRole('textbox', { name, exact: true }).fill(text);
    await press(grace, 'Confirm');
  };
  await change('wrong', 'hydrant 12');
  await grace.getByText('The current password is not right').waitFor();
  // The listener is set before the change, or the new connection could open unseen. It comes after
  // the failed attempt, so it belongs to the change that works.
  const sessions = new Promise((resolve) => grace.once('websocket', resolve));
  await change('password', 'hydrant 12');
  await notice(grace, 'Password changed');
  await sessions;
  await grace.getByRole('button', { name: /, Connected$/ }).waitFor();

  // The sign-in that worked for her before is refused now, while the reload below still leads to
  // the main screen without asking for a password.
  await expect(server.signIn('grace')).rejects.toThrow();
  await grace.reload();
  await mainScreen(grace);
});

test('who signs in for the first time completes the profile, and can change the department', async () => {
  // `startApp` does not expect the main screen, which she reaches only after the profile is filled
  // in and 'Back' is pressed.
  const carol = await startApp(browser, server, 'carol');
  await fill(carol, /^First Name/, 'First Name', 'Caroline');
  await isShown(carol, /^First Name\s*Caroline$/);
  await press(carol, /^Mobile/, /^Country Code/);
  await carol.getByRole('radio', { name: 'BE (+32)' }).tap();
  // Eight digits are too few for the chosen country; with the ten of '0470 12 34 56' the number is
  // taken.
  await carol.getByRole('textbox', { name: 'Mobile' }).fill('0470 12 34');
  await carol.getByText('Mobile number is invalid').waitFor();
  await carol.getByRole('textbox', { name: 'Mobile' }).fill('0470 12 34 56');
  await press(carol, 'Confirm');
  await isShown(carol, /^Mobile\s*0470 12 34 56$/);
  await press(carol, 'Back');
  await mainScreen(carol);

  await openSettings(carol, /^Active Profile/);
  await press(carol, /^Department/);
  expect(await carol.getByRole('radio').allTextContents()).toEqual(['Fire Department', 'Station North']);
  await carol.getByRole('radio', { name: 'Station North' }).tap();
  await press(carol, 'Confirm');
  await notice(carol, 'Your default department has been changed  to Fire Station 3');
  // The change of department leads out of the settings, so they are opened anew to see the value
  // that was kept.
  await openSettings(carol, /^Active Profile/);
  await isShown(carol, /^Department\s*Station North$/);
  await press(carol, /^Status/);
  await carol.getByRole('radio', { name: 'At the station' }).waitFor();
});

test('whoever is thrown out of the group while writing notes finishes them first', async () => {
  const alice = await openApp(browser, server, 'alice');
  await press(alice, 'Alpha Team');
  await alice.getByRole('tab', { name: /^Messages/ }).tap();
  await press(alice, /, Connected$/, /^Notes/);
  const box = alice.getByRole('textbox', { name: 'Notes' });
  await box.focus();
  await box.fill('On the quay');
  // The affiliation 'none' takes her out of the group while the notes are open. The notice may
  // come at once, but the text box has to stay until she confirms, and only then does the list of
  // groups appear.
  await server.control('join', { user: 'alice', set: 'g1@group.localhost', affiliation: 'none' });
  await notice(alice, 'You have been removed from Alpha Team');
  await press(alice, 'Confirm');
  await notice(alice, 'Successfully updated your notes!');
  await alice.getByRole('tab', { name: /^Groups/, selected: true }).waitFor();
});
