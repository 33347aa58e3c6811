import type { Browser } from 'playwright-core';
import { launchChromium } from '../scripts/testing/chromium';
import { openPage } from '../scripts/testing/page';
import { createPicture, readPicture } from '../scripts/testing/pictures';
import type { Redrawing } from '../src/platform/pictureTypes';

let browser: Browser;

beforeAll(async () => void (browser = await launchChromium()));
afterAll(() => browser.close());

test('pictures come out upright, once, however the camera was held, and are cut as they are seen', async () => {
  const page = await browser.newPage();
  await openPage(page, 'e2e/pages/platform.tsx');
  const redraw = async (picture: Buffer, redrawing: Redrawing = {}) => {
    const work = async ({ content, wanted }: { content: string; wanted: Redrawing }) => {
      const { Files, redrawPicture, describePicture } = platform;
      const [from, to] = [`${Files.caches}/a.jpg`, `${Files.caches}/b.jpg`];
      await Files.write(
        from,
        Uint8Array.from(atob(content), (sign) => sign.charCodeAt(0)),
      );
      await describePicture(to, await redrawPicture(from, to, wanted), from, { latitude: -53.5, longitude: 10.25 });
      const bytes = await Files.read(to, 0, await Files.size(to));
      return bytes.reduce((text, byte) => text + String.fromCharCode(byte), '');
    };
    return readPicture(Buffer.from(await page.evaluate(work, { content: picture.toString('base64'), wanted: redrawing }), 'binary'));
  };

  // What the camera writes for a scene that is red and green above blue and white.
  for (const [orientation, written] of ['RG/BW', 'GR/WB', 'WB/GR', 'BW/RG', 'RB/GW', 'GW/RB', 'WG/BR', 'BR/WG'].entries()) {
    const [width, height] = orientation < 4 ? [60, 40] : [40, 60];
    const upright = await redraw(createPicture(written, width, height, orientation + 1));
    expect(upright).toMatchObject({ quarters: 'RG/BW', width: 60, height: 40, orientation: 1, camera: 'Camera' });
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

  const held = createPicture('GW/RB', 40, 60, 6);
  expect(await redraw(held, { turn: 90 })).toMatchObject({ quarters: 'BR/WG', width: 40, height: 60 });
  // The right half of the turned picture, made smaller.
  const crop = { left: 0.5, top: 0, width: 0.5, height: 1 };
  expect(await redraw(held, { turn: 90, crop, longest: 30 })).toMatchObject({ quarters: 'RR/GG', width: 10, height: 30 });
  await page.close();
});
