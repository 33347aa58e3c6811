/*
 * Proves first that findFaults notices each kind of flaw, on tiny pages that share one tab, and
 * then sends the sweep through the app's own screens. Environment variables decide how much is
 * swept: a short list in one language by default, or the full tree in ten languages if PROVE is
 * set. Both parts use the same browser, but the sweep opens pages of its own.
 */
import { availableParallelism } from 'node:os';
import type { Browser, Page } from 'playwright-core';
import { launchChromium } from '../../scripts/testing/chromium';
import { findFaults } from './faults';
import { SCREENS } from './screens';
import { sweep } from './sweep';

const SMALL = { width: 360, height: 640 };
const ALL_SIZES = [SMALL, { width: 412, height: 915 }, { width: 915, height: 412 }];

let browser: Browser;
let page: Page;

// The width matters to the samples: a button that begins at 350 sticks out of a screen of 360.
beforeAll(async () => {
  browser = await launchChromium();
  page = await browser.newPage({ viewport: SMALL });
});
afterAll(() => browser.close());

/** What people need first, where it is the tightest. */
const FIRST = [
  'alice > Connected',
  'alice > Messages',
  'alice > Map',
  'alice > Files > Options, Quay.png',
  'alice > Bob calls for help',
  'a member > Harbour Fire > Messages',
  'a guest > Confirm',
];

/**
 * With PROVE, ONLY narrows the screens to those whose full name contains it. Without PROVE, ONLY
 * has no effect.
 */
const [screens, lanes, looks] = process.env.PROVE
  ? [
      SCREENS.filter(({ name }) => name.includes(process.env.ONLY ?? '')),
      // Each waits most of its time until a screen has come to rest.
      availableParallelism(),
      [
        { languages: ['en', 'de', 'el', 'ru', 'ar'], sizes: ALL_SIZES },
        { languages: ['es', 'hu', 'nl', 'pt_BR', 'uk'], sizes: [SMALL] },
      ],
    ]
  : [SCREENS.filter(({ name }) => FIRST.includes(name)), 1, [{ languages: ['el'], sizes: [SMALL] }]];

// The faults are compared in order. Controls are examined before texts, so a button beside the
// screen is first reported as out of reach and then as a text.
test.each([
  ['<button>Send</button> <button aria-label="Back"></button> <p>All is well</p>', []],
  ['<button style="width: 40px; height: 40px"></button>', ['nameless: <button style="width: 40px; height: 40px"></button>']],
  ['<button>Send</button> <button>Send</button>', ['two of this name: Send']],
  ['<button aria-label="Go">Send</button>', ['called otherwise than "Send": Go']],
  ['<button>Help</button> <a href="#" style="position: fixed; inset: 0">Talk</a>', ['out of reach: Help, under Talk']],
  ['<p>Help</p> <a href="#" style="position: fixed; inset: 0; background: red">Talk</a>', ['under Talk: Help']],
  ['<span>Help</span><a href="#" style="position: absolute; margin-left: -9px; background: red">Talk</a>', ['under Talk: Help']],
  ['<button style="position: fixed; left: 350px">Send</button>', ['out of reach: Send, beside the screen', 'beside the screen: Send']],
  ['<p style="width: 40px; overflow: hidden; white-space: nowrap">On the scene</p>', ['cut: On the scene']],
  [
    '<p style="width: 30px; overflow: hidden; white-space: nowrap; text-overflow: ellipsis">On the scene</p>',
    [expect.stringMatching(/^shortened to \d+ %: On the scene$/)],
  ],
  ['<input placeholder="إلى: Bob">', ['runs from the left: إلى: Bob']],
  ['<p>2 خرائط</p>', ['runs from the left: 2 خرائط']],
])('the sweep sees what is wrong with %s', async (html, faults) => {
  await page.setContent(html);
  expect(await page.evaluate(findFaults)).toEqual(faults);
});

test('everything on the screens can be reached, read and told apart', async () => {
  const faults: string[] = [];
  // The looks run one after another; only within one do several lanes work side by side.
  for (const look of looks) faults.push(...(await sweep(browser, { screens, lanes, ...look })));
  // Compared with an empty list rather than counted, so that a failure prints the faults
  // themselves.
  expect(faults).toEqual([]);
}, 7_200_000);
