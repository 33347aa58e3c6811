import { mainScreen, openLogin, openPhone } from '../../testing/app';
import { againstYardstick, longestBlock, slowDown, type ScreenMeasurement } from '../chromium';

/** From the press on the button to the list of all groups, with everything that a log-in loads. */
export const measure: ScreenMeasurement = async ({ browser, server, signIn }) => {
  const yardstick = await signIn();
  const logIn = async () => {
    const context = await openPhone(browser);
    const { page, button } = await openLogin(context, server, 'bob');
    // Until somebody has found the button, the rest of the app has come.
    await page.waitForLoadState('networkidle');
    await slowDown(page);
    const block = await longestBlock(page, async () => {
      await button.click();
      await mainScreen(page);
    });
    await context.close();
    return block;
  };
  return [await againstYardstick(yardstick, 'The longest block while somebody signs in', 1, logIn)];
};
