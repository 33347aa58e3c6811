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

  const empty = await page.evaluate(async () => {
    const canvas = document.createElement('canvas');
    canvas.width = canvas.height = 64;
    const context = canvas.getContext('2d', { willReadFrequently: true })!;
    const names: string[] = [];
    for (const drawing of document.querySelectorAll('svg')) {
      const image = new Image(64, 64);
      image.src = `data:image/svg+xml,${encodeURIComponent(new XMLSerializer().serializeToString(drawing))}`;
      await image.decode();
      context.clearRect(0, 0, 64, 64);
      context.drawImage(image, 0, 0, 64, 64);
      const painted = context.getImageData(0, 0, 64, 64).data.filter((value, n) => n % 4 === 3 && value > 100).length;
      if (painted < 100) names.push(`${drawing.closest('[data-testid]')?.getAttribute('data-testid')}: ${painted}`);
    }
    return { names, count: document.querySelectorAll('svg').length };
  });
  expect(empty.count).toBeGreaterThan(1000);
  expect(empty.names).toEqual([]);
});
