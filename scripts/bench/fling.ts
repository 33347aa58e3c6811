import type { Page } from 'playwright-core';
import { fingersOn } from '../testing/touch';

/** Throws a list again and again, and counts the pictures in which some of it was empty. `row` finds what stands in its rows. */
export const fling = async (page: Page, row: string, way: 'up' | 'down') => {
  const touch = await fingersOn(page);
  const path = [250, 290, 360, 430, 500, 570].map((y) => ({ x: 200, y }));
  if (way === 'up') path.reverse();
  // A new screen takes no touches for a moment.
  await page.waitForFunction(([selector, x, y]) => document.elementFromPoint(x, y)?.closest(selector), [
    row,
    path[0].x,
    path[0].y,
  ] as const);
  const watch = await page.evaluateHandle((selector) => {
    const seen = { frames: 0, blank: 0, over: false };
    let list = document.querySelector(selector)!;
    while (!/auto|scroll/.test(getComputedStyle(list).overflowY)) list = list.parentElement!;
    const { top, height } = list.getBoundingClientRect();
    void (async () => {
      while (!seen.over) {
        await new Promise(requestAnimationFrame);
        const places = [0.05, 0.25, 0.5, 0.7].map((share) => document.elementFromPoint(60, top + share * height));
        seen.frames++;
        // Between two rows there is a line, which belongs to one of them.
        const isEmpty = places.some((place) => !place?.closest(selector) && place?.querySelectorAll(selector).length !== 1);
        if (isEmpty) seen.blank++;
      }
    })();
    return seen;
  }, row);
  for (let throws = 0; throws < 12; throws++) {
    await touch('touchStart', path[0]);
    for (const place of path.slice(1)) await touch('touchMove', place);
    await touch('touchEnd');
    await page.waitForTimeout(250);
  }
  return watch.evaluate((seen) => {
    seen.over = true;
    return seen;
  });
};
