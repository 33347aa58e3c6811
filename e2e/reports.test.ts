/*
 * Follows reports from the form in which they are written to the server, to other users and back,
 * above all when something gets in between: no network, a second writer, a deletion, a removal
 * from the group or a closed page. The form lives in an iframe, so the helpers look it up anew for
 * each step and wait until its text or picture is really there. One test server runs through the
 * whole file and keeps what earlier tests saved or deleted. A new test therefore has to pick
 * reports and users that are still in place.
 */
import type { Browser, Frame, Page } from 'playwright-core';
import { mainScreen, openApp, openPhone, signIn } from '../scripts/testing/app';
import { closePages, launchChromium } from '../scripts/testing/chromium';
import { startServer, type TestServer } from '../scripts/testing/server';
import { button, hasFetched, notice, press } from '../scripts/testing/steps';
import { drag } from '../scripts/testing/touch';
import { until } from '../scripts/testing/until';

let browser: Browser;
let server: TestServer;

beforeAll(async () => void ([browser, server] = await Promise.all([launchChromium(), startServer()])));
afterEach(() => closePages(browser));
afterAll(() => Promise.all([browser.close(), server.stop()]));

/** Each of these has a meaning somewhere on the way from a form to the server and back. */
const TRICKY = `$& $1 </script><!-- "quoted" 'so' \\n \`x\` & مرحبا 🔥`;

/**
 * A frame locator is resolved at each use, so it goes on working when a save replaces the iframe.
 */
const form = (page: Page) => page.frameLocator('iframe');
const text = (page: Page) => form(page).getByRole('textbox', { name: 'What is happening' });
/** The page with a form is another one after each save. */
const shows = (page: Page, words: string) => {
  const now = () => text(page).inputValue({ timeout: 1000 });
  // A read that fails because the form is just being replaced counts as an empty text and is tried
  // again. The limit of one second keeps a single try from using up the whole wait.
  return until(async () => (await now().catch(() => '')) === words);
};

/**
 * The names are pressed one after the other, so the last may also be a report or a button such as
 * 'Create'. With none it stops at the list of files.
 */
const openFiles = async (page: Page, ...folders: string[]) => {
  await press(page, 'Alpha Team');
  await page.getByRole('tab', { name: /^Files/ }).tap();
  await press(page, ...folders);
};
const write = async (page: Page, words: string) => {
  await press(page, 'Edit');
  await text(page).fill(words);
  await press(page, 'Save');
  // Until then it may be lost with the app.
  await button(page, 'Edit').waitFor();
};

const addPhoto = async (page: Page) => {
  // The wait begins before the press that opens the chooser, and is awaited only after it:
  // awaiting it here would block the steps that bring the chooser up.
  const chooser = page.waitForEvent('filechooser');
  await form(page).getByRole('button', { name: 'Add a photo' }).press('Enter');
  await press(page, 'Upload File');
  await (await chooser).setFiles('server/files/f/quay.png');
  await press(page, 'Submit');
  await photo(page);
};
/** Waits until there is a picture and not just its place. */
const photo = async (page: Page) => {
  const picture = form(page).locator('figure:not(.loading) img');
  // `naturalWidth` is 0 until the image has been decoded, and 0 lets `until` go on waiting.
  await until(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth));
};

/** Runs in each page: one inside another gets its place on the screen only when it has been read. */
const placeLate = () => {
  // Into a page with a process of its own the script may come late, and would hide it for good.
  if (self === top || document.readyState === 'complete') return;
  // An adopted sheet needs no element to hang on, so it works at the early moment when an init
  // script runs.
  const style = new CSSStyleSheet();
  style.replaceSync('html { display: none }');
  document.adoptedStyleSheets = [style];
  // Until the load event nothing in the form has a size. A height that the form measured earlier
  // is useless, and it has to measure again once it is shown.
  addEventListener('load', () => (document.adoptedStyleSheets = []));
};

/**
 * A saved report carries a number after its name, which tells it from the plain 'Incident report'
 * in the choice of forms.
 */
const NAME = /^Incident report \d/;

