/*
 * Stores files through the app and opens them in its viewers: broken, lost, oddly named, very long
 * and lacking fonts. All tests but the last share one phone and one page, so each begins where the
 * one before ended, first in the files and later in the messages of the group. The character maps
 * for documents are blocked from the start until one test releases them. The last test opens a
 * phone of its own, from which newer browser functions are removed.
 */
import { encode } from 'jpeg-js';
import { randomFillSync } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { PDFDocument, PDFName, PDFString } from 'pdf-lib';
import type { Browser, BrowserContext, Page } from 'playwright-core';
import { mainScreen, openPhone, signIn } from '../scripts/testing/app';
import { launchChromium } from '../scripts/testing/chromium';
import { startServer, type TestServer } from '../scripts/testing/server';
import { openUploads } from '../scripts/testing/uploads';
import { press } from '../scripts/testing/steps';
import { until } from '../scripts/testing/until';

const GROUP = 'g1@group.localhost';

let browser: Browser;
let server: TestServer;
let phone: BrowserContext;
let page: Page;

const CHARACTER_MAPS = '**/pages/characterMaps.json';

beforeAll(async () => {
  [browser, server] = await Promise.all([launchChromium(), startServer()]);
  phone = await openPhone(browser);
  // Has to be in place before a document is opened, or the maps could be loaded already when the
  // test of unreadable letters begins.
  await phone.route(CHARACTER_MAPS, (route) => route.abort());
  page = await openUploads(phone, server, 'alice');
  await press(page, 'Alpha Team');
  await page.getByRole('tab', { name: /^Files/ }).click();
});
afterAll(() => Promise.all([browser.close(), server.stop()]));

/**
 * Expects the page to have the global "uploads". The content travels as base64 text because bytes
 * have to reach the page as a plain argument, and becomes a file again there. It returns once the
 * file is published, so it can be opened at once.
 */
const store = async (name: string, type: string, content: Buffer | string) => {
  const send = ([label, kind, base64, group]: string[]) => {
    const bytes = Uint8Array.from(atob(base64), (letter) => letter.charCodeAt(0));
    return uploads.queue(new File([bytes], label, { type: kind }), group);
  };
  await page.evaluate(send, [name, type, Buffer.from(content).toString('base64'), GROUP]);
  await page.waitForFunction((label) => uploads.isPublished(label), name);
};
/**
 * The name becomes a pattern for the beginning of the label, so callers must escape parentheses
 * and the like.
 */
const open = (name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) }).click();

test('a file that cannot be shown says so, and why when that is known', async () => {
  // The type promises a PDF but the content is plain text, so the failure arises in the viewer and
  // not in the transfer.
  await store('A torn plan.pdf', 'application/pdf', 'no plan');
  await open('A torn plan.pdf');
  await page.getByRole('alert').getByText('Unable to display pdf').waitFor();
  await press(page, 'Back');

  await store('A strange film.mp4', 'video/mp4', 'no film');
  await open('A strange film.mp4');
  await page.getByRole('alert').getByText('Unable to display video').waitFor();
  await press(page, 'Back');

  await server.control('spoil', { path: '/api/objects/dl/f/plan.pdf', status: 404, reason: 'This file has been deleted' });
  await open('Shift handbook.pdf');
  await page.getByRole('alert').getByText('This file has been deleted').waitFor();
  await press(page, 'Back');
});

test('an image on which people draw is asked for again when a request for it was lost', async () => {
  const path = '/api/objects/dl/f/quay.png';
  await server.control('spoil', { path, status: 0 });
  // The wait begins before the image is opened, so that no reply is missed. The lost request does
  // not satisfy it; a good reply to a later one does.
  const come = page.waitForResponse((reply) => reply.url().endsWith(path) && reply.ok());
  await open('Quay.png');
  await come;
  await press(page, 'Back');
});

test('the name of an image leaves room for the way back, however long it is', async () => {
  const name = 'Harbour basin with all hydrants and water mains.png';
  await store(name, 'image/png', await readFile('server/files/f/quay.png'));
  await open(name);
  // This is the actual check: Back must still be there to press beside the long name.
  await press(page, 'Back');
});

