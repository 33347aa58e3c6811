/*
 * Drives the app as several signed-in people in one Chromium against one test server, and checks
 * what each sees after the others act. The browser and the server live for all four tests, while
 * pages are closed after each one, so what a test changes on the server stays there for the next.
 * Helpers find rows by name and state, and mostly wait for a result on the screen before the next
 * step, which keeps the order between two phones certain.
 */
import type { Browser, Locator, Page } from 'playwright-core';
import { openApp } from '../scripts/testing/app';
import { closePages, launchChromium } from '../scripts/testing/chromium';
import { startServer, type TestServer } from '../scripts/testing/server';
import { button, hasFetched, holdUntil, notice, press, told, worksIn } from '../scripts/testing/steps';
import { until } from '../scripts/testing/until';

let browser: Browser;
let server: TestServer;

beforeAll(async () => void ([browser, server] = await Promise.all([launchChromium(), startServer()])));
afterEach(() => closePages(browser));
afterAll(() => Promise.all([browser.close(), server.stop()]));

/** A row that can be pressed, and what the person is there. */
const person = (page: Page, name: string, place = '') => button(page, new RegExp(`\\b${name}\\b.*${place}`, 's'));
/**
 * Takes the first match, so a count on it is 0 or 1 however often the words occur.
 */
const text = (page: Page, words: string) => page.getByText(words, { exact: true }).first();
const openFiles = async (page: Page, set?: string) => {
  if (set) await press(page, set);
  await page.getByRole('tab', { name: /^Files/ }).tap();
};
const openList = async (page: Page) => {
  await openFiles(page, 'Alpha Team');
  await press(page, /^Night\/Day\?/);
  await text(page, 'Erin').waitFor();
};
/**
 * Expects the list to be in edit mode. It waits for the row to change state after the tap, because
 * Confirm would otherwise take over a choice not yet made. The patterns heed case: "Selected" does
 * not match a row that says "Not selected".
 */
const add = async (page: Page, name: string) => {
  await press(page, 'Add Users');
  await person(page, name, 'Not selected').tap();
  await person(page, name, 'Selected').waitFor();
  await press(page, 'Confirm');
  await person(page, name, 'Member').waitFor();
};

test('two people change one team list at once, neither loses anything, and the right ones come into a group', async () => {
  const [alice, bob] = await Promise.all([openApp(browser, server, 'alice'), openApp(browser, server, 'bob')]);
  await Promise.all([openList(alice), openList(bob)]);
  await press(alice, 'Edit');
  await press(bob, 'Edit');
  await add(alice, 'Grace');
  await holdUntil(person(alice, 'Erin', 'Member'), button(alice, 'Delete from Team List'));
  await press(alice, 'Delete from Team List');
  await add(bob, 'Joann');
  // What this tap does shows at the very end, where Dave has to be among the managers of Team 10.
  await person(bob, 'Dave', 'Member').tap();

  // The refusal comes with status 200, so the app has to find it in the reply and not in the
  // status. The second Confirm below succeeds without any further control call.
  await server.control('spoil', { path: '/api/objects/team_list/update', status: 200, reason: 'The list is locked' });
  await press(alice, 'Confirm');
  await notice(alice, 'The list is locked');
  // After the refusal both edits must still be there, the added Grace and the removed Erin, so
  // that Alice can confirm again without repeating them.
  await person(alice, 'Grace', 'Member').waitFor();
  await person(alice, 'Erin', 'Delete from Team List').waitFor();
  await press(alice, 'Confirm');
  await text(alice, 'Grace').waitFor();
  // Bob began editing before Alice saved. His Confirm must therefore add Joann without dropping
  // Grace or bringing back Erin.
  await press(bob, 'Confirm');
  for (const page of [alice, bob]) {
    await text(page, 'Joann').waitFor();
    await text(page, 'Grace').waitFor();
    // A count does not wait. It is reliable here because Joann and Grace have already appeared, so
    // the page shows the merged list.
    expect(await text(page, 'Erin').count()).toBe(0);
  }

  await press(alice, 'Apply Team List', 'Team 10');
  await alice.getByText('apply Team List "Night/Day?" to "Team 10"').waitFor();
  await press(alice, 'Confirm');
  await notice(alice, 'Team list "Night/Day?" was sucessfully applied!');
  await alice.getByText('Following users were not added to "Team 10": henry, nils').waitFor();
  await press(alice, 'Ok', 'Back');
  await alice.getByRole('tab', { name: /^Groups/ }).tap();
  await press(alice, 'Team 10');
  await worksIn(alice, 'Team 10');
  await press(alice, 'Roster');
  // Six are the three managers and the three others looked for below; henry and nils were left
  // out.
  await button(alice, 'Displaying 6 users').waitFor();
  for (const name of ['Alice', 'Carol', 'Dave']) await button(alice, new RegExp(`^Manager.*${name}`, 's')).waitFor();
  for (const name of ['Grace', 'Joann', 'Agency Jones']) await person(alice, name).waitFor();
});

