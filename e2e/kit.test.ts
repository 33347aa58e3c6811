/*
 * Opens a page that holds the pieces of the interface and tries them as a user would, by mouse,
 * keyboard and dragging. A survey opens the listed windows one after another in three views and
 * collects what is too small, nameless or off the screen. The other tests follow single pieces to
 * their result, which the page mostly leaves in `kit.answers`, where the tests pick it up. Each
 * test opens a page of its own, so nothing carries over.
 */
import type { Browser, Page } from 'playwright-core';
import { closePages, launchChromium } from '../scripts/testing/chromium';
import { openPage } from '../scripts/testing/page';
import { drag } from '../scripts/testing/touch';

let browser: Browser;
beforeAll(async () => void (browser = await launchChromium()));
afterEach(() => closePages(browser));
afterAll(() => browser.close());

const open = async (width = 412, height = 915, rightToLeft = false) => {
  const page = await browser.newPage({ viewport: { width, height } });
  // Runs before the page's own scripts, so the direction is already stored when they first read
  // it.
  await page.addInitScript((on) => localStorage.setItem('rightToLeft', String(on)), rightToLeft);
  await openPage(page, 'e2e/pages/kit.tsx');
  await page.getByText('The pieces of a screen').waitFor();
  return page;
};
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
/**
 * Empties the list as it reads it, so each call gives what was answered since the last one.
 */
const answers = (page: Page) => page.evaluate(() => globalThis.kit.answers.splice(0));
/** The front window; whatever lies below is out of reach. */
const dialog = (page: Page, name?: string) => page.getByRole('dialog', { name, exact: true });

const VIEWS = [
  { name: 'upright', width: 412, height: 915 },
  { name: 'across', width: 915, height: 412 },
  { name: 'right to left', width: 412, height: 915, rightToLeft: true },
];
/**
 * These are the exact names of the buttons on the page; the survey presses them in this order and
 * uses them in the names of its pictures.
 */
const WINDOWS = ['clear', 'acknowledge', 'prompt', 'confirmation', 'roles', 'permissions', 'list', 'stacked'];
const REQUESTS = ['text', 'server', 'letter', 'menu', 'choice', 'switches', 'long', 'sections', 'member', 'members', 'data', 'question'];
const PICKERS = ['colour', 'colours', 'gain', 'size', 'lines'];
const MAP = ['idle', 'tools', 'palettes', 'drawing', 'line style', 'selection', 'people', 'notes', 'addresses', 'base maps', 'facts'];

/**
 * Gathers the problems instead of stopping at the first, so that one run shows them all, each with
 * its view and window.
 */
const problemsOf = async ({ name, width, height, rightToLeft }: (typeof VIEWS)[number]) => {
  const page = await open(width, height, rightToLeft);
  const problems: string[] = [];
  const look = async (shown: string) => {
    // Windows fade in.
    await page.waitForFunction(() =>
      [...document.querySelectorAll('[role=dialog]')].every((it) => getComputedStyle(it.parentElement!).opacity === '1'),
    );
    await page.screenshot({ path: `e2e/pictures/kit ${name} ${shown}.png` });
    const found = await page.evaluate(() => {
      const names: string[] = [];
      // What can be scrolled into view may lie beside the screen.
      const scrolls = (element: Element | null): boolean =>
        !!element &&
        ((element.scrollWidth > element.clientWidth && getComputedStyle(element).overflowX === 'auto') || scrolls(element.parentElement));
      for (const element of document.querySelectorAll('button, input, textarea, [role]:not([role=dialog])')) {
        const box = element.getBoundingClientRect();
        // A control is what has one of these values in its role attribute. Text boxes are checked
        // just for leaving the screen.
        const isControl = /^(button|checkbox|radio|switch|slider)$/.test(element.getAttribute('role') ?? '');
        // What lies below an open window is inert and cannot be touched; what has no width is not
        // drawn.
        if (element.closest('[inert]') || !box.width) continue;
        const label = element.getAttribute('aria-label') || element.textContent;
        if (isControl && !label) names.push(`nameless ${element.outerHTML.slice(0, 100)}`);
        if ((box.left < 0 || box.right > innerWidth) && !scrolls(element.parentElement)) names.push(`${label} leaves the screen`);
        // In CSS pixels: a button of 48 × 36 is reported for its height, one of 44 × 40 just
        // passes.
        if (isControl && (box.width < 44 || box.height < 40)) names.push(`${label} is ${box.width} × ${box.height}`);
      }
      return names;
    });
    problems.push(...found.map((problem) => `${name}, ${shown}: ${problem}`));
  };

  await look('page');
  for (const opener of [...WINDOWS, ...REQUESTS, ...PICKERS, ...MAP]) {
    await press(page, opener);
    await dialog(page).waitFor();
    await look(opener);
    await page.keyboard.press('Escape');
    // Escape does not close the prompt: it goes only with an answer.
    if (opener === 'prompt') await press(page, 'Discard');
    // The next opener can be pressed only when this window is gone from the page.
    await dialog(page).waitFor({ state: 'detached' });
  }
  return problems;
};

