/*
 * Has the server fill one folder with 50 files and one with 5,000, and compares how fast they open
 * on the same page. `open` needs the list of folders on the screen, and `leave` brings it back, so
 * the two have to take turns. After the last round the large folder is opened once more and stays
 * open, for the throwing and for the search.
 */
import type { Page } from 'playwright-core';
import { againstYardstick, enterGroup, longestBlock, type ScreenMeasurement } from '../chromium';
import { fling } from '../fling';

const GROUP = 'g1@group.localhost';
const [SMALL, LARGE] = [50, 5000];
const TURNS = 7;
/**
 * Matches labels that begin with `Photo `, so a folder called `50 photos` is not taken for a file.
 */
const ROW = '[aria-label^="Photo "]';

/** From the touch on a folder until its files are on the screen. */
const open = (page: Page, count: number) =>
  page.getByRole('button', { name: `${count} photos`, exact: true }).evaluate(async (folder: HTMLElement, row) => {
    const start = performance.now();
    folder.click();
    while (!document.querySelector(row)) await new Promise(requestAnimationFrame);
    // The row is in the document by now; one more callback lets its picture be painted.
    await new Promise(requestAnimationFrame);
    return performance.now() - start;
  }, ROW);
const leave = async (page: Page) => {
  await page.getByRole('button', { name: 'Back', exact: true }).click();
  await page.getByRole('button', { name: `${LARGE} photos`, exact: true }).waitFor();
};

/** A folder with thousands of files opens and moves like a small one. */
export const measure: ScreenMeasurement = async ({ server, signIn }) => {
  for (const count of [SMALL, LARGE]) await server.control('fill', { set: GROUP, name: `${count} photos`, count });
  const page = await signIn();
  await enterGroup(page, 'Alpha Team');
  await page.getByRole('tab', { name: /^Files/ }).click();

  const times: Record<number, number[]> = { [SMALL]: [], [LARGE]: [] };
  // Small and large take turns, so that a slow spell of the machine does not fall on one size
  // alone.
  for (let turn = 0; turn < TURNS; turn++)
    for (const count of [SMALL, LARGE]) {
      times[count].push(await open(page, count));
      await leave(page);
    }
  await open(page, LARGE);
  // The finger goes up from 570 to 250, which brings in the files further down.
  const { frames, blank } = await fling(page, ROW, 'up');

  const box = page.getByRole('textbox');
  const type = async () => {
    await box.fill('');
    // `Photo 1.jpg` does not contain 4999, so seeing it means that the search of the run before is
    // undone. This happens before the measuring starts, which then covers only the four keys.
    await page.getByRole('button', { name: 'Photo 1.jpg', exact: true }).waitFor();
    return longestBlock(page, () => box.pressSequentially('4999', { delay: 100 }));
  };
  return [
    {
      name: `A folder with ${LARGE} files opens`,
      ms: Math.min(...times[LARGE]),
      limit: 1.5 * Math.min(...times[SMALL]),
      basis: `1.5 × with ${SMALL}`,
    },
    { name: `Pictures with empty places while it is thrown, of ${frames}`, ms: blank, limit: 1, basis: 'a number of pictures' },
    await againstYardstick(page, `The longest block while one looks for one of ${LARGE} files`, 1.5, type),
  ];
};
