/*
 * Plays people using the app in Chromium against a test server, and takes them through inviting,
 * renaming, deleting, texting, archiving and joining groups. One browser and one server are shared
 * by the tests; pages are closed after each test, but nothing here resets the server, so names and
 * memberships changed by one test are still changed in the next. Where a refusal is tested, it is
 * arranged first, then the buttons are pressed, and then both the message and the screen that
 * remains are checked.
 */
import type { Browser, Page } from 'playwright-core';
import { openApp } from '../scripts/testing/app';
import { closePages, launchChromium } from '../scripts/testing/chromium';
import { startServer, type TestServer } from '../scripts/testing/server';
import { button, holdBack, notice, press, worksIn } from '../scripts/testing/steps';

let browser: Browser;
let server: TestServer;

beforeAll(async () => void ([browser, server] = await Promise.all([launchChromium(), startServer()])));
afterEach(() => closePages(browser));
afterAll(() => Promise.all([browser.close(), server.stop()]));

const DIVE_TEAM = 'g11@group.localhost';

/**
 * Playwright counts an element that is not in the page at all as hidden, so a row that was removed
 * satisfies this too.
 */
const gone = (page: Page, name: string) => button(page, name).waitFor({ state: 'hidden' });
/**
 * Has to be awaited before the press that it is meant for. Without `times` one request is refused,
 * which is why the tests can press the same button again and expect success.
 */
const refuse = (path: string, reason: string) => server.control('spoil', { path, status: 403, reason });

test('an invitation is accepted, and a group that one was invited to is left', async () => {
  const [alice, bob] = [await openApp(browser, server, 'alice'), await server.signIn('bob')];
  // Bob has no page, just a session and a connection. He connects before he invites, because the
  // frames awaited further down are what tells him of Alice's joining and leaving.
  await bob.connect();
  const data = JSON.stringify([{ group: DIVE_TEAM, userlist: ['alice@localhost'], affiliation: 'invited' }]);
  await bob.post('/api/groups/useraffil/set_multi', { data });

  await refuse('/api/groups/invite/accept', 'Too late');
  await press(alice, 'Invitation to Dive Team', 'Accept');
  await notice(alice, 'Sorry, something went wrong.');
  await worksIn(alice, 'My Workspace');

  // The refused attempt must have left the invitation in place, or there would be nothing to
  // accept here.
  await press(alice, 'Invitation to Dive Team', 'Accept');
  await worksIn(alice, 'Dive Team');
  await bob.frame(DIVE_TEAM, 'alice@localhost', 'member');
  await press(alice, 'Options, Dive Team', 'Leave Group');
  await bob.frame(DIVE_TEAM, 'alice@localhost', 'none');
  await gone(alice, 'Dive Team');
  await worksIn(alice, 'My Workspace');
  // The remaining invitation has to go as well: a tab with something new has a longer name, ending
  // in "New Content", and the exact match below would not find it.
  await press(alice, 'Invitation to Charlie Team', 'Dismiss');
  // Nothing is new any more.
  await alice.getByRole('tab', { name: 'Groups and Incidents', exact: true }).waitFor();
});

test('a group is renamed and deleted, and a colleague sees it at once', async () => {
  const [alice, bob] = await Promise.all([openApp(browser, server, 'alice'), openApp(browser, server, 'bob')]);
  // Ends with the first Confirm, which checks the name and leads to a question. A valid name
  // therefore takes a second Confirm before the request goes out; a blank one stays in the box
  // with its error.
  const rename = async (name: string) => {
    await press(alice, 'Options, Alpha Team', 'Manage Group', 'Rename Group');
    const box = alice.getByRole('textbox', { name: 'Rename Group' });
    await box.tap();
    await box.fill(name);
    await press(alice, 'Confirm');
  };
  await rename(' ');
  await alice.getByText('Cannot be empty').waitFor();
  await press(alice, 'Cancel');
  await refuse('/api/groups/profile/set', 'This name is taken');
  await rename('Harbour Team');
  await press(alice, 'Confirm');
  await alice.getByText('This name is taken').waitFor();
  // Nobody types it twice.
  await alice.waitForFunction(() => document.querySelector('input:focus')?.matches('[aria-label="Rename Group"][value="Harbour Team"]'));
  await press(alice, 'Confirm');
  await alice.getByText('Rename "Alpha Team" to "Harbour Team"?').waitFor();
  await press(alice, 'Confirm');
  await Promise.all([alice, bob].map((page) => button(page, 'Harbour Team').waitFor()));

  // Stops at the question, so that a refusal or a held answer can be put in place before Confirm
  // sends the request.
  const remove = () => press(alice, 'Options, Harbour Team', 'Manage Group', 'Delete Group');
  await remove();
  await refuse('/api/groups/deactivate', 'It is still needed');
  await press(alice, 'Confirm');
  await notice(alice, 'It is still needed');
  await worksIn(alice, 'Harbour Team');
  // While the answer takes its time, nobody can ask again.
  await remove();
  const answer = await holdBack(alice, '**/api/groups/deactivate');
  await press(alice, 'Confirm');
  await alice.getByRole('button', { name: 'Confirm', disabled: true }).waitFor();
  answer();
  await Promise.all([alice, bob].map((page) => gone(page, 'Harbour Team')));
  await worksIn(alice, 'My Workspace');
});