test('a report that is written in a tunnel, with a photo, reaches the others once and as it was at last', async () => {
  const [alice, frank] = await Promise.all([openApp(browser, server, 'alice'), openApp(browser, server, 'frank')]);
  await Promise.all([alice, frank].map((page) => openFiles(page)));
  await press(alice, 'Create', 'Sitrep');
  // Everything the next steps need has to be loaded before the network goes, or the form could not
  // open.
  await hasFetched(alice, '/SitrepModal-', '/FileModal-', '/forms/incident.html');

  const context = alice.context();
  await context.setOffline(true);
  await press(alice, 'Incident report', 'Confirm');
  await text(alice).fill('Smoke');
  await addPhoto(alice);
  await press(alice, 'Save');
  await write(alice, 'Fire');
  // The text holds replacement patterns of `String.replace`, the end of a script element, the
  // start of an HTML comment, quotes, a backslash, the separator of form data and characters
  // beyond ASCII. Any step that inserts it without escaping would change it or break the page.
  await write(alice, TRICKY);
  await shows(alice, TRICKY);
  // The page goes while the report has not been sent. Only the storage of the context remains, and
  // a new page in the same context has to deliver the report from there.
  await alice.close();
  await context.setOffline(false);
  await mainScreen(await signIn(context, server, 'alice'));

  // The script affects only documents loaded from now on, so it has to be added before the report
  // is opened.
  await frank.context().addInitScript(placeLate);
  await button(frank, NAME).tap();
  await shows(frank, TRICKY);
  await photo(frank);
  // On a narrower page a text needs more lines, and is still seen whole.
  for (const width of [412, 320]) {
    await frank.setViewportSize({ width, height: 915 });
    // The text is seen whole when its content is no higher than the field. At a width of 320 it
    // wraps into more lines than at 412, so the field has to grow after the change.
    await until(() => text(frank).evaluate((field) => field.scrollHeight <= field.clientHeight));
  }
  await press(frank, 'Back');
  // The three saves without a network must end up as one report, not as one for each version.
  expect(await button(frank, NAME).count()).toBe(1);
});

test('of two people who change the same report nobody loses a word without being asked', async () => {
  const pages = await Promise.all([openApp(browser, server, 'alice'), openApp(browser, server, 'frank')]);
  const [alice, frank] = pages;
  await Promise.all(pages.map((page) => openFiles(page, 'Reports', 'Oil in the basin')));

  // In both rounds Frank saves while Alice is still writing. 'Cancel' keeps her text and brings it
  // to Frank, 'Confirm' drops it for his. Either way both pages must end with the same words.
  for (const [answer, outcome] of [
    ['Cancel', 'Oil, says Alice'],
    ['Confirm', 'Oil, says Frank'],
  ]) {
    await press(alice, 'Edit');
    await text(alice).fill('Oil, says Alice');
    const taken = frank.waitForResponse((reply) => reply.url().includes('/sitrep/update'));
    await write(frank, 'Oil, says Frank');
    // The request is form-encoded, with the values of the report as JSON in its field 'data'. The
    // sorted keys have to be exactly these five, so nothing else from the page is sent along.
    const { data } = JSON.parse(new URLSearchParams((await taken).request().postData()!).get('data')!);
    expect(Object.keys(data).sort()).toEqual(['hurt', 'needed', 'source', 'status', 'text']);
    // The server has answered Frank's update by now, so her save is sure to meet a newer version
    // than the one she began with.
    await press(alice, 'Save');
    await alice.getByText('This sitrep has been updated by another user').waitFor();
    await press(alice, answer);
    await Promise.all(pages.map((page) => shows(page, outcome)));
  }
});

test('a form that does not come says so, and nobody is held by it', async () => {
  const phone = await openPhone(browser);
  // The form is fetched under this path, so it fails to come while the rest of the app still
  // loads.
  await phone.route('**/api/objects/dl/**', (route) => route.abort());
  const page = await signIn(phone, server, 'alice');
  await mainScreen(page);
  await openFiles(page);
  for (const next of ['Cancel', 'Retry']) {
    await press(page, 'Create', 'Sitrep', 'Incident report', 'Confirm');
    await page.getByText('Unable to reach the server').waitFor();
    // The first round cancels and must leave 'Create' usable for the second. There the block is
    // lifted before 'Retry', and the same dialog has to get the form.
    if (next === 'Retry') await phone.unrouteAll();
    await press(page, next);
  }
  await text(page).waitFor();
});

test('a report that is deleted does not take away what somebody is writing there', async () => {
  const pages = await Promise.all([openApp(browser, server, 'alice'), openApp(browser, server, 'frank')]);
  const [alice, frank] = pages;
  await Promise.all(pages.map((page) => openFiles(page, 'Reports')));
  await press(frank, 'Smoke at the quay', 'Edit');
  await text(frank).fill('The roof has come down');
  await press(alice, 'Options, Smoke at the quay', 'Delete', 'Confirm');

  await frank.getByRole('alert').getByText('Item was deleted').waitFor();
  // The deletion is only announced: his text and the 'Save' button stay until he gives up the text
  // himself.
  expect(await text(frank).inputValue()).toBe('The roof has come down');
  await button(frank, 'Save').waitFor();
  await press(frank, 'Cancel', 'Yes');
  await button(frank, 'Back').waitFor();
  // Whoever only reads it is told as well.
  await frank.getByRole('alert').getByText('Item was deleted').waitFor();
});

