/*
 * Compares how fast one conversation opens with 200 messages and with 10,000, then counts the rows
 * that a new message changes and the empty pictures while the list is thrown. The steps share one
 * page and build on each other: the short conversation has to be timed before the other 9,800
 * messages are added, and the rest is measured on the long one.
 */
import type { Page } from 'playwright-core';
import { enterGroup, slowDown, type ScreenMeasurement } from '../chromium';
import { fling } from '../fling';

const GROUP = 'g1@group.localhost';

/** From the touch on the tab until the messages are on the screen. */
const open = async (page: Page) => {
  await page.getByRole('tab', { name: 'Archive' }).click();
  // The old rows have to be gone first, or the loop below would find one of them and stop at once.
  await page.getByRole('article').first().waitFor({ state: 'detached' });
  // Runs inside the page, so the clock does not count the trips between this process and the
  // browser.
  return page.getByRole('tab', { name: /^Messages/ }).evaluate(async (tab: HTMLElement) => {
    const start = performance.now();
    tab.click();
    while (!document.querySelector('[role=article]')) await new Promise(requestAnimationFrame);
    // Such a callback runs before its picture is painted, so it takes one more to know that the
    // picture with the rows is out.
    await new Promise(requestAnimationFrame);
    return performance.now() - start;
  });
};

const fastest = async (page: Page) => {
  const times = [];
  for (let run = 0; run < 7; run++) times.push(await open(page));
  // Other work on the machine can only add time, so the smallest value is the least disturbed.
  return Math.min(...times);
};

/** How many rows of the conversation change when somebody writes. */
const changedRows = async (page: Page, write: () => Promise<unknown>) => {
  const watch = await page.evaluateHandle(async () => {
    // The rows that are drawn ahead of the reader come first.
    for (let count = -1; count !== document.querySelectorAll('[role=article]').length;) {
      // Counted before the idle turns and compared after them: if 20 rows have become 35, another
      // round follows. It ends when a round leaves the number as it was.
      count = document.querySelectorAll('[role=article]').length;
      for (let turn = 0; turn < 5; turn++) await new Promise((resolve) => requestIdleCallback(resolve));
    }
    const rows = new Set<Element>();
    const observer = new MutationObserver((changes) => {
      for (const { target, addedNodes } of changes)
        for (const node of [target, ...addedNodes]) {
          // A text node has no `closest`, so its parent is asked. Changes outside the rows are
          // dropped, and the set counts a row once, however often it changes.
          const row = (node instanceof Element ? node : node.parentElement)?.closest('[role=article]');
          if (row) rows.add(row);
        }
    });
    observer.observe(document.body, { subtree: true, childList: true, attributes: true, characterData: true });
    return rows;
  });
  await write();
  // The handle points to the living set in the page, so the size includes what the observer has
  // added during the writing.
  return watch.evaluate((rows) => rows.size);
};

/** A long conversation opens and moves like a short one. */
export const measure: ScreenMeasurement = async ({ server, signIn }) => {
  const page = await signIn();
  // Waits up to five minutes, since thousands of messages may have to arrive first.
  const last = (text: string) => page.getByRole('article').filter({ hasText: text }).last().waitFor({ timeout: 300_000 });
  const talk = async (count: number) => {
    // Only what is measured has to be slow.
    await slowDown(page, 1);
    await server.control('talk', { set: GROUP, count });
    await page.getByRole('tab', { name: /^Messages/ }).click();
    await last(`Message ${count}`);
    await slowDown(page);
  };
  await enterGroup(page, 'Alpha Team');
  await talk(200);
  const short = await fastest(page);
  await talk(9_800);
  const long = await fastest(page);

  const write = async () => {
    await server.control('write', { user: 'bob', set: GROUP, text: 'One more' });
    await last('One more');
  };
  const rows = await changedRows(page, write);
  // The finger goes down from 250 to 570, which brings in the rows above.
  const { frames, blank } = await fling(page, '[role=article]', 'down');
  return [
    { name: 'The chat opens with 10,000 messages', ms: long, limit: 1.3 * short, basis: '1.3 × with 200' },
    { name: 'Rows that one new message changes', ms: rows, limit: 2, basis: 'a number of rows' },
    { name: `Pictures with empty places while it is thrown, of ${frames}`, ms: blank, limit: 1, basis: 'a number of pictures' },
  ];
};
