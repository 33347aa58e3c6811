import { openPhone } from '../../testing/app';
import { openUploads, pick, randomFile } from '../../testing/uploads';
import type { ScreenMeasurement } from '../chromium';

const GROUP = 'g1@group.localhost';
const MEGABYTES = 200;
/** Whatever else the machine does only adds to a reading, so the best one counts. */
const TURNS = 2;

/** A large file goes as fast as the link allows, with the app around it. */
export const measure: ScreenMeasurement = async ({ browser, server }) => {
  const context = await openPhone(browser);
  const sent = randomFile(MEGABYTES);
  try {
    const page = await openUploads(context, server, 'alice');
    const file = await pick(page, sent.path);
    const times = { bare: [] as number[], app: [] as number[] };
    for (let turn = 0; turn < TURNS; turn++) {
      const start = performance.now();
      await page.evaluate((content) => uploads.sendBare(content), file);
      const between = performance.now();
      const name = `film ${turn}.bin`;
      await page.evaluate(([content, as, group]) => uploads.queue(new File([content], as), group), [file, name, GROUP] as const);
      await page.waitForFunction((wanted) => uploads.isPublished(wanted), name, { timeout: 0 });
      times.bare.push(between - start);
      times.app.push(performance.now() - between);
    }
    const limit = 1.3 * Math.min(...times.bare);
    return [
      { name: `A file of ${MEGABYTES} MB is stored and published`, ms: Math.min(...times.app), limit, basis: '1.3 × a bare upload client' },
    ];
  } finally {
    sent.remove();
  }
};