test('what is saved, or opened with another program, is called as in the app and ends as what it is', async () => {
  // Waits for the download before starting it, as the event could otherwise pass unnoticed. The
  // first four bytes are read as latin1, which keeps each byte as one character, to tell the real
  // format.
  const saved = async (start: () => Promise<void>) => {
    const [download] = await Promise.all([page.waitForEvent('download'), start()]);
    return [download.suggestedFilename(), (await readFile(await download.path())).toString('latin1', 0, 4)];
  };
  await store('Shift (night), 24.12.odt', 'application/vnd.oasis.opendocument.text', 'text');
  expect(await saved(() => open('Shift \\(night\\), 24.12.odt'))).toEqual(['Shift (night), 24.12.odt', 'text']);
  const choose = (...names: string[]) => press(page, ...names.map((name) => new RegExp(`^${name}`)));
  // A zip archive begins with these four bytes.
  expect(await saved(() => choose('Options, Plans', 'Download'))).toEqual(['Plans.zip', 'PK\x03\x04']);
  const [name, beginning] = await saved(() => choose('Options, Quay.png', 'Download', 'Base Image'));
  // The name begins with a date of ten characters, which is cut off so that the test holds on any
  // day: "2027-01-01_Quay.png" leaves "_Quay.png". The beginning is the PNG signature.
  expect([name.slice('2027-01-01'.length), beginning]).toEqual(['_Quay.png', '\x89PNG']);
});

/** It brings no letters of its own, and counts on its reader to know which ones it means. */
const chineseDocument = async (text: string) => {
  const document = await PDFDocument.create();
  const { context } = document;
  const make = (record: Record<string, any>) => context.register(context.obj(record));
  const shared = { Type: 'Font', BaseFont: 'STSong-Light' };
  // The descriptor names no font file, so a reader must find the shapes of the letters elsewhere.
  const letters = make({
    ...shared,
    Subtype: 'CIDFontType0',
    CIDSystemInfo: { Registry: PDFString.of('Adobe'), Ordering: PDFString.of('GB1'), Supplement: 0 },
    FontDescriptor: { Type: 'FontDescriptor', Flags: 4 },
  });
  // A predefined encoding, given by name alone. The reader needs its own character map to get from
  // codes to letters, and that is what the blocked request withholds.
  const font = make({ ...shared, Subtype: 'Type0', Encoding: 'UniGB-UTF16-H', DescendantFonts: [letters] });
  // The encoding expects the high byte first, while Node writes the low one first, hence the swap:
  // 消 is U+6D88, written as 88 6d and turned into 6d88.
  const codes = Buffer.from(text, 'utf16le').swap16().toString('hex');
  const page = document.addPage([300, 200]);
  page.node.setFontDictionary(PDFName.of('F'), font);
  page.node.addContentStream(context.register(context.flateStream(`BT /F 24 Tf 20 100 Td <${codes}> Tj ET`)));
  return Buffer.from(await document.save());
};

test('a document whose letters cannot be read says so, and shows them as soon as they can be', async () => {
  await store('A Chinese plan.pdf', 'application/pdf', await chineseDocument('消防计划'));
  await open('A Chinese plan.pdf');
  const failure = page.getByRole('alert').getByText('Unable to display pdf');
  await failure.waitFor();
  await phone.unroute(CHARACTER_MAPS);
  // Zooming makes the viewer try again, now that the maps can be loaded. The document is not
  // opened anew.
  await press(page, 'Zoom in');
  await page.frameLocator('iframe').getByRole('img', { name: '消防计划' }).waitFor();
  await failure.waitFor({ state: 'hidden' });
  await press(page, 'Back');
});

const PAGES = 300;
/** Each page has a picture of its own. */
const longDocument = async () => {
  const [width, height] = [500, 700];
  // Random pixels hardly compress, which keeps each picture large.
  const { data } = encode({ width, height, data: randomFillSync(Buffer.alloc(width * height * 4)) }, 5);
  const document = await PDFDocument.create();
  for (let number = 1; number <= PAGES; number++) {
    const sheet = document.addPage([width, height]);
    // Embedding inside the loop puts the picture into the file 300 times. Embedded once, it would
    // be shared by all pages, and the file would be too small for the limits on bytes read to mean
    // much.
    sheet.drawImage(await document.embedJpg(data), { x: 0, y: 0, width, height });
    sheet.drawText(`Sheet ${number}`, { x: 50, y: 500, size: 40 });
  }
  return Buffer.from(await document.save());
};

test('a long document shows its first page before the others are read, and the last without those between', async () => {
  const content = await longDocument();
  await store('A long document.pdf', 'application/pdf', content);
  await page.evaluate(() => {
    const slice = Blob.prototype.slice;
    const reading = Object.assign(globalThis, { bytesRead: 0 });
    // Counts the bytes asked for from any blob in the main window; the iframe has a prototype of
    // its own. It stays in place for the tests that follow on this page.
    Blob.prototype.slice = function (this: Blob, start = 0, end = this.size) {
      reading.bytesRead += end - start;
      return slice.call(this, start, end);
    };
  });
  await open('A long document.pdf');
  // The name must match exactly, as "Sheet 1" is also the beginning of "Sheet 10".
  const sheet = (number: number) =>
    page
      .frameLocator('iframe')
      .getByRole('img', { name: `Sheet ${number}`, exact: true })
      .waitFor();
  await sheet(1);
  const bytesRead = () => page.evaluate(() => (globalThis as unknown as { bytesRead: number }).bytesRead);
  expect(await bytesRead()).toBeLessThan(content.length / 10);

  await press(page, 'Next');
  await sheet(2);
  await press(page, 'Go to last page');
  await sheet(PAGES);
  // The counter is not reset, so this fifth includes what the first page took. Reading the pages
  // in between would go far beyond it.
  expect(await bytesRead()).toBeLessThan(content.length / 5);
});

