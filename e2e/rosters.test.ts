/*
 * Plays through how people are chosen for groups, incidents and messages, in a real Chromium
 * against a test server. One browser and one server serve all the tests here, and between tests
 * only the pages are closed, so nothing here undoes what a test has changed on the server. Most
 * steps wait for a button whose name tells a person's standing, such as "Invited" or "Member", and
 * then press it. The server is steered through its control calls, while lost or late answers are
 * arranged in the page.
 */
import type { Browser, Page } from 'playwright-core';
import { openApp } from '../scripts/testing/app';
import { closePages, launchChromium } from '../scripts/testing/chromium';
import { startServer, type TestServer } from '../scripts/testing/server';
import { button, holdBack, holdUntil, notice, press, worksIn } from '../scripts/testing/steps';

let browser: Browser;
let server: TestServer;

// Both start at the same time, and the variables are set only when both are ready. The void keeps
// the pair from becoming the result of the hook.
beforeAll(async () => void ([browser, server] = await Promise.all([launchChromium(), startServer()])));
afterEach(() => closePages(browser));
afterAll(() => Promise.all([browser.close(), server.stop()]));

/**
 * The name has to stand as a whole word and the standing at the very end, so "Manager" doesn't
 * match "Manager Assistant". The s flag lets the gap between them run over line breaks.
 */
const person = (page: Page, name: string, affiliation: string) => button(page, new RegExp(`\\b${name}\\b.*${affiliation}$`, 's'));
const footer = (page: Page, text: string | RegExp) => button(page, text).waitFor();
/**
 * The tests count on one refusal for each call: the same request, sent again, gets through.
 */
const refuse = (path: string, reason: string) => server.control('spoil', { path, status: 403, reason });
const searchBox = (page: Page) => page.getByRole('textbox', { name: 'Search for user...' });

/**
 * Confirm is pressed whether or not the name is accepted. A name that is refused leaves the text
 * box open, and the caller can fill it again.
 */
const nameNewSet = async (page: Page, kind: string, name: string) => {
  await press(page, 'Create', kind);
  await page.getByRole('textbox', { name: 'Name' }).fill(name);
  await press(page, 'Confirm');
};
const editRoster = (page: Page, name: string) => press(page, `Options, ${name}`, 'Manage Incident', 'Edit Roster');

