/*
 * Goes the ways from a first start to the main screen: choosing a server, signing in by password
 * or provider, resetting a password, and being told of errors or versions. The helpers work on the
 * shared `page`, which each test gets anew in a context of its own, so nothing stored in the
 * browser is carried over. The server is shared by all tests, so lasting settings made through
 * `server.control` are taken back by the test that makes them. A test begins with `start` on an
 * untouched phone, or with `startAtForm` when the first steps don't matter to it.
 */
import { setTimeout as wait } from 'node:timers/promises';
import type { Browser, BrowserContext, Page } from 'playwright-core';
import { mainScreen } from '../scripts/testing/app';
import { showCode } from '../scripts/testing/camera';
import { launchChromium } from '../scripts/testing/chromium';
import { startServer, type TestServer } from '../scripts/testing/server';
import { holdBack } from '../scripts/testing/steps';

let browser: Browser;
let server: TestServer;
let context: BrowserContext;
let page: Page;

beforeAll(async () => void ([browser, server] = await Promise.all([launchChromium(), startServer()])));
afterAll(() => Promise.all([browser.close(), server.stop()]));
beforeEach(async () => {
  // A new context has empty storage and no permissions granted. `hasTouch` is required, since
  // `tap` throws without it.
  context = await browser.newContext({ viewport: { width: 412, height: 915 }, isMobile: true, hasTouch: true, ignoreHTTPSErrors: true });
  page = await context.newPage();
});
// Closing the context also closes its pages and the windows they opened.
afterEach(() => context.close());

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const box = (name: string) => page.getByRole('textbox', { name });
/**
 * `fill` replaces what was in the box, so a second try needs no clearing.
 */
const type = async (name: string, text: string) => {
  await box(name).tap();
  await box(name).fill(text);
};
/**
 * Enter in the first box has to move on to the password, as the keys typed next go to whatever has
 * the focus. Control+A makes them replace a password left there. How it ends is for the caller to
 * wait for.
 */
const signIn = async (username: string, password = 'password') => {
  await type('Username', username);
  await page.keyboard.press('Enter');
  await page.keyboard.press('Control+A');
  await page.keyboard.type(password);
  await page.keyboard.press('Enter');
};
/** The browser denies what is not named, except before the first time. */
const grant = (...more: string[]) => context.grantPermissions(['camera', 'microphone', 'geolocation', ...more]);
const texts = () => Promise.all([box('Username').inputValue(), box('Password').inputValue()]);

/** As on a phone where the app has just been installed. */
const start = () => page.goto(server.url);
/** With a server chosen and nothing left to grant. */
const startAtForm = async () => {
  await grant('notifications');
  await start();
  // The server box is confirmed as it stands, without typing an address.
  await button('Confirm').tap();
  await box('Username').waitFor();
};

test('a new user adds a server, signs in and grants permissions, and comes back with one tap', async () => {
  await start();
  // The blanks around the address must not get in the way, and neither must those and the capital
  // in " Alice " further down.
  await type('Set Server', ` ${server.address} `);
  await button('Confirm').tap();
  await signIn('alice', 'wrong');
  await page.getByText('Incorrect username or password.').waitFor();
  // After a wrong password the name stays and only the password is emptied.
  expect(await texts()).toEqual(['alice', '']);
  // The first attempt to connect fails, and nobody has to care.
  await server.control('spoil', { path: '/settings', status: 500 });
  await signIn(' Alice ');

  await page.getByText('Access Device Location').waitFor();
  // The permission is granted between the two taps, so "Grant" finds it given. Notifications are
  // still left out, which brings up the page that is skipped next.
  await button('Continue').tap();
  await grant();
  await button('Grant').tap();
  await page.getByRole('heading', { name: 'Background Notifications' }).waitFor();
  await button('skip').tap();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Skip' }).tap();
  await mainScreen(page);

  // With this the app offers a button for the known user after a reload instead of signing in by
  // itself.
  await page.evaluate(() => localStorage.setItem('autoLogin', '0'));
  await grant('notifications');
  await page.reload();
  await button('Log in as alice').tap();
  await mainScreen(page);

  // From now on the app signs in by itself. Nobody is to see a form before, or to wait twice after a press.
  await page.addInitScript(() => {
    // An init script runs in each new document before the page's own scripts, so even a form that
    // shows up for a moment leaves its mark.
    const look = () => document.querySelector('input') && Object.assign(globalThis, { hadForm: true });
    new MutationObserver(look).observe(document, { childList: true, subtree: true });
  });
  // The answer to the log-in is held until `answer` is called, which leaves time to look at the
  // waiting button and to press it.
  const answer = await holdBack(page, `${server.url}/user/login`);
  await page.reload();
  await button('Log in as alice').getByRole('progressbar').waitFor();
  await button('Log in as alice').tap();
  // Asked while the log-in is still held back, when a form would be most likely to show.
  expect(await page.evaluate(() => 'hadForm' in globalThis)).toBe(false);
  answer();
  await mainScreen(page);
});