test('every piece fits the screen and can be reached by a finger, upright, across and from right to left', async () => {
  // The three views run side by side, each on its own page.
  expect((await Promise.all(VIEWS.map(problemsOf))).flat()).toEqual([]);
});

test('a window keeps the keyboard and the back key to itself, and gives both back', async () => {
  const page = await open();
  await page.getByRole('button', { name: 'stacked' }).focus();
  await page.keyboard.press('Enter');
  await dialog(page).waitFor();
  // The opener is still in the page, but a search by role passes over what is hidden from
  // assistive technology, and so finds none.
  expect(await page.getByRole('button', { name: 'stacked' }).count()).toBe(0);

  await press(page, 'Open another');
  await dialog(page, 'Upper window').waitFor();
  const reached = new Set<string | null>();
  // Two buttons and the body make a round of three, so six steps go round twice and would come
  // upon anything below the window that can still be focused.
  for (let n = 0; n < 6; n++) {
    await page.keyboard.press('Tab');
    reached.add(await page.evaluate(() => document.activeElement!.getAttribute('aria-label') ?? document.activeElement!.tagName));
  }
  // From the last control the browser goes round by itself.
  expect([...reached].sort()).toEqual(['BODY', 'Cancel', 'Confirm']);

  // Closes the upper window alone: the button in the lower one must be in reach again before the
  // second Escape.
  await page.keyboard.press('Escape');
  await dialog(page, 'Upper window').waitFor({ state: 'detached' });
  await page.getByRole('button', { name: 'Open another' }).waitFor();
  await page.keyboard.press('Escape');
  await dialog(page).waitFor({ state: 'detached' });
  await page.waitForFunction(() => document.activeElement?.textContent === 'stacked');
});

test('long texts and names leave the buttons in reach', async () => {
  const page = await open();
  // The clicks are the test: Playwright waits until the button is in view and nothing covers it,
  // and fails if that does not happen.
  await press(page, 'letter');
  await press(page, 'Confirm');
  await press(page, 'menu');
  await press(page, 'Close');
  await dialog(page).waitFor({ state: 'detached' });
});

test('a text, members and a colour are asked for and answered', async () => {
  const page = await open();
  const box = page.getByRole('textbox', { name: 'Rename' });
  await press(page, 'text');
  // The name is selected without its ending, so typing "Plan" over "Report" gives "Plan.pdf" and
  // keeps the type of the file.
  const nameIsMarked = () => page.waitForFunction(() => getSelection()?.toString() === 'Report');
  await nameIsMarked();
  await page.keyboard.type('Plan');
  await press(page, 'Confirm');
  await press(page, 'text');
  await nameIsMarked();
  await box.fill('');
  await page.getByText('Cannot be empty').waitFor();
  // An empty name is not accepted and the window stays. Cancel adds no answer either, so the list
  // below holds the first renaming alone.
  await press(page, 'Confirm');
  expect(await box.inputValue()).toBe('');
  await press(page, 'Cancel');
  expect(await answers(page)).toEqual(['Plan.pdf']);

  await press(page, 'members');
  await press(page, 'Search');
  await page.waitForFunction(() => document.activeElement?.tagName === 'INPUT');
  // Capitals on purpose: the search has to find "Bea 150" and "Bea 110" all the same.
  await page.keyboard.type('BEA 1');
  await page.getByRole('checkbox', { name: /^Bea 150 / }).click();
  await page.getByRole('checkbox', { name: /^Bea 110 / }).click();
  expect(await page.getByRole('checkbox', { checked: true }).count()).toBe(2);
  // Not awaited here, since it settles only when the event comes. The listener has to be there
  // before Confirm is pressed. The members arrive in the order in which they were ticked, 150
  // before 110.
  const picked = page.evaluate(() => new Promise((done) => globalThis.kit.Events.addListener('setValue', done)));
  await press(page, 'Confirm');
  expect(await picked).toEqual(['user150@quelm.test', 'user110@quelm.test']);

  await press(page, 'colours');
  await page.getByRole('radio', { name: 'Set Fill Color' }).click();
  // 300 is cut to 255, which is ff. With "x" for red ending as 00 and the opacity of 0 as the last
  // pair, the fill becomes #00ff0000, while the line colour stays as it was.
  await page.getByRole('textbox', { name: 'Green' }).fill('300');
  expect(await page.getByRole('textbox', { name: 'Green' }).inputValue()).toBe('255');
  await page.getByRole('textbox', { name: 'Red' }).fill('x');
  await press(page, 'Opacity 0');
  await press(page, 'Confirm');
  expect(await answers(page)).toEqual([{ color: '#ff000080', fillColor: '#00ff0000' }]);
});