test('a form reaches nothing of the app, and cannot lead it away', async () => {
  const page = await openApp(browser, server, 'alice');
  await openFiles(page, 'Reports', 'Pump 3');
  await form(page).getByText('What is damaged').waitFor();
  // A frame locator cannot run scripts, so the frame itself is needed. The code then runs as a
  // script of the form would.
  const frame = page.frames().find((one) => one !== page.mainFrame()) as Frame;
  const attempts = await frame.evaluate(() => {
    // Errors are turned into their names, as only plain values come back from the page. Any
    // attempt that succeeds would show its result instead.
    const attempt = (work: () => unknown) => {
      try {
        return String(work());
      } catch (error) {
        return (error as Error).name;
      }
    };
    // A form may keep something in its `localStorage`, but it must not be the one of the app: the
    // form reads 'behind' while the app finds null.
    localStorage.setItem('left', 'behind');
    return [
      () => document.cookie,
      () => parent.document.body,
      () => indexedDB.open('any'),
      () => (top!.location.href = 'https://elsewhere.example/'),
      () => localStorage.getItem('left'),
    ].map(attempt);
  });
  expect(attempts).toEqual(['SecurityError', 'SecurityError', 'SecurityError', 'SecurityError', 'behind']);
  expect(await page.evaluate(() => localStorage.getItem('left'))).toBeNull();

  // The link has to open in a page of its own, and the form has to be still in place afterwards.
  // The wait begins before the key press so that the new page is not missed.
  const opened = page.context().waitForEvent('page');
  await frame.evaluate(() => {
    document.body.insertAdjacentHTML('afterbegin', '<a href="https://elsewhere.example/">Elsewhere</a>');
  });
  await frame.getByRole('link', { name: 'Elsewhere' }).press('Enter');
  await opened;
  await form(page).getByText('What is damaged').waitFor();
});

test('what is half written when the app is left is neither saved nor given up unasked', async () => {
  const alice = await openApp(browser, server, 'alice');
  await openFiles(alice);
  await press(alice, 'Create', 'Sitrep', 'Incident report', 'Confirm');
  await text(alice).fill('Smoke');
  await alice.evaluate(() => {
    // A property on the document itself hides the getter it inherits, so the app takes the page
    // for hidden. The event has to follow, since changing the value tells nobody.
    Object.defineProperty(document, 'hidden', { value: true });
    document.dispatchEvent(new Event('visibilitychange'));
  });
  // The question that 'Yes' answers shows that the text was still there. Had it been saved on
  // leaving, 'Cancel' would have nothing to ask.
  await press(alice, 'Cancel', 'Yes');
  await button(alice, 'Create').waitFor();
});

test('a half-written report is lost with its page only after a question, unless its writer has signed out in another one', async () => {
  const alice = await openApp(browser, server, 'alice');
  const asked: string[] = [];
  alice.on('dialog', (question) => {
    asked.push(question.type());
    // Dismissing a 'beforeunload' question means staying. With a listener in place each dialog
    // must be answered, or the page would hang.
    void question.dismiss();
  });
  const begin = async () => {
    await openFiles(alice, 'Create', 'Sitrep', 'Incident report', 'Confirm');
    await text(alice).fill('Smoke');
  };
  await begin();
  // `close` with `runBeforeUnload` does not wait for the page to go, so the question is awaited
  // beside it.
  await Promise.all([alice.waitForEvent('dialog'), alice.close({ runBeforeUnload: true })]);
  await press(alice, 'Save');
  await button(alice, 'Edit').waitFor();
  // The report has been saved by now, so the reload must not ask. A question here would be a
  // second entry in `asked`.
  await alice.reload();
  await mainScreen(alice);

  await begin();
  // To the browser this looks as if the page were left.
  const frame = alice.frames().find((one) => one !== alice.mainFrame()) as Frame;
  await frame.evaluate(() => document.body.insertAdjacentHTML('afterbegin', '<a href="tel:112">Call</a>'));
  await form(alice).getByRole('link', { name: 'Call' }).press('Enter');
  const other = await signIn(alice.context(), server, 'alice');
  await alice.getByText('open in another window').waitFor();
  await mainScreen(other);
  // Logging out in the second page ends the first one too. Its half-written text would normally
  // raise the question, but must not hold back the login screen.
  await press(other, 'Options', 'Log out', 'Logout and forget me');
  await alice.getByRole('textbox', { name: 'Username' }).waitFor();
  expect(asked).toEqual(['beforeunload']);
});

