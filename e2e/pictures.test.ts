/*
 * Follows pictures and map files from the file chooser through turning, cutting and naming to the
 * server and to a second person's screen. The first test calls the platform's picture functions
 * directly in a bare page; the others go through the whole app in Chromium. Test pictures have
 * four coloured quarters, so a string such as "RG/BW" (upper row, lower row) tells how one was
 * turned or cut. Browser and server serve all tests and only the pages are closed between them, so
 * each test takes file names of its own.
 */
import type { Browser, Page } from 'playwright-core';
import { openApp } from '../scripts/testing/app';
import { closePages, launchChromium } from '../scripts/testing/chromium';
import { openPage } from '../scripts/testing/page';
import { createPicture, readPicture } from '../scripts/testing/pictures';
import { startServer, type TestServer } from '../scripts/testing/server';
import { button, file, hasFetched } from '../scripts/testing/steps';
import { drag } from '../scripts/testing/touch';
import { until } from '../scripts/testing/until';
import type { Redrawing } from '../src/platform/pictureTypes';

let browser: Browser;
let server: TestServer;

beforeAll(async () => void ([browser, server] = await Promise.all([launchChromium(), startServer()])));
afterEach(() => closePages(browser));
afterAll(() => Promise.all([browser.close(), server.stop()]));

const openTab = async (page: Page, name: string, group = 'Alpha Team') => {
  // Only the beginning is fixed, since a name can be followed by more, such as a mark for new
  // content.
  await button(page, new RegExp(`^${group}`)).click();
  await page.getByRole('tab', { name: new RegExp(`^${name}`) }).click();
};
/** Presses a button that asks the device for a file. */
const pick = async (page: Page, name: string, file: { name: string; mimeType: string; buffer: Buffer }) => {
  // The wait has to start together with the click, or the chooser could open before anybody
  // listens.
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), button(page, name).click()]);
  // Safari forgets what the page does not hold, and the file never comes.
  expect(await chooser.element().evaluate((input) => input.isConnected)).toBe(true);
  await chooser.setFiles(file);
};
const photo = (name: string, buffer: Buffer) => ({ name, mimeType: 'image/jpeg', buffer });

test('pictures come out upright, once, however the camera was held, and are cut as they are seen', async () => {
  const page = await browser.newPage();
  await openPage(page, 'e2e/pages/platform.tsx');
  const redraw = async (picture: Buffer, redrawing: Redrawing = {}) => {
    // This function is sent to the page as text and sees nothing of the test around it. Whatever
    // it needs comes in through its one parameter, and bytes travel as strings because only plain
    // values cross over.
    const work = async ({ content, wanted }: { content: string; wanted: Redrawing }) => {
      const { Files, redrawPicture, describePicture } = platform;
      const [from, to] = [`${Files.caches}/a.jpg`, `${Files.caches}/b.jpg`];
      await Files.write(
        from,
        Uint8Array.from(atob(content), (sign) => sign.charCodeAt(0)),
      );
      // The redrawing is awaited as an argument, so the new file exists before its description is
      // added.
      await describePicture(to, await redrawPicture(from, to, wanted), from, { latitude: -53.5, longitude: 10.25 });
      const bytes = await Files.read(to, 0, await Files.size(to));
      return bytes.reduce((text, byte) => text + String.fromCharCode(byte), '');
    };
    // One character stands for one byte, which 'binary' turns back without loss.
    return readPicture(Buffer.from(await page.evaluate(work, { content: picture.toString('base64'), wanted: redrawing }), 'binary'));
  };

  // What the camera writes for a scene that is red and green above blue and white.
  for (const [orientation, written] of ['RG/BW', 'GR/WB', 'WB/GR', 'BW/RG', 'RB/GW', 'GW/RB', 'WG/BR', 'BR/WG'].entries()) {
    // The index runs from 0 to 7 for the EXIF orientations 1 to 8. From 5 on the picture is stored
    // on its side, so 40 by 60 has to come out as 60 by 40.
    const [width, height] = orientation < 4 ? [60, 40] : [40, 60];
    const upright = await redraw(createPicture(written, width, height, orientation + 1));
    expect(upright).toMatchObject({ quarters: 'RG/BW', width: 60, height: 40, orientation: 1, camera: 'Camera' });
    // EXIF keeps an angle as fractions of degrees, minutes and seconds, and its sign as a letter:
    // -53.5 becomes S 53° 30' 0", and 10.25 becomes E 10° 15' 0".
    expect(Object.values(upright.GPS)).toEqual([
      'S',
      [
        [53, 1],
        [30, 1],
        [0, 100],
      ],
      'E',
      [
        [10, 1],
        [15, 1],
        [0, 100],
      ],
    ]);
  }

  // Upright this is "RG/BW" at 60 by 40; a quarter turn clockwise brings the left column to the
  // top, which gives "BR/WG" at 40 by 60.
  const held = createPicture('GW/RB', 40, 60, 6);
  expect(await redraw(held, { turn: 90 })).toMatchObject({ quarters: 'BR/WG', width: 40, height: 60 });
  // The right half of the turned picture, made smaller.
  const crop = { left: 0.5, top: 0, width: 0.5, height: 1 };
  // The cut is measured on the turned picture: half of 40 by 60 is 20 by 60, and a longest side of
  // 30 halves that to 10 by 30.
  expect(await redraw(held, { turn: 90, crop, longest: 30 })).toMatchObject({ quarters: 'RR/GG', width: 10, height: 30 });
});