test.each([
  { layout: 'left to right', rightToLeft: false },
  { layout: 'right to left', rightToLeft: true },
])('a gain is set, $layout', async ({ rightToLeft }) => {
  const page = await open(412, 915, rightToLeft);
  await press(page, 'gain');
  // Confirming without a change gives the gain as it stood, 4, the first of the two answers.
  await press(page, 'Confirm');
  await press(page, 'gain');
  if (rightToLeft) await page.getByRole('textbox', { name: 'Microphone gain' }).fill('53');
  else {
    const slider = page.getByRole('slider', { name: 'Microphone gain' });
    const { width, height } = (await slider.boundingBox())!;
    // The last argument is where the drag starts, the one before it how far it goes: from a
    // quarter of the width to the middle. The arrow key then adds one step, to end at 8.5 like the
    // 53 typed in the other layout.
    await drag(slider, { x: width / 4, y: 0 }, { x: width / 4, y: height / 2 });
    await slider.press('ArrowRight');
  }
  await press(page, 'Confirm');
  expect(await answers(page)).toEqual([4, 8.5]);
});

test.each([false, true])('the address in the middle is the one that the map shows; right to left: %s', async (rightToLeft) => {
  const page = await open(412, 915, rightToLeft);
  await press(page, 'addresses');
  const chosen = (name: string) => page.locator('[aria-current=true]', { hasText: name }).waitFor();
  await chosen('1. Harbour');
  await page.getByRole('button', { name: '2. Harbour Street' }).click();
  await chosen('2. Harbour Street');
  // Looks without emptying the list, so that the whole sequence is still there for the last check.
  const isTold = (name: string) => page.waitForFunction((wanted) => globalThis.kit.answers.includes(wanted), name);
  await isTold('2. Harbour Street');
  // A flick comes to rest on the next one.
  await page.mouse.wheel(rightToLeft ? -250 : 250, 0);
  await chosen('3. Old Harbour');
  const all = ['1. Harbour', '2. Harbour Street', '3. Old Harbour'];
  await isTold('3. Old Harbour');
  // Coming to rest where it was before shows the same one again.
  expect([...new Set(await answers(page))]).toEqual(all);
});

test('a range is set by its two ends', async () => {
  const page = await open();
  const [low, high] = await page.getByRole('slider', { name: 'Range' }).all();
  // The ends begin at 20 and 60; one step outwards each makes 19 and 61.
  await high.press('ArrowRight');
  await low.press('ArrowLeft');
  await page.getByText('From 19 to 61').scrollIntoViewIfNeeded();
  const track = low.locator('..');
  const { width, height } = (await track.boundingBox())!;
  // Starts on the upper end, at 61 percent of the track, and goes 19 percent further, to about 80.
  // The pattern allows for a landing a little beside that, but the lower end must still be at 19.
  await drag(track, { x: 0.19 * width, y: 0 }, { x: 0.61 * width, y: height / 2 });
  await page.getByText(/From 19 to (7|8)/).waitFor();
  await page.screenshot({ path: 'e2e/pictures/kit range.png' });
});

test('a link in a description from outside leaves the app where it is', async () => {
  const page = await open();
  // Set on the context and not on the page, because the link opens in a new page, which a route of
  // this page would not cover.
  await page.context().route('https://quelm.test/**', (route) => route.fulfill({ body: 'The plan' }));
  await press(page, 'facts');
  // Waits from before the click, or the new page could open unnoticed.
  const opened = page.waitForEvent('popup');
  await page.getByRole('link', { name: 'the plan' }).click();
  expect((await opened).url()).toBe('https://quelm.test/');
  expect(page.url()).toBe('https://page.test/');
});