test('whoever is taken out of the group while writing a report there can still save it, and change it where it is kept', async () => {
  const frank = await openApp(browser, server, 'frank');
  await openFiles(frank, 'Reports', 'Pump 3');
  await press(frank, 'Edit');
  // The locator is looked up at each use, so it serves for the report in the group and later for
  // the one in the workspace.
  const damage = form(frank).getByRole('textbox', { name: 'What is damaged' });
  await damage.fill('The pump has stopped');
  // Frank stays out of the group from here on, so a later test cannot use him there.
  await server.control('join', { set: 'g1@group.localhost', user: 'frank', affiliation: 'none' });
  await frank.getByText('You have been removed from Alpha Team').waitFor();
  expect(await damage.inputValue()).toBe('The pump has stopped');

  await press(frank, 'Save');
  // The server refuses the update from somebody who is no longer a member, but the report is not
  // thrown away.
  await frank.getByText('Failed to update "Pump 3"').waitFor();
  // Among the uploads it waits for a decision.
  await drag(frank.getByRole('tab', { name: /^Groups/ }), { x: 0, y: 280 });
  await press(frank, 'Keep in My Workspace');
  // What the server has stored is searched as JSON text. This works for words without quotes or
  // backslashes, which JSON would escape.
  const isWritten = (words: string) => until(async () => JSON.stringify(await server.control('written')).includes(words));
  await isWritten('The pump has stopped');
  // There it is a form like any other.
  await press(frank, 'Close', 'My Workspace');
  await frank.getByRole('tab', { name: /^Files/ }).tap();
  await press(frank, 'Pump 3', 'Edit');
  await damage.fill('The pump runs again');
  await press(frank, 'Save');
  // The second change proves that the kept report can be edited in its new place and was not just
  // stored there once.
  await isWritten('The pump runs again');
});

test('whoever responds to a call for help while writing a report finds the text again', async () => {
  const alice = await openApp(browser, server, 'alice');
  await openFiles(alice);
  const begin = () => press(alice, 'Create', 'Sitrep', 'Incident report', 'Confirm');
  await begin();
  await text(alice).fill('Smoke on the 2nd floor');
  await server.control('emergency', { user: 'bob', set: 'g1@group.localhost' });
  await press(alice, 'Respond');
  // Responding leads her away from the files, so she has to go back to them. The same form, begun
  // anew, must then open with the earlier text instead of an empty field.
  await alice.getByRole('tab', { name: /^Files/ }).tap();
  await begin();
  await shows(alice, 'Smoke on the 2nd floor');
});

test('whoever opens a deleted report, or has written into it, is told so also while working in another group', async () => {
  const [alice, grace] = await Promise.all([openApp(browser, server, 'alice'), openApp(browser, server, 'grace')]);
  await Promise.all([openFiles(alice, 'Reports'), openFiles(grace, 'Reports', 'Oil in the basin')]);
  await grace.context().setOffline(true);
  // Grace has to miss the deletion, so she is cut off on both sides. Her change then waits on her
  // phone until the report is gone.
  await server.control('drop', { user: 'grace' });
  await write(grace, 'Oil on the quay');
  await press(grace, 'Back');
  await grace.getByRole('tab', { name: /^Groups/ }).tap();
  await press(grace, 'Charlie Team');
  await press(alice, 'Options, Oil in the basin', 'Delete', 'Confirm');
  // The deletion has to be through before she is back, or her change could still reach the report
  // in time.
  await button(alice, 'Options, Oil in the basin').waitFor({ state: 'detached' });
  await grace.context().setOffline(false);
  await notice(grace, 'Item was deleted');

  // Her other phone has not listed the files of its group.
  const { texts } = await server.control('written');
  // Her change did reach the server, so its words lead to the identifier of the deleted report.
  const attachment = Object.keys(texts).find((jid) => texts[jid].includes('Oil on the quay'))!;
  const bob = await server.signIn('bob');
  // Bob posts the report into her other group. A phone that has never seen it there learns of the
  // deletion only on opening it from the message.
  await bob.post('/api/groups/chat/set', { target: 'g3@group.localhost', delay: new Date().toISOString(), attachment });
  const other = await openApp(browser, server, 'grace');
  await press(other, 'Charlie Team');
  await other.getByRole('tab', { name: /^Messages/ }).tap();
  await press(other, /^Oil in the basin/);
  await other.getByRole('alert').getByText('Item was deleted').waitFor();
});
