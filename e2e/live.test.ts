/*
 * Checks that the app shows news at once and finds its way back by itself after the connection is
 * lost. Two people stay signed in while one loss after another is inflicted; in each round a
 * message is written during the loss, must be announced after the return and is then cleared for
 * the next round. Timers are moved by hand to pass the long pauses. A second test puts a proxy in
 * between, to let connections die without a sign.
 */
import noop from 'lodash/noop';
import { connect, createServer, type AddressInfo, type Socket } from 'node:net';
import type { Browser, Page } from 'playwright-core';
import { mainScreen, openApp } from '../scripts/testing/app';
import { launchChromium } from '../scripts/testing/chromium';
import { startServer, type TestServer } from '../scripts/testing/server';
import { holdUntil } from '../scripts/testing/steps';

let browser: Browser;
let server: TestServer;
let pages: Page[];

beforeAll(async () => void ([browser, server] = await Promise.all([launchChromium(), startServer()])));
afterAll(() => Promise.all([browser.close(), server.stop()]));

const ALPHA = 'g1@group.localhost';
const DIVERS = 'g11@group.localhost';
const FILE = `<message><event><items node="group:${ALPHA}:objects?type=share"><item><object id="9001@object.localhost"><name>Exit.jpg</name>
  <nodes>[{"nodeId":9001,"parentNodeId":21,"owner":"${ALPHA}","tree_path":[9001,21]}]</nodes></object></item></items></event></message>`;

/**
 * Carol writes through the server's control, so neither of the two open pages has a part in it.
 */
const write = (text: string) => server.control('write', { user: 'carol', set: ALPHA, text });
const both = (work: (page: Page) => Promise<unknown>) => Promise.all(pages.map(work));
const row = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const news = (page: Page, tab: string) => page.getByRole('tab', { name: `${tab}, New Content` });
const connected = (page: Page) => page.getByRole('button', { name: /, Connected$/ });

const clearNews = async (page: Page) => {
  // A long press on the tab brings up the question whether to clear the news. It has to be
  // cleared, or the next round would find the old mark and pass without a new message.
  await holdUntil(page.getByRole('tab', { name: 'Groups and Incidents' }), row(page, 'Confirm'));
  await row(page, 'Confirm').click();
  await news(page, 'Messages').waitFor({ state: 'hidden' });
};
/** Lets `pass` move timers. The page keeps its real clocks: a phone that runs ahead, even for a moment, takes news for old. */
const moveTimers = async (page: Page) => {
  // Kept as a handle, since functions cannot leave the page. `now` is bound because it fails when
  // called without its `performance`.
  const clocks = await page.evaluateHandle(() => ({ Date, now: performance.now.bind(performance) }));
  await page.clock.install();
  // Puts the real clocks back over the installed ones, so that just the timers remain under the
  // test's control.
  await page.evaluate(({ Date, now }) => {
    globalThis.Date = Date;
    performance.now = now;
  }, clocks);
};
/**
 * Jumps ahead, so a repeating timer that falls due several times in the span fires once.
 */
const pass = (page: Page, seconds: number) => page.clock.fastForward(seconds * 1000);
const wait = (seconds: number) => both((page) => pass(page, seconds));

/** Stands between the app and its server. Once it has fallen silent, all open connections are dead, and new ones work. */
const openProxy = async () => {
  const { hostname, port } = new URL(server.url);
  const open = new Set<Socket>();
  // Replaced when the proxy falls silent; the handlers below look it up anew for each piece of
  // data.
  let isPassed = (_: Socket) => true;
  const proxy = createServer((phone) => {
    const behind = connect(Number(port), hostname);
    open.add(phone);
    phone.on('data', (data) => isPassed(phone) && behind.write(data)).on('error', noop);
    behind.on('data', (data) => isPassed(phone) && phone.write(data)).on('error', noop);
    phone.on('close', () => behind.destroy());
    // Once silent, the end of the server's side is kept from the phone as well, which therefore
    // sees an open connection on which nothing comes.
    behind.on('close', () => isPassed(phone) && phone.destroy());
  });
  await new Promise<void>((resolve) => proxy.listen(0, hostname, resolve));
  return {
    address: `${hostname}:${(proxy.address() as AddressInfo).port}`,
    fallSilent: () => {
      // A copy, as `open` goes on growing: a connection made later is not among the dead and is
      // passed on.
      const dead = new Set(open);
      isPassed = (phone) => !dead.has(phone);
    },
    close: () => {
      open.forEach((phone) => phone.destroy());
      proxy.close();
    },
  };
};

