/*
 * Measures the longest block of the page while a far too large map download runs, and again while
 * its tiles are deleted. Both happen in one round: keep starts a download and cancels it, then
 * remove empties the store, so the next round begins without tiles. The deletion times are
 * collected on the side and reported as a second figure.
 */
import type { MapOperations } from '../../../src/data/drawings/pageContract';
import { notice, press } from '../../testing/steps';
import { againstYardstick, longestBlock, type ScreenMeasurement } from '../chromium';
import { openMap } from './map';

/** At this zoom level the screen shows a province: thirty million tiles. */
const PROVINCE = 8;
/** So many come before somebody has enough of it. */
const TILES = 100;

/** Ends once no tile is left on the device. */
const untilDeleted = async () => {
  const opening = indexedDB.open('offline-maps');
  await new Promise((resolve) => (opening.onsuccess = resolve));
  // Starts at 1 so that the store is asked at least once. Each round opens a new transaction,
  // which sees what has been deleted since.
  for (let count = 1; count > 0;) {
    const counting = opening.result.transaction('tiles').objectStore('tiles').count();
    await new Promise((resolve) => (counting.onsuccess = resolve));
    count = counting.result;
  }
  // A connection left open would hold up a later upgrade or removal of the database.
  opening.result.close();
};

/** Somebody keeps far too much of the map, and deletes what has come of it. */
export const measure: ScreenMeasurement = async ({ signIn }) => {
  const page = await signIn();
  const map = await openMap(page);
  await map.evaluate((zoom) => (window as unknown as { bridge: MapOperations }).bridge.panToCoordinates([4.909, 52.378], zoom), PROVINCE);

  let number = 0;
  const keep = async () => {
    const name = `Province ${++number}`;
    await press(page, 'Options', 'Download Map');
    await page.getByRole('textbox').fill(name);
    let left = TILES;
    const block = await longestBlock(page, async () => {
      await press(page, 'Start Download');
      // Only tile responses lower the count, as the right side is not reached for others. The
      // hundredth brings it to 0 and ends the wait.
      await page.waitForResponse((response) => response.url().includes('/tiles/') && --left === 0);
    });
    await press(page, 'Cancel', 'Confirm');
    await notice(page, `Cancelled Offline Map "${name}"`);
    await press(page, 'Close');
    return block;
  };
  const remove = async () => {
    await press(page, 'Options', 'Offline Maps', 'Delete All');
    const block = await longestBlock(page, async () => {
      await press(page, 'Confirm');
      // The function is sent to the map's frame as text, so it can use nothing from this module.
      await map.evaluate(untilDeleted);
    });
    await press(page, 'Close');
    return block;
  };
  const deletions: number[] = [];
  const keeping = await againstYardstick(page, 'The longest block while somebody keeps a province of the map', 4, async () => {
    const block = await keep();
    deletions.push(await remove());
    return block;
  });
  await page.context().close();
  // Apart from name and time, the figure for deleting is a copy of the one for keeping.
  return [keeping, { ...keeping, name: 'The longest block while what has come of it is deleted', ms: Math.min(...deletions) }];
};
