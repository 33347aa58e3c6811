import { createHash, randomFillSync } from 'node:crypto';
import { closeSync, mkdtempSync, openSync, rmSync, writeSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { BrowserContext, Page } from 'playwright-core';
import { mainScreen, signIn } from './app';
import { bundlePage } from './page';
import type { TestServer } from './server';

const MEGABYTE = 1_000_000;

/** A file that nothing makes smaller on its way. */
export const randomFile = (megabytes: number) => {
  const folder = mkdtempSync(join(tmpdir(), 'quelmira-'));
  const path = join(folder, 'film.bin');
  const digest = createHash('sha256');
  const file = openSync(path, 'w');
  for (let count = 0; count < megabytes; count++) {
    const piece = randomFillSync(Buffer.alloc(MEGABYTE));
    digest.update(piece);
    writeSync(file, piece);
  }
  closeSync(file);
  return {
    path,
    name: 'film.bin',
    size: megabytes * MEGABYTE,
    digest: digest.digest('hex'),
    remove: () => rmSync(folder, { recursive: true }),
  };
};

/** The app's page comes from here only while it starts: nothing may stand between its uploads and the server. */
const startWith = async (context: BrowserContext, { url }: TestServer, open: () => Promise<Page>) => {
  const body = await bundlePage('e2e/pages/uploads.tsx');
  const isApp = ({ origin, pathname }: URL) => origin === url && /^\/(app)?$/.test(pathname);
  await context.route(isApp, (route) => route.fulfill({ contentType: 'text/html', body }));
  const page = await open();
  await mainScreen(page);
  await context.unroute(isApp);
  return page;
};

/** Signs somebody in to the app, in which `uploads` sends files without the screens that pick them. */
export const openUploads = (context: BrowserContext, server: TestServer, username: string) =>
  startWith(context, server, () => signIn(context, server, username));

/** The app's process ends, and it starts again. */
export const restartUploads = (page: Page, server: TestServer) =>
  startWith(page.context(), server, async () => {
    await page.reload();
    return page;
  });

/** As somebody picks it. */
export const pick = async (page: Page, path: string) => {
  const input = await page.evaluateHandle(() => Object.assign(document.createElement('input'), { type: 'file' }));
  await input.setInputFiles(path);
  return input.evaluateHandle((element) => element.files![0]);
};
