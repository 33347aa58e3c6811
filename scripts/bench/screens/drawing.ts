import type { Frame, Page } from 'playwright-core';
import { slowDown, toolsOf, type ScreenMeasurement } from '../chromium';

/** Seven seconds of a finger. */
const POINTS = 400;
/** The line is read in pieces of so many points. Whatever else the machine does adds to one or the other, so the best of each counts. */
const PIECE = 40;
const TURNS = 4;
/** The map below and what others draw on it may cost so many times the bare line. */
const TIMES = 3;

/** To and fro over the upper half of the screen. */
const LINE = Array.from({ length: POINTS }, (_, step) => {
  const [row, across] = [Math.floor(step / 60), step % 60];
  return { x: row % 2 ? 365 - 5 * across : 70 + 5 * across, y: 200 + 25 * row };
});

/** The longest time in which the page's thread did nothing else while a finger drew the line, for each piece of it. */
const drawing = async (page: Page, place: Page | Frame) => {
  const watch = await place.evaluateHandle((piece) => {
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
  const tools = await toolsOf(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: typeof LINE) =>
    tools.send('Input.dispatchTouchEvent', { type, touchPoints });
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

/** Nothing but a canvas on which the finger leaves a line. */
const openCanvas = async (page: Page) => {
  await page.setContent('<body style="margin:0"><canvas width="412" height="915" style="touch-action:none"></canvas>');
  await page.evaluate(() => {
    const canvas = document.querySelector('canvas')!;
    const pen = canvas.getContext('2d')!;
    pen.lineWidth = 4;
    let last: PointerEvent;
    canvas.onpointerdown = (event) => void (last = event);
    canvas.onpointermove = (event) => {
      pen.beginPath();
      pen.moveTo(last.x, last.y);
      pen.lineTo(event.x, event.y);
      pen.stroke();
      last = event;
    };
  });
};

export const measure: ScreenMeasurement = async ({ signIn }) => {
  const page = await signIn();
  const canvas = await page.context().newPage();
  await openCanvas(canvas);
  await slowDown(canvas);
  const bare: number[][] = [];
  for (let turn = 0; turn < TURNS; turn++) bare.push(await drawing(canvas, canvas));
  await canvas.close();

  await page.getByRole('tab', { name: /^Map/ }).click();
  const map = (await (await page.waitForSelector('iframe')).contentFrame())!;
  const own: number[][] = [];
  for (let turn = 0; turn < TURNS; turn++) {
    await page.getByRole('button', { name: 'Drawing Tools' }).click();
    await page.getByRole('button', { name: 'Freehand', exact: true }).click();
    own.push(await drawing(page, map));
    await page.getByRole('button', { name: 'Delete Selection' }).click();
  }
  const [ms, least] = [longestOf(own), longestOf(bare)];
  const basis = `${TIMES} × the same on a bare canvas`;
  return [{ name: `Longest block while a finger draws a line of ${POINTS} points`, ms, limit: TIMES * least, basis }];
};
