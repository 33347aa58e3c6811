/*
 * Signs a user in at an OpenID provider through a popup, and then renews the tokens with the
 * refresh token that came of it. The settings are read from the server, and a bundled page is
 * served at the redirect address. The call in that page stays open while the test presses the
 * button in the popup.
 */
import type { Browser } from 'playwright-core';
import { launchChromium } from '../scripts/testing/chromium';
import { bundlePage } from '../scripts/testing/page';
import { startServer, type TestServer } from '../scripts/testing/server';

let server: TestServer;
let browser: Browser;
beforeAll(async () => {
  server = await startServer();
  browser = await launchChromium();
});
afterAll(async () => {
  await browser?.close();
  await server?.stop();
});

test('a provider signs somebody in on a page of its own, and the tokens can be renewed', async () => {
  const [{ openid_issuer: issuer, clients }] = (await (await fetch(`${server.url}/user/pre_login`)).json()).openid_integrations;
  const [{ id: clientId, redirectUri: redirectUrl, scopes }] = clients;
  const config = { issuer, clientId, redirectUrl, scopes: scopes.split(' '), usePKCE: true };

  const context = await browser.newContext({ ignoreHTTPSErrors: true });
  // The route below compares addresses without their query, so this page is also served when a
  // code has been added.
  const body = await bundlePage('e2e/pages/platform.tsx');
  await context.route(
    (url) => url.origin + url.pathname === redirectUrl,
    (route) => route.fulfill({ contentType: 'text/html', body }),
  );
  const page = await context.newPage();
  await page.goto(redirectUrl);
  const opened = page.waitForEvent('popup');
  // Not awaited yet: it can end only after the button in the popup has been pressed.
  const signingIn = page.evaluate((wanted) => platform.OpenIdClient.authorize(wanted), config);
  const provider = await opened;
  await provider.getByRole('button', { name: 'grace' }).click();
  // Playwright may not serve the test's page where a redirect leads to it, so the window loads it anew.
  // It closes once it has handed its address over.
  const reload = () => provider.reload();
  void provider
    .waitForURL(/[?&]code=/)
    .then(reload)
    .catch(() => undefined);
  const tokens = await signingIn;

  // An error would lose its code on the way out of the page, so it is caught there and returned as
  // plain data.
  const refresh = (token: string) =>
    page.evaluate(([wanted, old]) => platform.OpenIdClient.refresh(wanted, old).catch(({ code }) => ({ code })), [config, token] as const);
  const renewed = { idToken: expect.any(String), accessToken: expect.any(String), accessTokenExpirationDate: expect.any(String) };
  expect(tokens).toMatchObject(renewed);
  expect(await refresh(tokens.refreshToken!)).toMatchObject(renewed);
  expect(await refresh('made up')).toEqual({ code: 'invalid_grant' });
});
