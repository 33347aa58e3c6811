/*
 * Cuts the server off while something is being opened, and checks how the app recovers or gives
 * up. Each test gets a fresh page for Alice inside her team, waits until the control it needs is
 * there, makes the server unreachable and then presses. Where recovery is expected, nothing is
 * pressed after the connection returns: the content has to come by itself.
 */
import type { Browser, Page } from 'playwright-core';
import { openApp } from '../scripts/testing/app';
import { closePages, launchChromium } from '../scripts/testing/chromium';
import { startServer, type TestServer } from '../scripts/testing/server';
import { button, notice, press } from '../scripts/testing/steps';

let browser: Browser;
let server: TestServer;
let alice: Page;

beforeAll(async () => void ([browser, server] = await Promise.all([launchChromium(), startServer()])));
beforeEach(async () => {
  alice = await openApp(browser, server, 'alice');
  await press(alice, 'Alpha Team');
});
// Restores the connection even when a test stopped halfway, as the server is shared and the next
// sign-in needs it.
afterEach(() => Promise.all([closePages(browser), setUnreachable(false)]));
afterAll(() => Promise.all([browser.close(), server.stop()]));

const setUnreachable = (unreachable: boolean) => server.control('unreachable', { unreachable });

// The last column holds functions because the table is built when the file loads, before there is
// a page in "alice".
test.each([
  ['a PDF file', /^Files/, [], 'Shift plan.pdf', () => alice.getByText('Page: 1 / 1')],
  ['a film', /^Files/, [], 'Ferry.webm', () => alice.locator('video')],
  ['departments', /^Map/, ['Options', 'Layer Options'], 'Department User Locations', () => alice.getByText('Harbour Region')],
])('what is opened without a connection comes as soon as there is one: %s', async (_, tab, way, last, shown) => {
  await alice.getByRole('tab', { name: tab }).tap();
  // For files the way is empty, and nothing is pressed here.
  await press(alice, ...way);
  await button(alice, last).waitFor();
  await setUnreachable(true);
  await press(alice, last);
  // Proves that the attempt without a connection has failed. Retry itself is never pressed.
  await button(alice, 'Retry').waitFor();
  await setUnreachable(false);
  await shown().waitFor();
});

test('people whom one looks for in another department without a connection are listed as soon as there is one', async () => {
  await alice.getByRole('tab', { name: 'Groups and Incidents' }).tap();
  await press(alice, 'Options, Alpha Team', 'Manage Group', 'Edit Roster', 'Add Users', 'Filter');
  await alice.getByText('Department', { exact: true }).tap();
  await press(alice, 'Clear');
  await alice.getByRole('checkbox', { name: 'Police', exact: true }).tap();
  await press(alice, 'Save');
  await setUnreachable(true);
  await press(alice, 'Confirm');
  // The notice must come first; with the connection back too early, the list could load without
  // any failure.
  await notice(alice, 'Error getting user list');
  await setUnreachable(false);
  await alice.getByText('Iris Irving').waitFor();
});

test('the list of groups that one could join closes when it cannot be had', async () => {
  await alice.getByRole('tab', { name: 'Groups and Incidents' }).tap();
  await press(alice, 'Options');
  // The menu entry has to be there before the connection goes, so that the failure falls on the
  // list and not on the menu.
  await button(alice, 'Join Group or Incident').waitFor();
  await setUnreachable(true);
  await press(alice, 'Join Group or Incident');
  await notice(alice, 'Sorry, something went wrong.');
  await alice.getByRole('dialog').waitFor({ state: 'hidden' });
});