/**
 * Turns the timeout into a plain no. The half second is real time, in which an attempt set off by
 * the timers can reach the server.
 */
const isBack = (page: Page) =>
  connected(page)
    .waitFor({ timeout: 500 })
    .then(
      () => true,
      () => false,
    );
/** The longest pause between two attempts passes at once, as often as it takes. */
const comeBack = async (page: Page) => {
  while (!(await isBack(page))) await pass(page, 25);
};

const LOSSES = {
  'the socket is cut': () => server.control('drop'),
  'the link falls silent': async () => {
    await server.control('silence');
    // The app pings once a minute, and gives a link up on which nothing has come between two pings.
    await wait(60);
    await wait(60);
  },
  'the server makes mistakes for a while': async () => {
    // The two failures are set before the connection is cut, so that the app runs into them as it
    // tries to come back.
    await server.control('spoil', { path: '/user/login', status: 500, times: 2 });
    await server.control('spoil', { path: '/settings', status: 500, times: 2 });
    await server.control('drop');
  },
  'the network is away for two minutes': async () => {
    await server.control('unreachable', { unreachable: true });
    // Four times 30 seconds make the two minutes, in steps that let the app's repeated attempts
    // fire in between.
    for (let i = 1; i <= 4; i++) await wait(30);
    for (let i = 1; i <= 25; i++) await write(`While you were away ${i}`);
    await server.control('unreachable', { unreachable: false });
  },
};

test('two people see at once what others do, and again after every loss of the connection, without a touch', async () => {
  pages = await Promise.all([openApp(browser, server, 'alice'), openApp(browser, server, 'frank')]);
  await both(moveTimers);
  await both((page) => row(page, 'Alpha Team').click());
  for (const user of ['alice', 'frank']) await server.control('invite', { user, set: DIVERS });
  await server.control('push', { frame: FILE });
  await both((page) => row(page, 'Invitation to Dive Team').waitFor());
  await both((page) => news(page, 'Files').waitFor());

  for (const lose of Object.values(LOSSES)) {
    await lose();
    // Without this wait `comeBack` could still find the old "Connected" and return before the loss
    // was noticed.
    await both((page) => connected(page).waitFor({ state: 'hidden' }));
    await write('Are you there?');
    await both(comeBack);
    await both((page) => news(page, 'Messages').waitFor());
    await both(clearNews);
  }

  const [alice] = pages;
  await row(alice, 'Options').click();
  await row(alice, 'Log out').click();
  // Another person signs in on the same page. Once her own group is there, the list is loaded, and
  // none of Alice's groups may be left in it.
  await row(alice, 'Logout and forget me').click();
  await alice.getByRole('textbox', { name: 'Username' }).fill('grace');
  await alice.getByRole('textbox', { name: 'Password' }).fill('password');
  await row(alice, 'Login').click();
  await mainScreen(alice);
  await row(alice, 'Storm Drill').waitFor();
  expect(await row(alice, 'Team 10').count()).toBe(0);
});

test('when all connections of a phone have died, its first log-in already goes out on a new one', async () => {
  const proxy = await openProxy();
  // The page gets the server under the proxy's address, so its traffic runs through the proxy.
  const page = await openApp(browser, { ...server, url: `https://${proxy.address}`, address: proxy.address }, 'grace');
  await connected(page).waitFor();
  // The browser keeps what it has needed for these.
  await page.evaluate(() => Promise.all(Array.from({ length: 6 }, () => fetch('/version.txt', { cache: 'no-store' }))));
  proxy.fallSilent();
  await connected(page).waitFor({ state: 'hidden' });
  // Counted from after the loss. A log-in sent over one of the dead connections would get no
  // answer and need a second one, so exactly one means that a new connection was used.
  let logIns = 0;
  page.on('request', (request) => (logIns += Number(request.url().endsWith('/user/login'))));
  await connected(page).waitFor();
  expect(logIns).toBe(1);
  proxy.close();
});
