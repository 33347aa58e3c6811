/*
 * Measures the longest block of the page while the groups tab opens. Each run first goes to the
 * archive, outside the measured part, and ends when the first options button is visible.
 */
import { againstYardstick, longestBlock, type ScreenMeasurement } from '../chromium';

/** The tab that everybody comes back to, with 300 groups in it. */
export const measure: ScreenMeasurement = async ({ signIn }) => {
  const page = await signIn();
  const open = async () => {
    await page.getByRole('tab', { name: 'Archive' }).click();
    return longestBlock(page, async () => {
      await page.getByRole('tab', { name: 'Groups and Incidents' }).click();
      await page
        .getByRole('button', { name: /^Options, / })
        .first()
        .waitFor();
    });
  };
  return [await againstYardstick(page, 'The longest block when the groups tab opens', 1.5, open)];
};
