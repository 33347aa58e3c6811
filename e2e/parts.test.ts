/*
 * Checks in a real browser what happens when parts of the app, which are loaded as separate files,
 * cannot be fetched. Routes on the browser context stand between page and server and abort
 * requests, answer with 404 or change the page on its way. They have to be in place before signing
 * in, unless the first load is meant to go through undisturbed. Browser and server are shared by
 * the tests, while the pages are closed after each.
 */
import type { Browser, BrowserContext } from 'playwright-core';
import { mainScreen, openLogin, openPhone, signIn } from '../scripts/testing/app';
import { closePages, launchChromium } from '../scripts/testing/chromium';
import { startServer, type TestServer } from '../scripts/testing/server';
import { button, notice, press } from '../scripts/testing/steps';
import { until } from '../scripts/testing/until';

let browser: Browser;
let server: TestServer;

// Both are started at once, and void drops the assigned pair, as a hook should return nothing.
beforeAll(async () => void ([browser, server] = await Promise.all([launchChromium(), startServer()])));
afterEach(() => closePages(browser));
afterAll(() => Promise.all([browser.close(), server.stop()]));

/** The server has a new version while the first page is open, and nothing of the former one that matches. */
const update = async (context: BrowserContext, files: string) => {
  // Counts navigations to the app's page. The first load makes it 1, and the reload that brings
  // the new version makes it 2.
  let visits = 0;
  // The files are gone until the second visit and come from the server from then on.
  await context.route(files, (route) => (visits < 2 ? route.fulfill({ status: 404 }) : route.continue()));
  // Matches addresses that end in a slash or in /app with a query. A navigation is counted and
  // passed on untouched, whereas a fetch of the same page by the running app gets a changed answer
  // as long as there was only one visit.
  await context.route(/\/(app\?.*)?$/, async (route) => {
    if (route.request().isNavigationRequest()) visits += 1;
    else if (visits < 2) {
      // The real page is fetched and its script names are altered, so that main.js" would become
      // main-newer.js". To the app that looks like a page built from other files than its own.
      const response = await route.fetch();
      return route.fulfill({ response, body: (await response.text()).replaceAll('.js"', '-newer.js"') });
    }
    return route.continue();
  });
  // Waits for exactly two navigations. A third one, counted before the condition is looked at,
  // would keep it from ever holding.
  return () => until(() => visits === 2);
};

test('a screen whose file was lost on the way is fetched again before anybody asks for it, and opens in a tunnel', async () => {
  const context = await openPhone(browser);
  // Only the first request is aborted; with times: 1 the route is then spent, and a second attempt
  // gets through.
  await context.route('**/Chat-*.js', (route) => route.abort(), { times: 1 });
  const missing = new Set(['/Chat-', '/MapTab-', '/FileManager-']);
  // An aborted request ends in requestfailed and not in requestfinished, so /Chat- leaves the set
  // only when a later attempt has succeeded. The listener is added before signing in so as to miss
  // none.
  context.on('requestfinished', (request) => missing.forEach((file) => request.url().includes(file) && missing.delete(file)));
  const alice = await signIn(context, server, 'alice');
  await mainScreen(alice);
  await until(() => !missing.size);
  await button(alice, /, Connected$/).waitFor();
  // Only now may the connection go, since all three files have arrived and the app has reported
  // that it is connected.
  await context.setOffline(true);
  await alice.getByRole('tab', { name: 'Messages' }).tap();
  // What lies in the folders was not asked for before, and a dialog tells that it can't be had.
  await press(alice, 'OK');
  await alice.getByRole('textbox', { name: 'To: Yourself' }).waitFor();
  await alice.getByRole('tab', { name: 'Map' }).tap();
  await alice.locator('iframe').waitFor();
  await alice.getByRole('tab', { name: 'Files' }).tap();
  await button(alice, 'Upload').waitFor();
});

test('while the server gets a new version, the log-in page turns into that, and whoever is signed in decides when', async () => {
  const context = await openPhone(browser);
  const isNew = await update(context, '**/LoggingIn-*.js');
  const { page: alice, button } = await openLogin(context, server, 'alice');
  // The page has to have reloaded by itself before the button is tapped, or the tap could fall
  // into the reload.
  await isNew();
  await button.tap();
  await mainScreen(alice);

  const other = await openPhone(browser);
  // The returned wait is not used here, because nothing should reload until Reload is pressed.
  await update(other, '**/{MapTab,de}-*.js');
  const grace = await signIn(other, server, 'grace');
  await mainScreen(grace);
  await grace.getByRole('tab', { name: 'Map' }).tap();
  await grace.getByText('New version available').waitFor();
  await grace.screenshot({ path: 'e2e/pictures/new-version.png' });
  // This press causes the second navigation, after which the map's file is served and the tab can
  // open.
  await press(grace, 'Reload');
  await mainScreen(grace);
  await grace.getByRole('tab', { name: 'Map' }).tap();
  await grace.locator('iframe').waitFor();
});

test('whoever chooses a language that cannot be fetched is told so', async () => {
  const context = await openPhone(browser);
  await context.route('**/de-*.js', (route) => route.abort());
  const alice = await signIn(context, server, 'alice');
  await mainScreen(alice);
  // Set up after the main screen has appeared, so that the app itself was loaded from the real
  // page. From here on the root address answers successfully, but with a page that holds no app.
  await context.route(`${server.url}/`, (route) =>
    route.fulfill({ contentType: 'text/html', body: '<h1>We are updating the server</h1>' }),
  );
  await alice.getByRole('button', { name: /, Connected$/ }).tap();
  await press(alice, 'Settings', /^Device/, /^Language/, /^German/);
  await notice(alice, 'Unable to reach the server');
});
