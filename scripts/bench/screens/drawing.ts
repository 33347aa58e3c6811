import type { Page } from 'playwright-core';
import { fingersOn, reach } from '../../testing/touch';
import type { ScreenMeasurement } from '../chromium';

/** Seven seconds of a finger. */
const POINTS = 400;
/** The line is read in pieces of so many points. Whatever else the machine does adds to one or the other, so the best of each counts. */
const PIECE = 40;
const TURNS = 4;
/** Whoever draws notices a line that lags behind the finger for longer, in milliseconds. */
const NOTICED = 50;

/** To and fro over the upper half of the screen. */
const LINE = Array.from({ length: POINTS }, (_, step) => {
  const [row, across] = [Math.floor(step / 60), step % 60];
  return { x: row % 2 ? 365 - 5 * across : 70 + 5 * across, y: 200 + 25 * row };
});

/** The longest time in which the page's thread did nothing else while a finger drew the line, for each piece of it. */
const drawing = async (page: Page) => {
  const surface = page.frameLocator('iframe').locator('#ol');
  await reach(surface, LINE[0]);
  const watch = await surface.evaluateHandle((_, piece) => {
    const seen = { longest: [] as number[], over: false };
    let points = 0;
    window.addEventListener('pointermove', () => points++, { capture: true });
    const { port1, port2 } = new MessageChannel();
    let last = performance.now();
    port1.onmessage = () => {
      const now = performance.now();
      const index = Math.floor(points / piece);
      seen.longest[index] = Math.max(seen.longest[index] ?? 0, now - last);
      last = now;
      if (!seen.over) port2.postMessage(0);
    };
    port2.postMessage(0);
    return seen;
  }, PIECE);
  const touch = await fingersOn(page);
  await touch('touchStart', LINE[0]);
  for (const point of LINE.slice(1)) await touch('touchMove', point);
  const longest = await watch.evaluate((seen) => {
    seen.over = true;
    return seen.longest;
  });
  await touch('touchEnd');
  return longest;
};

/** Of the whole pieces: at the end the finger rests while the reading is fetched. */
const longestOf = (turns: number[][]) =>
  Math.max(...Array.from({ length: POINTS / PIECE - 1 }, (_, piece) => Math.min(...turns.map((turn) => turn[piece] ?? Infinity))));

export const measure: ScreenMeasurement = async ({ signIn }) => {
  const page = await signIn();
  await page.getByRole('tab', { name: /^Map/ }).click();
  const turns: number[][] = [];
  for (let turn = 0; turn < TURNS; turn++) {
    await page.getByRole('button', { name: 'Drawing Tools' }).click();
    await page.getByRole('button', { name: 'Freehand', exact: true }).click();
    turns.push(await drawing(page));
    await page.getByRole('button', { name: 'Delete Selection' }).click();
  }
  return [{ name: `Longest block while a finger draws a line of ${POINTS} points`, ms: longestOf(turns), limit: NOTICED }];
};
