/*
 * Drives the app in Chromium against a test server and checks what surrounds its pages: the tabs,
 * the strip on top, the talk button, alerts and the way out. One browser and one server serve all
 * the tests, while pages are opened in each test and closed after it, so what a test changes on
 * the server can reach the next one. What other people do comes in through `server.control` or a
 * second page, and the tests then wait for roles and names to appear or go. Where a plain click
 * would prove too little, raw touches, trial clicks or code inside the page take its place.
 */
import type { Browser, Locator, Page } from 'playwright-core';
import { openApp } from '../scripts/testing/app';
import { closePages, launchChromium } from '../scripts/testing/chromium';
import { startServer, type TestServer } from '../scripts/testing/server';
import { holdUntil } from '../scripts/testing/steps';
import { drag, fingersOn, reach, tapTwice } from '../scripts/testing/touch';
import { until } from '../scripts/testing/until';

let browser: Browser;
let server: TestServer;

// Both start side by side, and the assignment fills the two variables above; `void` drops the
// pair, so the hook hands nothing on.
beforeAll(async () => void ([browser, server] = await Promise.all([launchChromium(), startServer()])));
afterEach(() => closePages(browser));
afterAll(() => Promise.all([browser.close(), server.stop()]));

/** The strip on top, which names the workspace. */
const strip = (page: Page) => page.getByRole('button', { name: /, Connected$/ });
/**
 * Needs the list of groups in view. The wait for the strip matters: without it the next step could
 * run while the former group is still the chosen one.
 */
const workIn = async (page: Page, group: string) => {
  await page.getByRole('button', { name: group, exact: true }).click();
  await strip(page).filter({ hasText: group }).waitFor();
};
/**
 * The name matches any part of a label, so "Groups" finds "Groups and Incidents", also when ", New
 * Content" follows it.
 */
const tab = (page: Page, name: string) => page.getByRole('tab', { name });
const selectedTab = (page: Page) => page.getByRole('tab', { selected: true }).getAttribute('aria-label');

/** Presses with a finger, as long as the work goes on; phones' browsers want to open their menu meanwhile. */
const hold = async (button: Locator, work: () => Promise<unknown>) => {
  // The finger stays down until `work` has resolved, so whatever `work` waits for has to happen
  // during the press and not after it.
  const touch = await fingersOn(button.page());
  await touch('touchStart', await reach(button));
  await button.dispatchEvent('contextmenu');
  await work();
  await touch('touchEnd');
};

/** Tells at any time whether something sounds. */
const listen = (page: Page) =>
  page.evaluate(() => {
    // A set, because the same context can come in twice, once when it is made and once when it is
    // resumed.
    const sources = new Set<AudioContext>();
    // The alarm has its own since the first touch.
    const { resume } = AudioContext.prototype;
    // Catches contexts that were made before `listen` ran, as soon as they are resumed again. The
    // real method still has to run on the same context, or nothing would ever sound.
    AudioContext.prototype.resume = function () {
      sources.add(this);
      return resume.call(this);
    };
    // Catches contexts made from now on, including those that start without a call to `resume`.
    // The name after `extends` is read before the assignment, so it still means the browser's own
    // class.
    globalThis.AudioContext = class extends AudioContext {
      constructor() {
        super();
        sources.add(this);
      }
    };
    // A context counts as sounding while its state is "running"; suspended and closed ones stay in
    // the set but don't count.
    Object.assign(globalThis, { isLoud: () => [...sources].some(({ state }) => state === 'running') });
  });
/**
 * Works both ways, for sound to start and for it to stop. The page must have been through `listen`
 * first and not have been loaded anew since.
 */
const untilLoud = (page: Page, loud: boolean) => page.waitForFunction((wanted) => (globalThis as any).isLoud() === wanted, loud);

