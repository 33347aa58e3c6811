/*
 * Sends one large random file through the app's upload queue while the connection is cut and the
 * app restarted at set points of its progress. A second person then looks on the server for the
 * file and fetches it, so the result does not rest on what the sending page believes. Number of
 * copies, digest, bytes received and memory used are checked at the end.
 */
import { createHash } from 'node:crypto';
import { get } from 'node:https';
import type { Browser } from 'playwright-core';
import { openPhone } from '../scripts/testing/app';
import { launchChromium } from '../scripts/testing/chromium';
import { memory } from '../scripts/testing/page';
import { startServer, type Colleague, type TestServer } from '../scripts/testing/server';
import { until } from '../scripts/testing/until';
import { openUploads, pick, randomFile, restartUploads } from '../scripts/testing/uploads';

const GROUP = 'g1@group.localhost';
const MEGABYTE = 1_000_000;
/** "npm run prove" sends a large file, which takes minutes. */
const { megabytes, cuts, restarts } = process.env.PROVE
  ? { megabytes: 200, cuts: 10, restarts: 2 }
  : { megabytes: 30, cuts: 2, restarts: 1 };

let browser: Browser;
let server: TestServer;

beforeAll(async () => void ([browser, server] = await Promise.all([launchChromium(), startServer()])));
afterAll(() => Promise.all([browser.close(), server.stop()]));

/** The addresses of all files below a folder that have this name. */
const stored = async (colleague: Colleague, folder: number, name: string): Promise<string[]> => {
  // The same term is the key in the question and in the reply.
  const term = `files(nodeId=${folder},recursive)`;
  const { reply } = await colleague.post('/api/requestItems', { q: JSON.stringify({ [GROUP]: { [term]: 1 } }) });
  return reply.query[GROUP][term].flatMap((object: { name: string; uri: string }) => (object.name === name ? object.uri : []));
};

/**
 * Feeds the digest piece by piece, so the large file is never held whole.
 */
const digestOf = (colleague: Colleague, uri: string) =>
  new Promise<string>((resolve, reject) => {
    const digest = createHash('sha256');
    const options = { headers: { cookie: colleague.cookie() } };
    get(`${server.url}/api/objects/dl/${uri}`, options, (reply) => {
      reply.on('data', (piece) => digest.update(piece)).on('end', () => resolve(digest.digest('hex')));
    }).on('error', reject);
  });

test('a large file arrives whole and once, however often the connection is lost and the app started anew', async () => {
  const sent = randomFile(megabytes);
  const context = await openPhone(browser);
  const page = await openUploads(context, server, 'alice');
  // Slow enough to be broken off on the way.
  await server.control('pace', { milliseconds: 200 });
  const used = [await memory(page)];
  await page.evaluate(([file, group]) => uploads.queue(file, group), [await pick(page, sent.path), GROUP] as const);

  const folder = await page.evaluate((group) => uploads.folderOf(group)!, GROUP);
  const grace = await server.signIn('grace');
  const isThere = async () => (await stored(grace, folder, sent.name)).length > 0;
  // Normally 3 breaks, at 30, 60 and 90 percent, the third being the restart. With PROVE there are
  // 12, from 7 to 90 percent, with restarts at the 6th and 12th.
  const breaks = cuts + restarts;
  for (let number = 1; number <= breaks; number++) {
    const percent = Math.floor((number * 90) / breaks);
    // On a very slow machine it may be there before it could be broken off again.
    await until(async () => (await page.evaluate(() => uploads.progress())) >= percent || (await isThere()));
    used.push(await memory(page));
    if (number % Math.ceil(breaks / restarts) === 0) await restartUploads(page, server);
    else await server.control('cut');
  }
  await server.control('pace', { milliseconds: 0 });
  await until(isThere);
  // The file may be on the server before the page knows it, so the queue has to run empty before
  // memory is measured for the last time.
  await page.waitForFunction(() => !uploads.isWaiting());
  used.push(await memory(page));
  sent.remove();

  const uris = await stored(grace, folder, sent.name);
  // At least one address is certain after the wait above; a second one would mean that a restart
  // had sent the file again as a new one.
  expect([uris.length, await digestOf(grace, uris[0])]).toEqual([1, sent.digest]);
  // Of each broken piece some may come twice.
  const { received } = await server.control('received');
  // One megabyte may be sent again for each break, so 3 MB in the normal run.
  expect(received).toBeLessThanOrEqual(sent.size + breaks * MEGABYTE);
  // The first measurement was taken before the file was picked, and growth is counted from there.
  expect(Math.max(...used) - used[0]).toBeLessThan(50 * MEGABYTE);
}, 1_800_000);
