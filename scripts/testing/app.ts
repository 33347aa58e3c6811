import type { Browser, BrowserContext, Page } from 'playwright-core';
import type { TestServer } from './server';

/** Waits for the main screen, and closes the warning of an unused group that covers it for some. */
export const mainScreen = async (page: Page) => {
  const tabs = page.getByRole('tablist');
  const warning = page.getByRole('button', { name: 'Close', exact: true });
  await tabs.or(warning).first().waitFor();
  if (await warning.isVisible()) await warning.click();
  await tabs.waitFor();
};

/** Opens the app in a page of its own: one press on the button that it gives too signs somebody in. */
export const openLogin = async (context: BrowserContext, server: TestServer, username: string) => {
  const page = await context.newPage();
  await page.goto(`${server.url}/app?h=${server.address}&u=${username}&p=password`);
  return { page, button: page.getByRole('button', { name: `Log in as ${username}` }) };
};

/** Signs somebody in through the app's own screens. */
export const signIn = async (context: BrowserContext, server: TestServer, username: string) => {
  const { page, button } = await openLogin(context, server, username);
  await button.click();
  return page;
};

/** A phone with a browser of its own. */
export const openPhone = (browser: Browser, locale = 'en-US') =>
  browser.newContext({
    locale,
    viewport: { width: 412, height: 915 },
    isMobile: true,
    hasTouch: true,
    ignoreHTTPSErrors: true,
    permissions: ['camera', 'clipboard-write', 'geolocation', 'microphone', 'notifications', 'screen-wake-lock'],
    geolocation: { latitude: 53.54, longitude: 9.97, accuracy: 5 },
  });

/** Opens the built app as it is on a phone, and signs somebody in. */
export const startApp = async (browser: Browser, server: TestServer, username: string) =>
  signIn(await openPhone(browser), server, username);

/** The same, up to the main screen. */
export const openApp = async (browser: Browser, server: TestServer, username: string) => {
  const page = await startApp(browser, server, username);
  await mainScreen(page);
  return page;
};