test('a call for help reaches a colleague over whatever is open, until there is a response', async () => {
  const [alice, bob] = await Promise.all([openApp(browser, server, 'alice'), openApp(browser, server, 'bob')]);
  await listen(bob);
  await workIn(bob, 'Alpha Team');
  await tab(bob, 'Map').click();
  // Bob is left with a dialog open on top of the map, so that the alert has something to come
  // over.
  await strip(bob).click();
  await bob.getByRole('button', { name: 'Status', exact: true }).click();
  await bob.getByRole('dialog', { name: 'Set Status' }).waitFor();

  await workIn(alice, 'Alpha Team');
  await strip(alice).click();
  const alert = bob.getByRole('dialog', { name: 'Emergency Alert' });
  // A mere tap doesn't call for help, it only brings up the hint. The call itself needs the long
  // press below.
  await alice.getByRole('button', { name: 'EMERGENCY' }).tap();
  await alice.getByText('Hold for 2 seconds').waitFor();
  // `mouse.down` presses wherever the pointer is, so the pointer has to be brought over the button
  // first.
  await alice.getByRole('button', { name: 'EMERGENCY' }).hover();
  await alice.mouse.down();
  // Somebody else does the same, and her alert opens under the finger.
  await server.control('emergency', { user: 'carol', set: 'g5@group.localhost' });
  // Alice lets go only after her call has reached Bob, so Carol's alert has come while the button
  // was still held.
  await alert.getByText('Alice').waitFor();
  await alice.mouse.up();
  await untilLoud(bob, true);
  await alert.getByRole('button', { name: 'Respond' }).click();
  await untilLoud(bob, false);
  // No dialog of any name may be left, so the status dialog must be gone as well as the alert.
  await bob.getByRole('dialog').waitFor({ state: 'detached' });
  // The `s` flag lets the dot run across line breaks within the strip's name.
  await bob.getByRole('button', { name: /Emergency Alert.*, Connected$/s }).waitFor();
  expect(await selectedTab(bob)).toBe('Map');
});

test('a finger that is on its way to one call for help does not answer the next', async () => {
  const alice = await openApp(browser, server, 'alice');
  await server.control('emergency', { user: 'bob', set: 'g1@group.localhost' });
  const respond = alice.getByRole('button', { name: 'Respond' });
  // A trial click waits until the button could really be hit but doesn't press it, so the place
  // measured next is its final one.
  await respond.click({ trial: true });
  await respond.evaluate((button) => {
    const { x, y } = button.getBoundingClientRect();
    const look = () => {
      // Nothing is recorded until the dialog speaks of Carol; before that the button at this place
      // still belongs to Bob's call.
      if (!document.querySelector('[role=dialog]')?.textContent?.includes('Carol')) return;
      // `??=` keeps the first finding alone. The point lies 9 pixels inside the corner of the old
      // button, and "nothing" stands for no button there, a text that also ends the wait below.
      (globalThis as any).reached ??= document.elementFromPoint(x + 9, y + 9)?.closest('[role=button]')?.textContent ?? 'nothing';
    };
    // An observer is called right after the change and before the next frame is drawn, so it sees
    // the earliest moment at which a finger could land.
    new MutationObserver(look).observe(document.body, { childList: true, characterData: true, subtree: true });
  });
  await server.control('emergency', { user: 'carol', set: 'g5@group.localhost' });
  expect(await (await alice.waitForFunction(() => (globalThis as any).reached)).jsonValue()).toBe('nothing');
  // The guard must be a passing one: this click waits until the button can be hit again, and then
  // it has to work.
  await respond.click();
  await respond.waitFor({ state: 'detached' });
});

test('somebody with a name without end can be helped all the same', async () => {
  const [alice, bob] = await Promise.all([openApp(browser, server, 'alice'), server.signIn('bob')]);
  const name = async (alias: string) => bob.post('/api/groups/profile/set', { jid: bob.jid, data: JSON.stringify({ alias }) });
  // The name is one word of 1500 letters without a place to break, and the small window below
  // leaves the buttons little room beside it.
  await name('B'.repeat(1500));
  await alice.setViewportSize({ width: 360, height: 640 });
  await server.control('emergency', { user: 'bob', set: 'g1@group.localhost' });
  await alice.getByRole('button', { name: 'Respond' }).click();
  await alice.getByRole('button', { name: /^BBB/ }).click();
  await alice.getByRole('button', { name: 'Dismiss' }).click();
  // The server outlives this test, so Bob gets his short name back for those that follow.
  await name('Bob');
});

