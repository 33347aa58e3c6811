/*
 * Renders the page of icons, keeps a picture of it and then paints each icon alone on a small
 * canvas to count its visible pixels. The names of blank icons come back from the browser, so a
 * failure tells which they are.
 */
import type { Browser } from 'playwright-core';
import { launchChromium } from '../scripts/testing/chromium';
import { openPage } from '../scripts/testing/page';

let browser: Browser;
beforeAll(async () => void (browser = await launchChromium()));
afterAll(() => browser.close());

test('every icon draws something', async () => {
  const page = await browser.newPage({ viewport: { width: 1450, height: 8000 } });
  await openPage(page, 'e2e/pages/icons.tsx');
  await page.locator('svg').first().waitFor();
  await page.screenshot({ path: 'e2e/pictures/icons.png' });

  const { names, empty } = await page.evaluate(async () => {
    const side = 64;
    const canvas = document.createElement('canvas');
    canvas.width = canvas.height = side;
    const context = canvas.getContext('2d', { willReadFrequently: true })!;

    const isEmpty = async (drawing: SVGElement | null) => {
      if (!drawing) return true;
      const image = new Image(side, side);
      image.src = `data:image/svg+xml,${encodeURIComponent(new XMLSerializer().serializeToString(drawing))}`;
      await image.decode();
      // The parallel calls share this canvas. There is no await from here to the reading of the
      // pixels, so no other icon can paint in between.
      context.clearRect(0, 0, side, side);
      context.drawImage(image, 0, 0, side, side);
      const { data } = context.getImageData(0, 0, side, side);
      // Each pixel has four bytes, the fourth being its opacity. Fewer than 100 clearly opaque
      // pixels out of 64 × 64 = 4096 count as nothing drawn.
      return data.filter((value, n) => n % 4 === 3 && value > 100).length < 100;
    };

    const cells = [...document.querySelectorAll('[data-testid^="icon "]')];
    const found = await Promise.all(
      cells.map(async (cell) => [cell.getAttribute('data-testid'), await isEmpty(cell.querySelector('svg'))]),
    );
    return { names: new Set(found.map(([name]) => name)).size, empty: found.filter(([, nothing]) => nothing).map(([name]) => name) };
  });
  expect(empty).toEqual([]);
  // Without this, a page with no icons would pass, as it has no empty ones either.
  expect(names).toBeGreaterThan(250);
});
