/*
 * Lets two people work on the files of one group at the same time and checks that what one does
 * shows up for the other, including refusals by the server and requests that are slow or fail.
 * Failures are arranged through server.control before the step that meets them, and holdBack keeps
 * a request waiting until its returned function is called, so that passing states can be seen.
 * Browser and server are shared by all tests, so changes to the group's files outlast the test
 * that made them.
 */
import type { Browser, Page } from 'playwright-core';
import { openApp } from '../scripts/testing/app';
import { closePages, launchChromium } from '../scripts/testing/chromium';
import { startServer, type TestServer } from '../scripts/testing/server';
import { button, file, holdBack, notice, told } from '../scripts/testing/steps';

let browser: Browser;
let server: TestServer;

beforeAll(async () => void ([browser, server] = await Promise.all([launchChromium(), startServer()])));
afterEach(() => closePages(browser));
afterAll(() => Promise.all([browser.close(), server.stop()]));

/**
 * The menu of an entry is found by its name, so the name must be the one shown at that moment,
 * after any renaming.
 */
const choose = async (page: Page, name: string, action: string) => {
  await button(page, `Options, ${name}`).click();
  await button(page, action).click();
};
/**
 * Takes the last text field in the document, as the page beneath may have one too.
 */
const type = async (page: Page, text: string) => {
  await page.getByRole('textbox').last().fill(text);
  await button(page, 'Confirm').click();
};

test('what one person does with folders and files the other sees at once', async () => {
  const [alice, frank] = await Promise.all([openApp(browser, server, 'alice'), openApp(browser, server, 'frank')]);
  for (const page of [alice, frank]) {
    await button(page, 'Alpha Team').click();
    await page.getByRole('tab', { name: /^Files/ }).click();
  }

  await button(alice, 'Create').click();
  await button(alice, 'Folder').click();
  await type(alice, 'Night shift');
  await file(frank, 'Night shift').waitFor();

  // The refusal meets one request. The dialog stays open with the name typed in, so the second
  // Confirm sends it again and succeeds.
  await server.control('spoil', { path: '/api/objects/meta', status: 400, reason: 'This name is taken' });
  await choose(alice, 'Night shift', 'Rename');
  await type(alice, 'Day shift');
  await alice.getByText('This name is taken').waitFor();
  // Without the hold the answer could come before the progress bar has been looked for.
  const letGo = await holdBack(alice, '**/api/objects/meta');
  await button(alice, 'Confirm').click();
  await alice.getByRole('progressbar').waitFor();
  letGo();
  await file(frank, 'Day shift').waitFor();

  // Nothing can be moved into itself, so the folder is not among the places to choose.
  await choose(alice, 'Plans', 'Move');
  // count() doesn't wait, so the list has to be there first; otherwise zero would merely mean that
  // nothing had loaded yet.
  await file(alice, 'Day shift').waitFor();
  expect(await file(alice, 'Plans').count()).toBe(0);
  await file(alice, 'Day shift').click();
  await button(alice, 'Confirm').click();
  // Gone from the top is not enough: Frank also has to find the folder again inside the other one.
  await file(frank, 'Plans').waitFor({ state: 'hidden' });
  await file(frank, 'Day shift').click();
  await file(frank, 'Plans').waitFor();

  // Whoever is in a folder that goes is led out of it, and likewise out of an image.
  const isLedOut = async (name: string, inside: string) => {
    // inside names a button that shows while Frank is in the place to be deleted. It must be there
    // first, or its absence afterwards would prove nothing.
    await button(frank, inside).waitFor();
    await choose(alice, name, 'Delete');
    // It may be gone again when the press has come to its end on a busy device.
    await Promise.all([notice(frank, 'Item was deleted'), button(alice, 'Confirm').click()]);
    await button(frank, inside).waitFor({ state: 'hidden' });
    await file(frank, 'Notes').waitFor();
  };
  await isLedOut('Day shift', 'Plans');
  // The notice of the first deletion has to be gone, otherwise it would be taken for that of the
  // second.
  await told(frank, 'Item was deleted').waitFor({ state: 'hidden' });
  await file(frank, 'Quay.png').click();
  await isLedOut('Quay.png', 'Back');
  await file(alice, 'Recycle Bin').click();
  await choose(alice, 'Day shift', 'Restore');
  await file(alice, 'Day shift').waitFor({ state: 'hidden' });
  await file(frank, 'Day shift').waitFor();
});