test('an incident gets its people from two departments, and another manager', async () => {
  const [alice, frank] = await Promise.all([openApp(browser, server, 'alice'), openApp(browser, server, 'frank')]);
  // A name of nothing but blanks counts as missing. The blanks around the next one are dropped, as
  // the message further down quotes "Warehouse 12" without them.
  await nameNewSet(alice, 'Incident', ' ');
  await alice.getByText('Name is required').waitFor();
  await alice.getByRole('textbox', { name: 'Name' }).fill(' Warehouse 12 ');
  await press(alice, 'Confirm', 'Add Users', 'Select All, Not selected');
  // The \1 repeats the first number: "5 of 5 invited" fits, "4 of 5 invited" doesn't.
  await footer(alice, /^(\d+) of \1 invited$/);
  await press(alice, 'Filter', /^Department/, 'Clear');
  await alice.getByRole('checkbox', { name: 'Police', exact: true }).tap();
  await press(alice, 'Save', 'Confirm');
  await person(alice, 'Iris', 'Not selected').waitFor();
  // This takes in the people of the second department. Those marked under the first filter have to
  // stay marked, which the loop below checks.
  await press(alice, 'Select All, Not selected', 'Confirm');
  for (const name of ['Bob', 'Grace', 'Iris', 'Jack']) await person(alice, name, 'Invited').waitFor();
  await press(alice, 'Confirm');
  // Henry was marked like the others, but the server leaves him out. The incident is made all the
  // same, and the message stays until Ok is pressed below.
  await alice.getByText('Following users were not added to "Warehouse 12": henry').waitFor();
  await press(frank, 'Invitation to Warehouse 12', 'Accept');
  await worksIn(frank, 'Warehouse 12');
  await frank.getByRole('tab', { name: /^Messages/ }).tap();
  await frank.getByText('No Messages found').waitFor();
  // Frank has to be back at his groups, or the later wait for the button to vanish would prove
  // nothing.
  await frank.getByRole('tab', { name: /^Groups/ }).tap();
  await press(alice, 'Ok');
  await worksIn(alice, 'Warehouse 12');

  await editRoster(alice, 'Warehouse 12');
  await person(alice, 'Frank', 'Member').waitFor();
  await person(alice, 'Grace', 'Invited').tap();
  // The tap has made Grace an assistant. Holding the same row goes further and offers her the
  // position of manager, which turns Alice into an assistant.
  await holdUntil(person(alice, 'Grace', 'Manager Assistant'), alice.getByText('Transfer manager position to Grace'));
  await press(alice, 'Confirm');
  await person(alice, 'Alice', 'Manager Assistant').waitFor();
  // One tap on a member takes him off the roster, and after Confirm the incident vanishes from
  // Frank's own list.
  await person(alice, 'Frank', 'Member').tap();
  await press(alice, 'Confirm');
  await notice(alice, 'Successfully updated "Roster"!');
  await button(frank, 'Warehouse 12').waitFor({ state: 'hidden' });
  await editRoster(alice, 'Warehouse 12');
  await person(alice, 'Grace', 'Manager').waitFor();
  await person(alice, 'Iris', 'Invited').waitFor();
  // A count doesn't wait, so it comes after two waits which show that the roster has been filled.
  expect(await person(alice, 'Frank', '').count()).toBe(0);
});

test('a roster that the server refuses stays as it was chosen, and the set is created once', async () => {
  const alice = await openApp(browser, server, 'alice');
  let creations = 0;
  // Requests are counted as they leave, so the refused one counts as well.
  alice.on('request', (request) => void (request.url().endsWith('/api/groups/create') && (creations += 1)));
  await refuse('/api/groups/create', 'Not now');
  await nameNewSet(alice, 'Group', 'Night Watch');
  await press(alice, 'Add Users');
  await person(alice, 'Carol', 'Not selected').tap();
  await person(alice, 'Carol', 'Invited').tap();
  await press(alice, 'Confirm', 'Confirm');
  await notice(alice, 'Failed to create "Night Watch"');

  // Only the first request for the roster is cut off. The group itself has been created just
  // before, and pressing Confirm again must send nothing but the roster.
  await alice.route('**/useraffil/set_multi', (route) => route.abort(), { times: 1 });
  await press(alice, 'Confirm');
  await notice(alice, 'Unable to reach the server');
  await refuse('/api/groups/useraffil/set_multi', 'Carol is on holiday');
  await press(alice, 'Confirm');
  await notice(alice, 'Carol is on holiday');
  await person(alice, 'Carol', 'Member').waitFor();
  await press(alice, 'Confirm');
  await worksIn(alice, 'Night Watch');
  // One creation was refused and one went through. A third would mean that a failed roster had
  // created the group again.
  expect(creations).toBe(2);
  await button(alice, 'Night Watch').waitFor();
});