test('a sound of the conversation that cannot be loaded has room for the whole reason', async () => {
  // The long document is still open from the test before.
  await press(page, 'Back');
  await page.getByRole('tab', { name: /^Messages/ }).click();
  const reason = 'Siren.wav has been moved by the station, and can be had again after the inspection of its machines';
  await server.control('spoil', { path: '/api/objects/dl/f/siren.wav', status: 404, reason });
  await press(page, 'Play Preview, Siren.wav');
  const alert = page.getByRole('alert').filter({ hasText: reason });
  // A message too tall for its place would stick out above its parent, and its first lines would
  // be lost.
  const isWhole = (shown: HTMLElement) => shown.getBoundingClientRect().top >= shown.parentElement!.getBoundingClientRect().top;
  expect(await alert.evaluate(isWhole)).toBe(true);
});

test('a film of the conversation that could not be loaded plays after the next press', async () => {
  await server.control('spoil', { path: '/api/objects/dl/f/ferry.webm', status: 503 });
  await press(page, 'Play Preview, Ferry.webm');
  await page.getByRole('alert').getByText('Unable to display video').waitFor();
  await press(page, 'Play Preview, Ferry.webm');
  // Without a video the value is not a number and the comparison is false, so the wait goes on
  // until a film really plays.
  await page.waitForFunction(() => Number(document.querySelector('video')?.currentTime) > 0);
});

test('a report that was opened in the conversation takes a picture that its group has stored', async () => {
  await press(page, 'Attach', 'Select QM Object', 'Reports', 'Pump 3', 'Send', /^Pump 3/, 'Edit');
  const form = page.frameLocator('iframe');
  await form.getByRole('button', { name: 'Add a photo' }).press('Enter');
  await press(page, 'Select QM Object', 'Quay.png');
  // The picture counts as taken once its figure is no longer marked as loading.
  await form.locator('figure:not(.loading) img').waitFor();
});

/** What the web views of older phones lack, which get no updates. */
const FORGET = `
  for (const { prototype } of [Array, String, Object.getPrototypeOf(Uint8Array)])
    for (const name of ['at', 'findLast', 'findLastIndex', 'replaceAll', 'toReversed', 'toSorted', 'toSpliced']) delete prototype[name];
  for (const name of ['groupBy', 'hasOwn']) delete Object[name];
  delete Crypto.prototype.randomUUID;
  delete globalThis.Element?.prototype.replaceChildren;
  delete globalThis.Document?.prototype.timeline;
`;

test('on a phone without updates the map, an image and a document are shown as on any other', async () => {
  const older = await openPhone(browser);
  const errors: string[] = [];
  older.on('weberror', (failure) => errors.push(String(failure.error())));
  // Puts the deletions in front of each script below "pages", so they run before its own code.
  // They ask for Element and Document with "?." because a worker has neither.
  await older.route(/\/pages\/\w+\.js$/, async (route) => {
    const response = await route.fetch();
    await route.fulfill({ response, body: FORGET + (await response.text()) });
  });
  const bob = await signIn(older, server, 'bob');
  await mainScreen(bob);
  await press(bob, 'Alpha Team');
  const frame = bob.frameLocator('iframe');
  /** At 0 lies the map or the image, and at 1 what people have drawn. */
  const painted = (layer: number) => {
    // An untouched canvas consists of zeros, so a single other byte shows that something was
    // drawn.
    const hasColour = (canvas: HTMLCanvasElement) =>
      canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height).data.some(Boolean);
    return until(() => frame.locator('#ol canvas').nth(layer).evaluate(hasColour));
  };
  await bob.getByRole('tab', { name: /^Map/ }).click();
  await painted(0);
  await painted(1);
  await bob.getByRole('tab', { name: /^Files/ }).click();
  await press(bob, 'Quay.png');
  await painted(0);
  await press(bob, 'Back', 'Shift handbook.pdf');
  const sheet = frame.getByRole('img', { name: /^Warehouse 12/ });
  await sheet.waitFor();
  // The script of a department's form may go through a list like this.
  const foreign = () => {
    const names: string[] = [];
    for (const name in []) names.push(name);
    return names;
  };
  expect([await sheet.evaluate(foreign), errors]).toEqual([[], []]);
});