test('somebody in a roster is found, also without a connection, and the profile offers what is known', async () => {
  const grace = await openApp(browser, server, 'grace');
  // Until then the phone does not know whom the roster names.
  await button(grace, /, Connected$/).waitFor();
  await hasFetched(grace, '/ViewRoster-');
  // From here to the search result everything must come from what the phone already holds, hence
  // the two waits above.
  await grace.context().setOffline(true);
  await press(grace, 'Roster');
  // Capitals find "Alice" too, so the search must not heed case.
  await grace.getByRole('textbox', { name: 'Search' }).fill('ALI');
  await button(grace, 'Displaying 1 user').waitFor();
  await grace.context().setOffline(false);
  await person(grace, 'Alice').tap();
  await holdUntil(button(grace, /020 123 4501/), told(grace, 'Copied'));
  await press(grace, 'Back');
  await person(grace, 'Erin').tap();
  // The state of the buttons below is read at once, without waiting, so the profile has to be
  // drawn first.
  await button(grace, 'Message').waitFor();
  for (const way of ['Call', 'SMS', 'Email']) expect(await button(grace, way).isDisabled()).toBe(true);
  await press(grace, 'Message');
  await button(grace, /^Select recipient.*Erin/).waitFor();
});

test('somebody with whom a file is shared can read it, change it once that is allowed, and has it no more when sharing ends', async () => {
  const [alice, henry] = await Promise.all([openApp(browser, server, 'alice'), openApp(browser, server, 'henry')]);
  await openFiles(alice, 'Alpha Team');
  await press(alice, /^Options, Shift handbook/, 'Share Settings', 'Add', 'Select User');
  await alice.getByRole('radio', { name: /henry/ }).tap();
  await button(alice, 'Remove, henry').waitFor();

  await openFiles(henry);
  await press(henry, /^Inbox/);
  // Waits for an entry that is there with and without the right to edit. Otherwise a count of 0
  // for "Rename" could come from a menu that is not drawn yet.
  const openMenu = async () => {
    await press(henry, /^Options, Shift handbook/);
    await button(henry, 'Properties').waitFor();
  };
  await openMenu();
  expect(await button(henry, 'Rename').count()).toBe(0);
  await press(henry, 'Close');
  await alice.getByRole('checkbox', { name: 'Can Edit, henry' }).tap();
  // Henry may open his menu again once the box shows as ticked, not merely after the tap.
  await alice.getByRole('checkbox', { name: 'Can Edit, henry', checked: true }).waitFor();
  await openMenu();
  await button(henry, 'Rename').waitFor();
  await press(henry, 'Close');

  await press(alice, 'Remove, henry');
  await alice.getByText('Not sharing with anyone').waitFor();
  // Henry touches nothing here: the file has to leave his open inbox by itself.
  await button(henry, /^Options, Shift handbook/).waitFor({ state: 'hidden' });
});

test('on a phone held across neither the talk button nor the number of people hides what a list ends with', async () => {
  const alice = await openApp(browser, server, 'alice');
  await alice.setViewportSize({ width: 915, height: 412 });
  // The pointer must be over the row, since the wheel scrolls what lies beneath it. The row is
  // free when it ends above the cover or to the left of it: a row at y 300 with height 50 ends at
  // 350 and clears a cover that begins at 360.
  const comesOut = async (row: Locator, cover: Locator) => {
    await row.hover();
    await alice.mouse.wheel(0, 9999);
    await until(async () => {
      const [one, other] = (await Promise.all([row.boundingBox(), cover.boundingBox()])).map((box) => box!);
      return one.y + one.height <= other.y || one.x + one.width <= other.x;
    });
  };
  await press(alice, 'Alpha Team', 'Roster');
  await person(alice, 'Bob').tap();
  await comesOut(text(alice, '020 123 4502'), button(alice, 'PTT'));

  // The three join the group, come online and get a position before the list of people on the map
  // is opened.
  for (const user of ['carol', 'dave', 'erin']) {
    await server.control('join', { set: 'g1@group.localhost', user, affiliation: 'member' });
    await server.control('appear', { user, presence: 'online' });
    await server.control('walk', { user, lat: 52.378, lon: 4.909 });
  }
  await press(alice, 'Back');
  await alice.getByRole('tab', { name: /^Map/ }).tap();
  await press(alice, 'Options', 'Find on Map', 'Find User');
  await comesOut(person(alice, 'Grace').last(), alice.getByText(/^Displaying/));
});
