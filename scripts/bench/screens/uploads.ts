import { openPhone } from '../../testing/app';
import { openUploads, pick, randomFile } from '../../testing/uploads';
import type { ScreenMeasurement } from '../chromium';

const GROUP = 'g1@group.localhost';
const MEGABYTES = 200;

/** A large file goes as fast as the link allows, with the app around it. */
export const measure: ScreenMeasurement = async ({ browser, server }) => {
  const context = await openPhone(browser);
  const sent = randomFile(MEGABYTES);
  try {
    const page = await openUploads(context, server, 'alice');
    const file = await pick(page, sent.path);
    const bare = await page.evaluate(async (content) => {
      const start = performance.now();
      await uploads.sendBare(content);
      return performance.now() - start;
    }, file);
    const start = performance.now();
    await page.evaluate(([content, group]) => uploads.queue(content, group), [file, GROUP] as const);
    await page.waitForFunction((name) => uploads.isPublished(name), sent.name, { timeout: 0 });
    const ms = performance.now() - start;
    return [{ name: `A file of ${MEGABYTES} MB is stored and published`, ms, limit: 1.3 * bare, basis: '1.3 × a bare upload client' }];
  } finally {
    sent.remove();
    await context.close();
  }
};