test('the talk button talks while it is held, moves out of the way, and goes when it is not wanted', async () => {
  const alice = await openApp(browser, server, 'alice');
  const talk = alice.getByRole('button', { name: 'PTT', exact: true });
  // While the button is held the strip names Alice as the one who talks; the next line waits for
  // it to turn back after the release.
  await hold(talk, () => strip(alice).filter({ hasText: 'Alice' }).waitFor());
  await strip(alice).filter({ hasText: 'On duty' }).waitFor();

  const before = (await talk.boundingBox())!;
  const grip = alice.getByLabel('Move', { exact: true });
  // Whatever lies beside the button otherwise takes its own touches.
  expect(await grip.boundingBox()).toMatchObject({ width: 48, height: 48 });
  await drag(grip, { x: -100, y: -300 });
  // The pull is 300 pixels and more than 200 are asked for: a button that began at 700 must end
  // above 500. The place is read repeatedly, as it may still be moving.
  await until(async () => (await talk.boundingBox())!.y < before.y - 200);

  await strip(alice).click();
  await alice.getByRole('switch', { name: 'PTT Service' }).click();
  await talk.waitFor({ state: 'hidden' });
  // With the service off, switching on the button alone has to lead to a hint; the button comes
  // back once the service is on again.
  await alice.getByRole('switch', { name: 'PTT Soft Button', checked: false }).click();
  await alice.getByText('Please enable the PTT service.').waitFor();
  await alice.getByRole('switch', { name: 'PTT Service' }).click();
  await talk.waitFor();
  await alice.keyboard.press('Escape');
  // Turning the phone must not stop the panel on its way up.
  await alice.setViewportSize({ width: 915, height: 412 });
  await tab(alice, 'Files').click();
  expect(await selectedTab(alice)).toBe('Files');

  await tab(alice, 'Groups and Incidents').click();
  await workIn(alice, 'Alpha Team');
  await tab(alice, 'Messages').click();
  // Above a keyboard there is little room for it: the last message stays in sight, and the tabs in reach.
  await alice.setViewportSize({ width: 360, height: 340 });
  // The lower edge in the window's coordinates. The element has to be visible, since there is no
  // box otherwise.
  const bottomOf = async (shown: Locator) => {
    const { y, height } = (await shown.boundingBox())!;
    return y + height;
  };
  const header = alice.getByRole('button', { name: /^Select recipient/ });
  // The last message must end below the header's lower edge, so at least a part of it isn't
  // covered.
  await until(async () => (await bottomOf(alice.getByRole('article').last())) > (await bottomOf(header)));
  // Four lines make the text tall; the click on the tab after it fails if the tab has been pushed
  // out of reach.
  await alice.getByRole('textbox', { name: /^To:/ }).fill('One\nTwo\nThree\nFour');
  await tab(alice, 'Map').click();
  expect(await selectedTab(alice)).toBe('Map');
});

test('a tab tells of news until it is opened or cleared', async () => {
  const alice = await openApp(browser, server, 'alice');
  await server.control('write', { user: 'bob', set: 'g1@group.localhost', text: 'Water is on' });
  const marked = tab(alice, 'Groups and Incidents, New Content');
  await marked.waitFor();
  // A long press brings up the question instead of opening the tab, which is why the selection is
  // looked at in the end.
  await holdUntil(tab(alice, 'Groups'), alice.getByRole('button', { name: 'Confirm' }));
  await alice.getByRole('button', { name: 'Confirm' }).click();
  await marked.waitFor({ state: 'hidden' });
  expect(await selectedTab(alice)).toBe('Groups and Incidents');
});

test('a lone worker is asked for a sign of life over every menu, and neither hides a call for help', async () => {
  const alice = await openApp(browser, server, 'alice');
  const alert = alice.getByRole('alert');
  const confirm = async () => {
    await alice.getByRole('button', { name: 'Confirm' }).click();
    await alert.waitFor({ state: 'hidden' });
  };
  // Both states go through the same steps and differ only in the text and in whether the strip can
  // still be reached.
  for (const [state, text] of [
    ['pending', 'Lone Worker Response Required'],
    ['no-response', 'Lone Worker Response Overdue'],
  ]) {
    const ask = async () => {
      await server.control('vigilance', { user: 'alice', state });
      await alert.filter({ hasText: text }).waitFor();
    };
    await tab(alice, 'Groups').click();
    await alice.getByRole('button', { name: 'Options', exact: true }).click();
    await ask();
    await confirm();
    // Tells that the menu has stayed open beneath the alert and can be used again, without logging
    // out.
    await alice.getByRole('button', { name: 'Log out' }).click({ trial: true });
    await ask();
    await server.control('emergency', { user: 'bob', set: 'g1@group.localhost' });
    const call = alice.getByRole('dialog', { name: 'Emergency Alert' });
    await call.getByRole('button', { name: 'Respond' }).click();
    await call.waitFor({ state: 'detached' });
    // `includeHidden` also finds a strip that is taken from assistive technology, so this asks
    // only whether it is drawn. The wait after it searches without that option, and so finds no
    // strip in the overdue round.
    expect(await alice.getByRole('button', { name: /, Connected$/, includeHidden: true }).isVisible()).toBe(true);
    // What the overdue one covers can't be reached by keys either.
    await strip(alice).waitFor({ state: state === 'pending' ? 'visible' : 'detached' });
    // The question has outlasted the call for help and can still be answered.
    await confirm();
  }
});