test('a picture of the device is turned, cut, named and lies where others find it', async () => {
  const [alice, grace] = await Promise.all([openApp(browser, server, 'alice'), openApp(browser, server, 'grace')]);
  await Promise.all([openTab(alice, 'Files'), openTab(grace, 'Files')]);
  await file(alice, 'Plans').click();
  await file(grace, 'Plans').click();
  // Stored as 900 by 1200 with orientation 6, so 1200 by 900 upright and 900 by 1200 again after
  // the turn below.
  await pick(alice, 'Upload', photo('IMG_1.jpg', createPicture('GW/RB', 900, 1200, 6)));

  // Kept from before the turn, to show afterwards that the frame has really moved.
  const corner = await button(alice, 'Top left').boundingBox();
  await button(alice, '90°').click();
  // Upright it is "RG/BW", turned "BR/WG": without its left half "RR/GG" is left.
  const [left, right] = await Promise.all(['Top left', 'Top right'].map((name) => button(alice, name).boundingBox()));
  expect(left).not.toEqual(corner);
  // Half the width of the frame, which takes the left half away and leaves 450 of 900 pixels.
  await drag(button(alice, 'Top left'), { x: (right!.x - left!.x) / 2, y: 0 });

  await button(alice, 'Location Options, Has Location, Mapped').click();
  await alice.getByRole('radio', { name: 'Include Location, Not Mapped' }).click();
  await alice.getByRole('textbox').click();
  await alice.getByRole('textbox').fill('Quay wall.png');
  await button(alice, 'Submit').click();
  // The name typed in ends differently from the file, and the app asks before it changes the
  // format.
  await alice.getByRole('dialog', { name: 'Quay wall.png' }).getByText('from ".jpg" to ".png"').waitFor();
  // Without room for the copy nothing is lost, and one can try again.
  await alice.evaluate(() => {
    const put = IDBObjectStore.prototype.put;
    // Fails once, and only for the store of files: it puts the real method back before it throws,
    // so the second attempt finds room.
    IDBObjectStore.prototype.put = function (value, key) {
      if (this.name !== 'files') return put.call(this, value, key);
      IDBObjectStore.prototype.put = put;
      throw new DOMException('', 'QuotaExceededError');
    };
  });
  await button(alice, 'Confirm').click();
  await alice.getByText('There is no room left on this device.').waitFor();
  await button(alice, 'Submit').click();
  // Listening starts before the press that causes the request.
  const published = alice.waitForResponse(/objects\/publish/);
  await button(alice, 'Confirm').click();

  await file(grace, 'Quay wall.png').waitFor();
  await file(alice, 'Quay wall.png').waitFor();
  const [{ json }] = (await (await published).json()).result2;
  // "Not Mapped" keeps the place with the file: both coordinates are still in the answer.
  expect(json).toMatchObject({ name: 'Quay wall.png', longitude: 9.97, latitude: 53.54 });
  const stored = await grace.request.get(`${server.url}/api/objects/dl/${json.uri}`);
  // A precision of -1 allows a difference of less than 5 pixels, as a drag does not hit the middle
  // exactly.
  expect(readPicture(await stored.body())).toMatchObject({
    quarters: 'RR/GG',
    width: expect.closeTo(450, -1),
    height: 1200,
    orientation: 1,
  });
  // No copy stays on the device.
  await alice.waitForFunction(
    () =>
      new Promise<boolean>((resolve) => {
        indexedDB.open('quelmira-files').onsuccess = ({ target }) => {
          const database = (target as IDBOpenDBRequest).result;
          const keys = database.transaction('files').objectStore('files').getAllKeys();
          keys.onsuccess = () => resolve(!keys.result.some((key) => String(key).endsWith('.jpg') || String(key).endsWith('.png')));
          // Closing waits for the running transaction, so the keys still arrive. This function is
          // run again until it gives true, and would otherwise leave a connection open each time.
          database.close();
        };
      }),
  );
});

