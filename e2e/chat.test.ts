/*
 * Plays conversations in a group, from writing, quoting and hiding to refused messages and the
 * place at which a reader has scrolled. One side is a page; the other is a second page, a user
 * signed in without one who posts to the server directly, or server.control in somebody's name.
 * Messages are found as articles by the text in them, so a text that occurs more than once needs
 * last() or a count. Where timing cannot be controlled, until repeats a whole round of action and
 * check. Browser and server are shared by the tests, and pages are closed after each.
 */
import noop from 'lodash/noop';
import type { Browser, Page } from 'playwright-core';
import { openApp } from '../scripts/testing/app';
import { closePages, launchChromium } from '../scripts/testing/chromium';
import { startServer, type TestServer } from '../scripts/testing/server';
import { button, holdUntil } from '../scripts/testing/steps';
import { until } from '../scripts/testing/until';

let browser: Browser;
let server: TestServer;

beforeAll(async () => void ([browser, server] = await Promise.all([launchChromium(), startServer()])));
afterEach(() => closePages(browser));
afterAll(() => Promise.all([browser.close(), server.stop()]));

/**
 * The address of the group that the pages show as Alpha Team, for whatever goes to the server
 * without a page.
 */
const ALPHA = 'g1@group.localhost';

const tab = (page: Page, name: string) => page.getByRole('tab', { name: new RegExp(`^${name}`) }).click();
const box = (page: Page) => page.getByRole('textbox');
const row = (page: Page, text: string) => page.getByRole('article').filter({ hasText: text });

const openChat = async (page: Page) => {
  await button(page, /^Alpha Team/).click();
  await tab(page, 'Messages');
  await box(page).waitFor();
};
/**
 * Is done with the click and does not wait until the message has arrived; that is up to the
 * caller.
 */
const send = async (page: Page, text: string) => {
  await box(page).fill(text);
  await button(page, 'Send').click();
};
const choose = async (page: Page, text: string, action: string) => {
  // Holds the words themselves, not the whole row, until the action is on offer.
  await holdUntil(row(page, text).getByText(text), button(page, action));
  await button(page, action).click();
};

/**
 * 250 times 23 characters and "End" make 5753. As rows are found by the whole text, one that was
 * cut short would not be found.
 */
const LONG = `${'All units to the quay. '.repeat(250)}End`;

test('two people write to each other', async () => {
  const [alice, grace] = await Promise.all([openApp(browser, server, 'alice'), openApp(browser, server, 'grace')]);
  await Promise.all([openChat(alice), openChat(grace)]);

  for (const text of ['أين أنتم؟', 'Plan: www.quelm.test/plan', 'Thanks 👩‍🚒🔥', LONG]) {
    await send(alice, text);
    // inputValue() reads at once, so the box must be empty by the time that the click is done,
    // whether or not the message has arrived.
    expect(await box(alice).inputValue()).toBe('');
    await row(grace, text).waitFor();
    // The copy that waited has gone, and what has arrived waits no more.
    await row(alice, text).filter({ hasNotText: 'Sending' }).waitFor();
    expect(await row(alice, text).count()).toBe(1);
  }
  await row(grace, 'Plan:').getByRole('link', { name: 'www.quelm.test/plan' }).waitFor();

  // What is half written survives a message, another tab, another recipient and a turned phone.
  await box(grace).fill('Half a sen');
  await send(alice, 'Sorry, not for you');
  await row(grace, 'Sorry, not for you').waitFor();
  await grace.setViewportSize({ width: 915, height: 412 });
  await tab(grace, 'Files');
  await tab(grace, 'Messages');
  await grace.setViewportSize({ width: 412, height: 915 });
  // A tap on the sender's name makes Alice the only recipient. The box is empty then because each
  // recipient has a draft of their own, and the group's comes back with the group.
  await row(grace, 'Sorry, not for you').getByRole('button', { name: 'Alice' }).click();
  expect(await box(grace).inputValue()).toBe('');
  await send(grace, 'Only for you');
  await button(grace, /^Select recipient/).click();
  await button(grace, 'Alpha Team').click();
  expect(await box(grace).inputValue()).toBe('Half a sen');
  expect(await row(alice, 'Only for you').count()).toBe(0);

  // Everybody can take back their own words, and nobody else's.
  await choose(alice, 'Sorry, not for you', 'Hide');
  await row(grace, 'Sorry, not for you').waitFor({ state: 'hidden' });
  // Hiding leaves a button in place of the words. It brings them back for Grace, who can then
  // quote them.
  await row(grace, 'Message Hidden').getByRole('button', { name: 'Message Hidden' }).last().click();
  await choose(grace, 'Sorry, not for you', 'Quote');
  // The answer can be typed at once.
  await grace.waitForFunction(() => document.activeElement?.matches('textarea'));
  expect(await box(grace).inputValue()).toMatch(/^On .* Alice said:\n> Sorry, not for you\n\n$/);

  await box(alice).fill('A longer ans');
  await button(alice, 'QT, Quick Text').click();
  await button(alice, 'Send, OMW').click();
  await row(grace, 'On my way').waitFor();
  // The quick text went out by itself and must neither send nor clear what was being written.
  expect(await box(alice).inputValue()).toBe('A longer ans');
});

