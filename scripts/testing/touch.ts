import type { Locator, Page } from 'playwright-core';

export type Place = { x: number; y: number };

/**
 * Waits until something lies on top at one place of it and takes touches there, which a new screen does only after a moment. Gives that
 * place as one of the page. Without a place its middle is meant.
 */
export const reach = async (target: Locator, place?: Place): Promise<Place> => {
  await target.hover({ position: place });
  const { x, y, width, height } = (await target.boundingBox())!;
  const from = place ?? { x: width / 2, y: height / 2 };
  return { x: x + from.x, y: y + from.y };
};

/** As a glove does: the second tap comes before anything else can. */
export const tapTwice = async (target: Locator) =>
  target.page().evaluate(
    async ({ x, y }) => {
      for (let tap = 0; tap < 2; tap++) {
        document.elementFromPoint(x, y)!.dispatchEvent(new MouseEvent('click', { bubbles: true }));
        await new Promise(requestAnimationFrame);
      }
    },
    await reach(target),
  );

/** Fingers on a page: each time all that touch it. */
export const fingersOn = async (page: Page) => {
  const tools = await page.context().newCDPSession(page);
  return (type: 'touchStart' | 'touchMove' | 'touchEnd', ...places: Place[]) =>
    tools.send('Input.dispatchTouchEvent', { type, touchPoints: places.map((place, id) => ({ ...place, id })) });
};

/** Pulls so far at something, at its middle or another place of it. */
export const drag = async (target: Locator, way: Place, place?: Place) => {
  const { mouse } = target.page();
  const { x, y } = await reach(target, place);
  await mouse.down();
  await mouse.move(x + way.x, y + way.y, { steps: 10 });
  await mouse.up();
};