test('a map layer is made of a file that can hold one; any other is refused in words', async () => {
  const alice = await openApp(browser, server, 'alice');
  await openTab(alice, 'Files');
  const choose = async (name: string, content: string) => {
    await button(alice, 'Create').click();
    await button(alice, 'Feature Layer').click();
    await pick(alice, 'Confirm', { name, mimeType: '', buffer: Buffer.from(content) });
  };
  await choose('Notes.txt', 'Bring boots');
  await alice.getByText('Unable to import file').waitFor();
  await alice.getByText('.kmz .kml').waitFor();
  await button(alice, 'Close').click();
  // Name and type both promise a JPEG; only the content shows that it is none.
  await pick(alice, 'Upload', photo('Torn.jpg', Buffer.from('Half a picture')));
  await alice.getByText('Unable to import file').waitFor();
  await button(alice, 'Close').click();

  // An empty document is enough: a layer without any feature is accepted.
  await choose('Paths.kml', '<kml xmlns="http://www.opengis.net/kml/2.2"><Document /></kml>');
  await button(alice, 'Submit').click();
  await file(alice, 'Paths.kml').waitFor();
});

test('a photo for a message that was written without a network goes out once, and a refused one says why', async () => {
  const [alice, grace] = await Promise.all([openApp(browser, server, 'alice'), openApp(browser, server, 'grace')]);
  await Promise.all([openTab(alice, 'Messages'), openTab(grace, 'Messages')]);
  await alice.getByRole('textbox').fill('The quay wall');
  await button(alice, 'Attach').click();
  await button(alice, 'Upload File').waitFor();
  // What the next dialog needs must be loaded by now, because the server is out of reach from the
  // next step on.
  await hasFetched(alice, '/FileModal-');
  await server.control('unreachable', { unreachable: true });
  await pick(alice, 'Upload File', photo('Wall.jpg', createPicture('RG/BW', 900, 600)));
  await button(alice, 'Submit').click();
  await button(alice, 'Send').click();
  const row = (page: Page) => page.getByRole('article').filter({ hasText: 'The quay wall' });
  await row(alice).getByText('Upload Pending').waitFor();

  await server.control('unreachable', { unreachable: false });
  await row(grace).getByRole('button', { name: 'Wall.jpg' }).waitFor();
  await row(alice).filter({ hasNotText: 'Upload Pending' }).waitFor();
  // Counted after the pending mark has gone: the message that waited must not stand beside a
  // second one that was sent.
  expect([await row(alice).count(), await row(grace).count()]).toEqual([1, 1]);

  // Until then an upload that fails is tried again by itself.
  await button(alice, /, Connected$/).waitFor();
  // Nothing lifts this refusal later, so the Retry at the end counts on its being used up by then.
  await server.control('spoil', { path: '/api/objects/upload_resumable/', status: 403, reason: 'No photos tonight' });
  await button(alice, 'Attach').click();
  await pick(alice, 'Upload File', photo('Roof.jpg', createPicture('RG/BW', 900, 600)));
  await button(alice, 'Submit').click();
  // Exact, so that a longer text with this word in it does not end the wait.
  await alice.getByText('Error', { exact: true }).waitFor();
  await button(alice, 'Send').click();
  await alice.getByRole('article').getByText('No photos tonight').waitFor();
  await button(alice, 'Retry').click();
  await grace.getByRole('button', { name: 'Roof.jpg' }).waitFor();
});