test('who reads further up stays there, hears of news, and is there with one tap', async () => {
  const alice = await openApp(browser, server, 'alice');
  await openChat(alice);
  await server.control('talk', { set: ALPHA, count: 60 });
  await row(alice, 'Message 60').waitFor();
  // The wheel turns whatever lies under the mouse, so it has to be over the list first.
  await alice.mouse.move(200, 400);
  // Looks at the top of the last message in each frame and answers once it has stayed the same for
  // ten frames on end; any movement starts the count again. In a window 915 high, a top of 2000
  // gives true and one of 600 false.
  const restsFurtherUp = () =>
    alice.evaluate(
      () =>
        new Promise<boolean>((resolve) => {
          const last = () => document.querySelector('[role=article]:last-child')!.getBoundingClientRect().top;
          const look = (before: number, frames: number) => {
            if (frames === 0) return resolve(before > innerHeight);
            requestAnimationFrame(() => (last() === before ? look(before, frames - 1) : look(last(), 10)));
          };
          look(last(), 10);
        }),
    );
  // A list that is still on the way to what has just come takes no notice of a wheel.
  await until(async () => {
    await alice.mouse.wheel(0, -2000);
    return restsFurtherUp();
  });
  const place = () => row(alice, 'Message 40').boundingBox();
  const before = await place();
  const banner = button(alice, 'New Message(s)');
  let after: typeof before;
  const follow = async () => {
    // The short limits matter: if the banner has gone before the tap, this round fails soon and
    // the next message brings another one.
    await banner.waitFor({ timeout: 3000 });
    // Measured while the banner is up and before the tap, which moves the list on purpose. Equal
    // boxes mean that the news did not push the reader away.
    after = await place();
    await banner.click({ timeout: 3000 });
  };
  // It goes by itself after a moment, which is short on busy cores, and comes again with the next message.
  await until(async () => {
    await server.control('write', { user: 'bob', set: ALPHA, text: 'News' });
    return follow().then(
      () => true,
      () => false,
    );
  });
  expect(after!).toEqual(before);
  await row(alice, 'News').last().waitFor();
  // Runs in the page, so it uses nothing but what the page itself has.
  const isAtEnd = () => document.querySelector('[role=article]:last-child')!.getBoundingClientRect().bottom < innerHeight;
  await alice.waitForFunction(isAtEnd);

  // An attached file has gone, and what was sent with it comes before the list has told that it was moved.
  await alice.evaluate(async () => {
    const rows = document.querySelector('[role=article]')!.parentElement!;
    const list = rows.parentElement!;
    const height = list.clientHeight;
    const resize = (to: number) => Object.assign(list.style, { flex: 'none', height: `${to}px` });
    resize(height - 100);
    // Two frames and one more task give the page time to lay out the smaller list and react to it
    // before it grows again.
    await new Promise((next) => requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(next))));
    resize(height);
    // Reading scrollTop makes the browser lay out the taller list, which moves it if it stood at
    // its end. The rows are added in the same go, before the page can hear of that move, and the
    // list must still end up at the last one.
    if (list.scrollTop > 0) for (let more = 0; more < 5; more++) rows.append(rows.lastElementChild!.cloneNode(true));
  });
  await alice.waitForFunction(isAtEnd);
});