test('people are found while one types, whatever the order of the answers', async () => {
  const alice = await openApp(browser, server, 'alice');
  await server.control('appear', { user: 'iris', presence: 'online' });
  await nameNewSet(alice, 'Group', 'Search Party');
  await press(alice, 'Add Users');
  await person(alice, 'Bob', 'Not selected').waitFor();
  const answer = await holdBack(alice, '**/users_search');
  // The wait is set up before the typing, because a request that has already left would not be
  // seen.
  const asked = alice.waitForRequest('**/users_search');
  await searchBox(alice).fill('a');
  // The response is not awaited yet: it is held back until answer() is called, and waiting here
  // would block the test.
  const late = (await asked).response();
  await searchBox(alice).fill('iri');
  await person(alice, 'Iris', 'Not selected').waitFor();
  answer();
  // Nothing comes when the app has given the question up.
  await (await late)?.finished();
  await person(alice, 'Online Iris', 'Not selected').tap();
  // A total of 1 tells that the list is still the one for "iri", and that the late answer for "a"
  // has not replaced it.
  await footer(alice, '1 of 1 selected');
  await searchBox(alice).fill('');
  // What was marked in another list counts, too.
  await person(alice, 'Bob', 'Not selected').tap();
  await footer(alice, /^2 of \d+ selected$/);
  await press(alice, 'Cancel');
  await alice.getByText('Your changes will be lost').waitFor();
  // Cancel answers the question and keeps the choice, then Confirm takes it over.
  await press(alice, 'Cancel', 'Confirm');
  await person(alice, 'Iris', 'Invited').waitFor();
});

test('people who come online move up, but never away from under a finger', async () => {
  const alice = await openApp(browser, server, 'alice');
  await nameNewSet(alice, 'Group', 'Divers');
  await press(alice, 'Add Users');
  await person(alice, 'Carol', 'Not selected').hover();
  // The button stays down while Dave comes online. Were the rows to move now, letting go would
  // meet somebody other than Carol.
  await alice.mouse.down();
  await server.control('appear', { user: 'dave', presence: 'online' });
  await person(alice, 'Online Dave', 'Not selected').waitFor();
  await alice.mouse.up();
  await person(alice, 'Carol', 'Invited').waitFor();
  await alice.waitForFunction(() => {
    const top = (name: string) => document.evaluate(`//*[text()="${name}"]`, document).iterateNext() as Element;
    // A smaller y is higher up. This is asked again until it holds, as the rows may move only
    // after the finger is lifted.
    return top('Dave').getBoundingClientRect().y < top('Carol').getBoundingClientRect().y;
  });
});

test('those who lead an incident lead its new group, also on a server that takes its time', async () => {
  await server.control('taskTime', { milliseconds: 1 });
  await server.control('capabilities', { AsyncEndpoints: { CreateIncidentSubgroup: true, GroupAffils: true } });
  const alice = await openApp(browser, server, 'alice');
  await press(alice, 'Options, Harbour Fire', 'Manage Incident', 'Create New Subgroup');
  await alice.getByRole('textbox', { name: 'Name' }).fill('Boats');
  await press(alice, 'Confirm');
  // A tap must not take the lead from Alice: the roster of the finished group still shows her as
  // Incident Manager.
  await person(alice, 'Alice', 'Incident Manager').tap();
  await person(alice, 'Bob', 'Incident Manager Assistant').waitFor();
  await press(alice, 'Add Users');
  await person(alice, 'Carol', 'Not selected').tap();
  await press(alice, 'Confirm', 'Confirm');
  await worksIn(alice, 'Boats');
  await press(alice, 'Options, Boats', 'Manage Group', 'Edit Roster');
  await person(alice, 'Alice', 'Incident Manager').waitFor();
  await person(alice, 'Carol', 'Invited').waitFor();
});

test('somebody of a linked department is chosen to write to', async () => {
  const alice = await openApp(browser, server, 'alice');
  await alice.getByRole('tab', { name: /^Messages/ }).tap();
  await press(alice, /^Select recipient/, 'Select User');
  await alice.getByRole('radio', { name: /Bob/ }).waitFor();
  await press(alice, 'Dept: Fire Department', 'Departments, Coast');
  await alice.getByRole('radio', { name: 'Coast Guard', exact: true }).tap();
  await press(alice, 'Confirm', 'Search');
  // Capitals find "Nils" too, so case doesn't matter to the search.
  await alice.getByRole('textbox', { name: 'Search for user...' }).fill('NIL');
  await footer(alice, 'Displaying 1 user');
  await alice.getByRole('radio', { name: /Nils/ }).tap();
  await button(alice, /^Select recipient.*Nils/).waitFor();
});