test('a photo for a whole incident lies among its shared files, and its sender sees it whole', async () => {
  const alice = await openApp(browser, server, 'alice');
  await openTab(alice, 'Messages', 'Harbour Fire');
  await button(alice, 'Attach').click();
  // An older Safari does not tell that nothing was chosen.
  await alice.evaluate(() => Object.defineProperty(navigator, 'userActivation', { value: undefined }));
  // This first chooser gets no answer, and the button must open another one all the same.
  await Promise.all([alice.waitForEvent('filechooser'), button(alice, 'Upload File').click()]);
  await pick(alice, 'Upload File', photo('Smoke.jpg', createPicture('RG/BW', 900, 600)));
  await button(alice, 'Submit').click();
  await alice.getByText('Ready to send').waitFor();
  // On a small phone held across there is still room to write.
  await alice.setViewportSize({ width: 640, height: 360 });
  const box = alice.getByPlaceholder(/^To:/);
  // Rounded to hundreds this means at least 50 and less than 150 pixels; the wait gives the layout
  // time to follow the new size.
  await until(async () => Math.round((await box.boundingBox())!.width / 100) === 1);
  const published = alice.waitForResponse(/objects\/publish/);
  await button(alice, 'Send').click();
  const [{ json }] = (await (await published).json()).result2;
  const bob = await server.signIn('bob');
  // Asks for the very folder the photo was put in, as named by the answer to its publishing.
  const folder = { [`files(nodeId=${json.nodes[0].parentNodeId},recursive)`]: 1 };
  const { reply } = await bob.post('/api/requestItems', { q: JSON.stringify({ 'i1@incident.localhost': folder }) });
  // A file that was there before: finding it beside the photo shows that this is the folder of the
  // shared files.
  expect(JSON.stringify(reply)).toContain('Briefing.pdf');
  await button(alice, 'Smoke.jpg').waitFor();
  // The newest message must have its picture and end above the text field, so nothing of its lower
  // part is covered.
  await alice.waitForFunction(() => {
    const row = document.querySelector('[role=article]:last-child')!;
    return row.querySelector('img') && row.getBoundingClientRect().bottom < document.querySelector('textarea')!.getBoundingClientRect().top;
  });
});

test('the screen goes on while a picture of 50 megapixels is made ready', async () => {
  const alice = await openApp(browser, server, 'alice');
  await openTab(alice, 'Files');
  const large = await alice.evaluate(async () => {
    // 8660 × 5774 is 50,002,840 pixels. The picture is drawn in the page and handed over as a
    // string with one character per byte.
    const canvas = new OffscreenCanvas(8660, 5774);
    canvas.getContext('2d')!.fillRect(0, 0, 4000, 4000);
    const bytes = new Uint8Array(await (await canvas.convertToBlob({ type: 'image/jpeg' })).arrayBuffer());
    return bytes.reduce((text, byte) => text + String.fromCharCode(byte), '');
  });
  await alice.evaluate(() => {
    const pauses: number[] = [];
    let last = performance.now();
    // Notes the time between two frames. Work that blocks the page's main thread delays the next
    // frame and shows up as one long pause.
    const look = (now: number) => {
      pauses.push(now - last);
      last = now;
      requestAnimationFrame(look);
    };
    requestAnimationFrame(look);
    // The list goes on the global object, where a later `evaluate` can find it.
    Object.assign(globalThis, { pauses });
  });
  await pick(alice, 'Upload', photo('Panorama.jpg', Buffer.from(large, 'binary')));
  await button(alice, '90°').click();
  await button(alice, 'Submit').click();
  await alice.getByRole('tablist').waitFor();
  // The longest pause must stay under a quarter of the whole time: if all frames together took 8
  // seconds, none may have waited 2.
  const pauses = await alice.evaluate(() => (globalThis as unknown as { pauses: number[] }).pauses);
  // On a busy machine everything takes longer, one pause and the whole.
  expect(Math.max(...pauses)).toBeLessThan(pauses.reduce((sum, pause) => sum + pause) / 4);
  await file(alice, 'Panorama.jpg').waitFor();
});