test('a text message that could not be sent is offered again', async () => {
  const alice = await openApp(browser, server, 'alice');
  const box = alice.getByRole('textbox', { name: 'Send SMS Alert' });
  await press(alice, 'Options, Team 10', 'Send SMS Alert');
  await box.tap();
  await box.fill('Come to the quay');
  await refuse('/api/groups/summon', 'No credit');
  // The first Confirm takes the text, the second answers the question that follows it.
  await press(alice, 'Confirm', 'Confirm');
  await notice(alice, 'Failed to send SMS');
  expect(await box.inputValue()).toBe('Come to the quay');
  // The second question is only about what the message offers.
  const letGo = await holdBack(alice, '**/api/groups/summon');
  // Cancel turns down what the second question offers, not the message: the request still goes
  // out, is held back while the progress bar is looked for, and ends in success.
  await press(alice, 'Confirm', 'Cancel');
  await alice.getByRole('progressbar').waitFor();
  letGo();
  await notice(alice, 'Successfully sent out SMS alert');
});

test('an unused group warns its members, gets more time, and is archived', async () => {
  const [alice, bob] = await Promise.all([openApp(browser, server, 'alice'), openApp(browser, server, 'bob')]);
  await press(alice, 'Options, Delta Team', 'Manage Group', 'Lifecycle Details', 'Extend Deadline', 'Confirm');
  // The two texts belong together: 14 days were added and 17 are left, so 3 remained before.
  await alice.getByText('(auto-delete in 17 days)').waitFor();
  await alice.getByText('Extended by 14 days').waitFor();
  // Archiving goes to the same path as deleting does in the test above.
  await refuse('/api/groups/deactivate', 'Its files are open');
  await press(alice, 'Archive', 'Confirm');
  await notice(alice, 'Its files are open');
  await press(alice, 'Options, Delta Team', 'Manage Group', 'Archive Group', 'Confirm');
  await Promise.all([alice, bob].map((page) => gone(page, 'Delta Team, Inactive')));
});

test('the row that one works in stays where it is when another comes in above it', async () => {
  const alice = await openApp(browser, server, 'alice');
  await alice.setViewportSize({ width: 412, height: 600 });
  const row = button(alice, 'Flood Boats');
  await row.tap();
  // Measured from the top of the visible area, not of the list. An unchanged value means that the
  // list has scrolled by as much as the new row pushed it down.
  const place = async () => (await row.boundingBox())!.y;
  const before = await place();
  await server.control('invite', { set: DIVE_TEAM, user: 'alice' });
  // Waits for "attached" because the new row may lie above the visible part of the list.
  await button(alice, 'Invitation to Dive Team').waitFor({ state: 'attached' });
  expect(await place()).toBe(before);
});

test('who is not taken into a group is told', async () => {
  const alice = await openApp(browser, server, 'alice');
  // The answer reports success and yet names Alice among those not admitted, so the app has to
  // look at the list and not just at the flag.
  await alice.route('**/set_multi_member_affils', (route) =>
    route.fulfill({ json: { success: true, not_permitted_users: ['alice@localhost'] } }),
  );
  await press(alice, 'Options', 'Join Group or Incident', 'Storm Drill');
  await notice(alice, 'An error occurred while trying to join');
});