test('the first page speaks the language of the phone before the rest of the app has come', async () => {
  const german = await browser.newContext({ locale: 'de-DE', ignoreHTTPSErrors: true });
  // The helpers use the shared `page`, so it is set to the German one.
  page = await german.newPage();
  const rest = '**/shared-*.js';
  await page.route(rest, (route) => route.abort());
  // Listening begins before the page is opened, or the request could be missed.
  const asked = page.waitForRequest(rest);
  await start();
  await box('Server festlegen').waitFor();
  // Without this the test would also pass if the page never asked for the rest, and would then
  // prove nothing.
  await asked;
  // `afterEach` closes only the shared context, so this one is closed here.
  await german.close();
});

test('each way to fail is told, and leaves the form ready for another try', async () => {
  await startAtForm();
  await signIn('erin');
  await page.getByRole('dialog').getByText('Too many attempts').waitFor();
  await button('Close').tap();
  // Unlike after a wrong password, the name is emptied too, which is why the next press complains
  // about it.
  expect(await texts()).toEqual(['', '']);
  await button('Login').tap();
  await page.getByText('Username is required').waitFor();

  await page.setViewportSize({ width: 360, height: 640 });
  await server.control('unreachable', { unreachable: true });
  await signIn('alice');
  await page.getByText('Network error occurred during login').waitFor();
  // The message has to end above the lower edge of the small window, so that it is seen without
  // scrolling.
  await page.waitForFunction(() => document.querySelector('[role=alert]')!.getBoundingClientRect().bottom < innerHeight);
  await server.control('unreachable', { unreachable: false });
  await button('more').tap();
  await page.getByText(`https://${server.address}/user/login`).waitFor();

  await signIn('old');
  await page.getByRole('alertdialog', { name: 'Error: Server is outdated' }).getByRole('button').tap();
  // After all these failures the same form still has to sign somebody in.
  await signIn('alice');
  await mainScreen(page);
});

test('a provider that fits this app and server signs somebody in, though the buttons come late and are pressed again', async () => {
  // Has to come before the page is opened, since the page asks for this path early on.
  await server.control('spoil', { path: '/user/pre_login', status: 0 });
  await startAtForm();
  await button('Duty officers').waitFor();
  // `count` doesn't wait, so it means something only once the other provider's button is there.
  expect(await button('Another town').count()).toBe(0);
  // Browsers open no window for a press that lies seconds back, so the provider's must not wait for its answer.
  const opened = page.waitForEvent('popup');
  // The provider's configuration is let through only after the window has opened. An app that
  // waited for it first would never open the window, and the test would run out of time.
  await page.route('**/openid-configuration', (route) => opened.then(() => route.continue()));
  await button('Demo ID').dblclick();
  const popup = await opened;
  // Another provider is pressed while the first one's window is open; that window must still lead
  // to the main screen.
  await button('Duty officers').tap();
  await popup.getByRole('button', { name: 'grace' }).tap();
  await mainScreen(page);

  // The provider knows Grace by now. Whoever comes after her must not become her.
  for (const name of ['Options', 'Log out', 'Logout and forget me']) await button(name).tap();
  await box('Username').waitFor();
  // What the sign-on needs comes in advance, since a server that is updated has it no longer.
  const library = page.waitForResponse(
    async (response) => response.url().endsWith('.js') && (await response.text()).includes('openid-configuration'),
  );
  // The watch for the script is set up before the reload, and the provider is pressed only after
  // the script has come.
  await page.reload();
  await library;
  const next = page.waitForEvent('popup');
  await button('Demo ID').tap();
  await (await next).getByRole('button', { name: 'bob' }).tap();
  await mainScreen(page);
  // The stored name tells who was really signed in, as the main screen alone would look right for
  // Grace too.
  expect(await page.evaluate(() => localStorage.getItem('username'))).toBe('bob');
});