test('a late message that comes right above the first one in view is told, too', async () => {
  const [alice, frank] = await Promise.all([openApp(browser, server, 'alice'), server.signIn('frank')]);
  await openChat(alice);
  // The time goes along as "delay", so a message can be given a place among those that are already
  // there.
  const say = (text: string, time: number) =>
    frank.post('/api/groups/chat/set', { target: ALPHA, text, delay: new Date(time).toISOString() });
  const start = Date.now();
  for (let number = 10; number < 30; number++) await say(`Order ${number}`, start + 2000 * number);
  await row(alice, 'Order 29').waitFor();
  const inView = () =>
    alice.getByRole('article').evaluateAll((rows) => {
      // The rows lie in a parent within the list that scrolls, whose upper edge counts. A row that
      // shows only in part is in view, and those below the window are included, so only the first
      // entry matters.
      const top = rows[0].parentElement!.parentElement!.getBoundingClientRect().top;
      return rows.flatMap((one) => (one.getBoundingClientRect().bottom > top ? one.textContent! : []));
    });
  let count = 0;
  // Nothing is late before the orders have been read.
  await until(async () => {
    const [, first] = /Order (\d+)/.exec((await inView()).join())!;
    const text = `Found her ${++count}`;
    // If Order 20 is the first, it has the time start + 40000. The late message gets start + 39000
    // and so lands between it and Order 19, at start + 38000.
    await say(text, start + 2000 * Number(first) - 1000);
    // A banner that does not come is no failure yet. The next line decides, and each round has a
    // new number, so an earlier message cannot pass for this one.
    await button(alice, 'New Message(s)').click({ timeout: 3000 }).catch(noop);
    return (await inView()).join().includes(text);
  });
});

test('a refused message says why, and goes out again or is taken back', async () => {
  const alice = await openApp(browser, server, 'alice');
  await openChat(alice);
  const refuse = () => server.control('spoil', { path: '/api/groups/chat/set', status: 400, reason: 'You may not write now' });
  for (const [text, action] of [
    ['A slip', 'Remove'],
    ['Important', 'Retry'],
  ]) {
    // Ordered anew for each message. The Retry that follows gets through without the refusal being
    // called off.
    await refuse();
    await send(alice, text);
    await row(alice, text).getByText('You may not write now').waitFor();
    await row(alice, text).getByRole('button', { name: action }).click();
    if (action === 'Remove') await button(alice, 'Confirm').click();
  }
  await row(alice, 'Important')
    .filter({ hasNotText: /Failed|Sending/ })
    .waitFor();
  expect(await row(alice, 'A slip').count()).toBe(0);
});

test('whoever has hidden all groups to which one can write brings them back', async () => {
  const grace = await openApp(browser, server, 'grace');
  await button(grace, 'Harbour Fire').click();
  await tab(grace, 'Messages');
  // The same steps run twice, as the tap on the checkbox turns it over: first the box for writing
  // goes with the last group, then it comes back.
  for (const state of ['hidden', 'visible'] as const) {
    await button(grace, 'Text message Options').click();
    await button(grace, 'Filter Groups').click();
    await grace.getByRole('checkbox', { name: 'Pumps' }).click();
    await button(grace, 'Confirm').click();
    await box(grace).waitFor({ state });
  }
});

test('a new photo that was opened in the conversation is no longer new among the files', async () => {
  const [alice, frank] = await Promise.all([openApp(browser, server, 'alice'), server.signIn('frank')]);
  await openChat(alice);
  const picture = '<wb xmlns="ostrevan:wb"><layers><layer base="true" type="image"><uri>f/quay.png</uri></layer></layers></wb>';
  const item = `<item><object xmlns="ostrevan"><name>Roof.png</name><type>application/x-vnd.ostrevan.wb</type>${picture}</object></item>`;
  const { reply } = await frank.post('/api/objects/publish', { set: ALPHA, container: 'share', item });
  const news = alice.getByRole('tab', { name: 'Files, New Content' });
  await news.waitFor();
  // The server's own id for the published file ties the message to it. Through this the app can
  // tell that the photo opened in the conversation is the new one among the files.
  const attachment = reply.result2[0].json.jid;
  await frank.post('/api/groups/chat/set', { target: ALPHA, text: 'The roof', delay: new Date().toISOString(), attachment });
  await button(alice, 'Roof.png').click();
  await alice.getByRole('heading', { name: 'Roof.png' }).waitFor();
  await news.waitFor({ state: 'hidden' });
});