test('neither a notice nor the talk button hides how a lone worker answers', async () => {
  const alice = await openApp(browser, server, 'alice');
  await drag(alice.getByLabel('Move', { exact: true }), { x: 0, y: -250 });
  await server.control('join', { user: 'alice', set: 'g11@group.localhost', affiliation: 'member' });
  const notice = alice.getByText('You have been added to Dive Team');
  await notice.waitFor();
  await server.control('vigilance', { user: 'alice', state: 'no-response' });
  const alert = alice.getByRole('alert').filter({ hasText: 'Overdue' });
  await alert.waitFor();
  // `isVisible` answers at once and doesn't wait, so the alert has to be there before it is asked.
  expect(await notice.isVisible()).toBe(false);
  // A click fails if something else would receive it, so this also shows that the talk button,
  // pulled up before, doesn't lie on top.
  await alice.getByRole('button', { name: 'Confirm' }).click();
  await alert.waitFor({ state: 'hidden' });
});

// Both pulls cover 30 pixels: the slow one in 15 moves of 2 with a pause after each, the quick one
// in 3 moves of 10 without any.
test.each([
  ['slow', 2, 16],
  ['quick', 10, 0],
])('a short, %s pull on a tab opens the control centre', async (_, step, pause) => {
  const alice = await openApp(browser, server, 'alice');
  const touch = await fingersOn(alice);
  const { x, y } = await reach(tab(alice, 'Messages'));
  await touch('touchStart', { x, y });
  for (let way = step; way <= 30; way += step) {
    await touch('touchMove', { x, y: y + way });
    await alice.waitForTimeout(pause);
  }
  await touch('touchEnd');
  await alice.getByRole('button', { name: 'EMERGENCY' }).waitFor();
});

test.each([
  ['Logout and remember me', 'Log in as alice'],
  ['Logout and forget me', 'Login'],
])('%s leads to "%s"', async (choice, button) => {
  const alice = await openApp(browser, server, 'alice');
  await tab(alice, 'Archive').click();
  // Runs twice, as cancelling has to leave the same way out open.
  const logOut = async () => {
    await tab(alice, 'Groups').click();
    await alice.getByRole('button', { name: 'Options', exact: true }).click();
    await alice.getByRole('button', { name: 'Log out' }).click();
  };
  await logOut();
  await alice.getByRole('button', { name: 'Cancel logout' }).click();
  await logOut();
  await alice.getByRole('button', { name: choice }).click();
  await alice.getByRole('button', { name: button, exact: true }).waitFor();
  await alice.getByRole('button', { name: 'PTT', exact: true }).waitFor({ state: 'detached' });
});

test('the second tap of a hurried hand on "Log out" does not reach the button that lies there next', async () => {
  const alice = await openApp(browser, server, 'alice');
  const option = alice.getByRole('button', { name: 'Log out' });
  const menu = () => alice.getByRole('button', { name: 'Options', exact: true }).click();
  // From the second time on, the page is there at once.
  await menu();
  await option.click();
  await alice.getByRole('button', { name: 'Cancel logout' }).click();
  await menu();
  const reached = await option.evaluate(async (element: HTMLElement) => {
    // Measured before the click, because afterwards the element may be gone.
    const { x, top } = element.getBoundingClientRect();
    element.click();
    // No time passes until the next page is drawn.
    for (let turn = 0; turn < 50; turn++) await null;
    // The list begins with the topmost element. An element outside any button gives undefined.
    return document.elementsFromPoint(x + 100, top + 9).map((one) => one.closest('[role=button]')?.textContent);
  });
  // Something that is no button lies on top and takes the second tap, while "Cancel logout" is
  // already right beneath it and would be hit otherwise.
  expect(reached.slice(0, 2)).toEqual([undefined, 'Cancel logout']);
});

test('a glove that taps twice opens a folder or a page, and nothing that lies there next', async () => {
  const alice = await openApp(browser, server, 'alice');
  // Goes through the names in order, and each click waits for its button. `first` is needed
  // because a name may fit several.
  const press = async (...names: (string | RegExp)[]) => {
    for (const name of names) await alice.getByRole('button', { name }).first().click();
  };
  // Were the second tap to hit something on the next page, that page would give way to another and
  // its heading would not stay to be found.
  const opens = async (name: RegExp, heading: string) => {
    await tapTwice(alice.getByRole('button', { name }).first());
    await alice.getByRole('heading', { name: heading, exact: true }).waitFor();
  };
  await workIn(alice, 'Alpha Team');
  await tab(alice, 'Messages').click();
  await press('Attach', 'Select QM Object');
  await opens(/^Plans/, 'Plans');
  // The way up means what it says each time.
  await press(/^Buildings/);
  // Here both taps have to count: from Buildings up to Plans, and from there to the list in which
  // Plans stands.
  await tapTwice(alice.getByRole('button', { name: 'Back' }));
  await alice.getByRole('button', { name: /^Plans/ }).waitFor();
  await press('Cancel');
  await tab(alice, 'Map').click();
  await press('Presentation');
  await opens(/^Annotations/, 'Annotations');
  await strip(alice).click();
  await press('Settings');
  await opens(/^Device/, 'Device');
});