test('a share ends where it has brought something, and its owner keeps the file', async () => {
  const [grace, frank] = await Promise.all([openApp(browser, server, 'grace'), openApp(browser, server, 'frank')]);
  for (const page of [grace, frank]) {
    await button(page, 'Alpha Team').click();
    await page.getByRole('tab', { name: /^Files/ }).click();
  }
  await button(frank, 'Options, Notes').click();
  // Shows that the menu is open before the missing entry is counted.
  await button(frank, 'Share Settings').waitFor();
  expect(await button(frank, 'Break Share').count()).toBe(0);

  await choose(grace, 'Shift plan.pdf', 'Break Share');
  await file(frank, 'Shift plan.pdf').waitFor({ state: 'hidden' });
  await grace.getByRole('tab', { name: /^Groups/ }).click();
  await button(grace, 'Storm Drill').click();
  await grace.getByRole('tab', { name: /^Files/ }).click();
  // The file is gone from Alpha Team but still stands in the group that shared it.
  await file(grace, 'Shift plan.pdf').waitFor();
});

test('what the server refuses is told in its own words and changes nothing; a link to the web reaches everybody', async () => {
  const [alice, frank] = await Promise.all([openApp(browser, server, 'alice'), openApp(browser, server, 'frank')]);
  for (const page of [alice, frank]) {
    await button(page, 'Alpha Team').click();
    await page.getByRole('tab', { name: /^Files/ }).click();
  }
  await server.control('spoil', { path: '/api/objects/copy', status: 403, reason: 'That workspace is full' });
  await choose(alice, 'Ferry.webm', 'Copy');
  await button(alice, 'My Workspace').last().click();
  await alice.getByText('That workspace is full').waitFor();

  await server.control('spoil', { path: '/api/objects/move', status: 403, reason: 'Ferry.webm is being read' });
  await choose(alice, 'Ferry.webm', 'Move');
  // Notes is in the list beneath as well as among the places to choose; the last one in the
  // document is taken.
  await file(alice, 'Notes').last().click();
  await button(alice, 'Confirm').click();
  await alice.getByText('Ferry.webm is being read').waitFor();
  // Frank's list still has the file exactly once, so the refused copy and move have left no trace
  // there.
  expect(await file(frank, 'Ferry.webm').count()).toBe(1);

  await button(alice, 'Create').click();
  await button(alice, 'Bookmark').click();
  await alice.getByRole('textbox', { name: 'Name' }).fill('A weather map');
  const address = alice.getByRole('textbox', { name: 'URL' });
  await address.fill('ftp://weather.test/?http://');
  await alice.getByText('Not http:// or https:// format').waitFor();
  await address.fill(`${server.url}/camera`);
  await button(alice, 'Create').last().click();
  // Waiting begins before the click, since the new page could otherwise open before anybody
  // listens for it.
  const [opened] = await Promise.all([frank.context().waitForEvent('page'), file(frank, 'A weather map').click()]);
  expect(opened.url()).toBe(`${server.url}/camera`);

  // Whoever has it lead elsewhere leaves it the name that it has got meanwhile.
  await choose(alice, 'A weather map', 'Edit');
  // Alice's dialog was opened under the old name and stays open while Frank renames the entry.
  // Saving must send the new address without putting the old name back.
  await address.fill(`${server.url}/camera?today`);
  await choose(frank, 'A weather map', 'Rename');
  await type(frank, 'The sky');
  // Makes sure that the new name has reached Alice before she saves.
  await alice.getByText('The sky').waitFor();
  await button(alice, 'Save').click();
  await address.waitFor({ state: 'hidden' });
  // Found under Frank's name and opened at Alice's address, so both changes have survived.
  const [changed] = await Promise.all([frank.context().waitForEvent('page'), file(frank, 'The sky').click()]);
  expect(changed.url()).toBe(`${server.url}/camera?today`);
});

test('files that are picked show that they are on their way, and what was said of their failure goes when they have come', async () => {
  const alice = await openApp(browser, server, 'alice');
  await button(alice, 'Alpha Team').click();
  await alice.getByRole('tab', { name: /^Messages/ }).click();
  await button(alice, 'Attach').click();
  await button(alice, 'Select QM Object').click();
  await file(alice, 'Hydrants.kml').waitFor();
  await server.control('spoil', { path: '/api/requestItems', status: 503 });
  await button(alice, /^Directory/).click();
  // In place before the group is pressed, so that its request is caught while the progress bar is
  // checked.
  const letGo = await holdBack(alice, '**/api/requestItems');
  await alice.getByText('Bravo Team', { exact: true }).click();
  await alice.getByRole('progressbar').waitFor();
  // While the answer is still out, the list must not claim to be empty.
  expect(await alice.getByText('No files found').count()).toBe(0);
  // The next attempt follows after a second.
  const letSecondGo = await holdBack(alice, '**/api/requestItems');
  // The second hold already stands when the first request goes off to fail. The next attempt is
  // thus stopped, and the message of failure stays until it has been seen.
  letGo();
  const failure = alice.getByText("Can't load files");
  await failure.waitFor();
  letSecondGo();
  // The message has to go by itself once the second attempt gets through, without another press.
  await failure.waitFor({ state: 'hidden' });
  await file(alice, 'Ferry.webm').waitFor();
});
