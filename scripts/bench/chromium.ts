/**
 * Measures the built app as a person meets it: in Chromium, on a slowed processor, in an organisation of 2,000 people with 300 groups.
 * A feature adds a file to the folder screens/ whose `measure` gets this frame, signs somebody in, does something, and gives what it
 * read with its limit: a multiple of something measured in the same run, since machines differ.
 */
import type { CDPSession, Page } from 'playwright-core';
import { openApp } from '../testing/app';
import { launchChromium } from '../testing/chromium';
import { startServer } from '../testing/server';
import type { Figure } from './measure';

/** The phones that people carry compute so many times slower than a desk's computer. */
const SLOWER = 4;
const TURNS = 10;

export const openFrame = async () => {
  const [browser, server] = await Promise.all([launchChromium(), startServer('--large')]);
  return {
    browser,
    server,
    /** Somebody's main screen, on a slow processor from then on. */
    signIn: async (username = 'alice') => {
      const page = await openApp(browser, server, username);
      await slowDown(page);
      return page;
    },
    close: () => Promise.all([browser.close(), server.stop()]),
  };
};

export type Frame = Awaited<ReturnType<typeof openFrame>>;
export type ScreenMeasurement = (frame: Frame) => Promise<Figure[]>;

/** From the groups tab into a group, which may stand far below what is drawn. */
export const enterGroup = async (page: Page, name: string) => {
  await page.getByRole('textbox').fill(name);
  await page.getByRole('button', { name, exact: true }).first().click();
};

const sessions = new WeakMap<Page, Promise<CDPSession>>();
/** The page's own way into the browser's tools. */
export const toolsOf = (page: Page) => {
  const tools = sessions.get(page) ?? page.context().newCDPSession(page);
  sessions.set(page, tools);
  return tools;
};

export const slowDown = async (page: Page, rate = SLOWER) =>
  void (await (await toolsOf(page)).send('Emulation.setCPUThrottlingRate', { rate }));

/** How long the page takes for a fixed piece of work: reading 10 MB of JSON. */
const yardstick = (page: Page) =>
  page.evaluate(() => {
    const rows = Array.from({ length: 14_000 }, (_, id) => ({ id, type: 'group', name: `Alpha Team ${id}`, members: [id, id + 1] }));
    const text = JSON.stringify(rows);
    const start = performance.now();
    for (let time = 0; time < 10; time++) JSON.parse(text);
    return performance.now() - start;
  });

/**
 * A line of the table: what `read` gives may take so many times as long as the yardstick. Both are read often and in turns, and the
 * best of each counts: whatever else the machine does only adds to them.
 */
export const againstYardstick = async (page: Page, name: string, times: number, read: () => Promise<number>): Promise<Figure> => {
  const readings: number[] = [];
  const yardsticks: number[] = [];
  for (let turn = 0; turn < TURNS; turn++) {
    yardsticks.push(await yardstick(page));
    readings.push(await read());
  }
  return { name, ms: Math.min(...readings), limit: times * Math.min(...yardsticks), basis: `${times} × reading 10 MB of JSON` };
};

/** For how long the page could not answer a finger, at the worst, while `work` went on. Blocks below 50 ms count as none. */
export const longestBlock = async (page: Page, work: () => Promise<unknown>) => {
  const observer = await page.evaluateHandle(() => {
    const blocks: number[] = [0];
    const observing = new PerformanceObserver((list) => blocks.push(...list.getEntries().map(({ duration }) => duration)));
    observing.observe({ type: 'longtask' });
    return { blocks, observing };
  });
  await work();
  return observer.evaluate(async ({ blocks, observing }) => {
    // What the work has set off ends first, and the last block is told after it.
    // A page on which nothing moves any more may never be told that it is idle.
    for (let turn = 0; turn < 3; turn++) await new Promise((resolve) => requestIdleCallback(resolve, { timeout: 500 }));
    observing.disconnect();
    return Math.max(...blocks);
  });
};