test('who cancels a slow log-in is forgotten, and may sign in as somebody else', async () => {
  await startAtForm();
  // Signing in gets stuck at this request, which gives time to cancel.
  const answer = await holdBack(page, `${server.url}/settings`);
  await signIn('alice');
  await page.getByText('Logging in as alice').waitFor();
  await button('Cancel').tap();
  // Alice's answer arrives after she has cancelled and must not bring her in or disturb Bob's
  // log-in.
  answer();
  await signIn('bob');
  await mainScreen(page);
  expect(await page.evaluate(() => localStorage.getItem('username'))).toBe('bob');
});

test('a password reset looks the same for every name, but tells when it reached nobody', async () => {
  await startAtForm();
  await button('Reset Password').tap();
  // An address whose domain has no dot is turned down in the form; the one with ".test" passes.
  await type('Email', 'nobody@harbour');
  await button('Confirm').tap();
  await page.getByText('Email is invalid').waitFor();

  await type('Email', 'nobody@harbour.test');
  await server.control('unreachable', { unreachable: true });
  await button('Confirm').tap();
  await page.getByText('Sorry, something went wrong.').waitFor();
  await server.control('unreachable', { unreachable: false });
  // The server refuses the request, yet the user reads the same as after a success. Only the
  // failed connection above is told as an error.
  await server.control('spoil', { path: '/user/password_reset', status: 400 });
  await button('Confirm').tap();
  await page.getByText('Please check your email inbox!').waitFor();
  await box('Password').waitFor();
});

test('a server may ask for another version, or insist on it', async () => {
  // What is set here stays on the server, so the later calls set each field back to null, the last
  // one for the sake of the tests that follow.
  await server.control('preLogin', { future_required_mobile_version: '9.0.0', future_required_mobile_version_date: '2999-05-01T08:00' });
  await startAtForm();
  await page.getByText('Please update before 2999-05-01 08:00').waitFor();
  // A version that is only asked for can be put off, and the form then works as usual.
  await button('Not now').tap();
  await button('Update').waitFor({ state: 'hidden' });
  await box('Password').waitFor();

  await server.control('preLogin', { future_required_mobile_version: null, minimum_required_mobile_version: '9.0.0' });
  await page.reload();
  await page.getByText('Please upgrade to 9.0.0+').waitFor();
  // An insisted version takes away both ways on, signing in and resetting. The text is awaited
  // first because `count` doesn't wait.
  expect(await box('Password').count()).toBe(0);
  expect(await button('Reset Password').count()).toBe(0);
  await server.control('preLogin', { minimum_required_mobile_version: null });
});

test('a scanned link adds its server and fills in the name, and also later the form tells who gets the password', async () => {
  // "quelm://app/?h=harbour.test&u=Ann"
  const code =
    '8tgosf 4jddfl 6gsp5p 6h97x9 6ggtwd 4j4thd 8tz2pr 2b5s 8qjkq2 5aqau7 80uqg0 6svag 2veex0 34agv3 5i8zq0 4lnlow 53a3sc 8rw9kl 4nl7is 5p670w 5nr8c6 15wyl 8tykws 4idq1c 6h899y 6h6jov 6h54vy 4j1b7e 8u5spg';
  // Set up before the app loads, so that the code is there when the dialog asks for the camera.
  await page.addInitScript(showCode, { code, dot: 10, width: 640, height: 480 });
  await start();
  await page.getByRole('dialog').getByRole('button', { name: 'Scan QR Code' }).tap();
  await page.getByText('Server harbour.test Added').waitFor();
  await page.waitForFunction(() => document.querySelector('input')?.value === 'Ann');
  // The chosen server has to outlast the reload and be named beside the password box.
  await page.reload();
  await box('Password').waitFor();
  await page.getByText('harbour.test', { exact: true }).waitFor();
});

test('a link to a server that keeps the log-in page busy without end spoils one visit alone', async () => {
  await startAtForm();
  await signIn('alice');
  await mainScreen(page);
  // Keeps the app from signing Alice in by itself, so that the pages before the log-in can be
  // seen.
  await page.evaluate(() => localStorage.setItem('autoLogin', '0'));

  let display = '';
  // Stands in for the other server. `display` is read at each request, so changing the variable
  // changes the next answer. The header is needed because the page comes from another origin.
  await context.route('https://harbour.test/user/pre_login', (route) => {
    const integration = { id: 'harbour', clients: [{ id: 'app', name: 'Harbour ID', display }] };
    return route.fulfill({ json: { openid_integrations: [integration] }, headers: { 'access-control-allow-origin': '*' } });
  });
  await page.goto(`${server.url}/app?h=harbour.test`);
  await button('Harbour ID').waitFor();
  // First with a harmless answer: the linked server is still the chosen one after a reload.
  await page.reload();
  await button('Harbour ID').waitFor();

  // Read as a pattern, these nested repeats can split a text in so many ways that a search without
  // a match takes practically for ever.
  display = '^(.+)+(.+)+(.+)+\\n';
  await page.reload();
  // A page whose script is busy can't evaluate anything, so no answer within ten seconds counts as
  // stuck.
  const answers = () => Promise.race([page.evaluate(() => true), wait(10_000, false)]);
  // Goes on asking until the page is stuck, since it may still answer shortly after the reload.
  while (await answers()) await wait(100);
  await page.close();
  // The same context keeps its storage, so this is the next visit on the same phone. It must come
  // back to the first server and to Alice.
  page = await context.newPage();
  await start();
  await button('Log in as alice').tap();
  await mainScreen(page);
});

test('a server does not lose its address', async () => {
  await startAtForm();
  await button('Settings').tap();
  await button('Edit').tap();
  await button(/^Options/).tap();
  await button('Edit Server Name').tap();
  // A scheme with nothing behind it counts as empty and is refused, and the box stays open for
  // another try.
  await page.getByRole('textbox').fill('https://');
  await button('Confirm').tap();
  await page.getByText('Cannot be empty').waitFor();
  // A whole link is accepted, but only the address in it is kept, as the exact match at the end
  // shows.
  await page.getByRole('textbox').fill(`https://${server.address}/app`);
  await button('Confirm').tap();
  await page.getByRole('textbox').waitFor({ state: 'hidden' });
  await page.getByText(server.address, { exact: true }).last().waitFor();
});

test('the connection test tells what is wrong, and can be run again', async () => {
  await startAtForm();
  await button('Settings').tap();
  // The page asks the server too, as soon as it is there.
  await page.getByText('Successful').waitFor();
  // Comes after the first success, so that it meets the run started by the press and not the
  // page's own.
  await server.control('spoil', { path: '/version.txt', status: 404 });
  await button('Test Connection').tap();
  await page.getByText('Unsupported server').waitFor();
  // Two entries are marked as failed. The exact match leaves out longer texts that merely contain
  // the word.
  expect(await page.getByText('Failed', { exact: true }).count()).toBe(2);
  // Nothing is set back on the server in between: the spoiled answer is used up, and this run
  // succeeds.
  await button('Test Connection').tap();
  await page.getByText('Successful').waitFor();
  // A new run has to clear the message of the last one.
  expect(await page.getByText('Unsupported server').count()).toBe(0);
  // One press for each of the two layers that were opened on top of the form.
  await page.keyboard.press('Escape');
  await page.keyboard.press('Escape');
  await box('Username').waitFor();
});
