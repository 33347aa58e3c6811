/*
 * Adds up the boxes from a view to its root to say where it lies in the window. `propsOf` decides
 * whose transforms count: the app's by default, or those of the system's movements.
 */
import type { Layout } from './layout';
import { shiftOf, type Point } from './touch';
import type { View } from './tree';

/** Where views lie in the window: as the app measures them, which knows nothing of what the system moves by itself, or as they are drawn. */
export const createPlaces = (
  layout: Layout,
  parentOf: (view: View) => View | undefined,
  scrolled: (view: View) => Point,
  propsOf = ({ props }: View) => props,
) => {
  // A view without a box counts as empty, at its parent's start. In a parent at 100 that is
  // scrolled by 30, a child at 50 lies at 100 + 50 - 30 = 120.
  const inWindow = (view: View): Point & { width: number; height: number } => {
    const box = layout.boxOf(view) ?? { x: 0, y: 0, width: 0, height: 0 };
    const parent = parentOf(view);
    const start = parent ? inWindow(parent) : { x: 0, y: 0 };
    const [offset, shift] = [parent ? scrolled(parent) : { x: 0, y: 0 }, shiftOf(propsOf(view).transform, box)];
    return { ...box, x: start.x + box.x + shift.x - offset.x, y: start.y + box.y + shift.y - offset.y };
  };
  const list = ({ x, y, width, height }: ReturnType<typeof inWindow>) => [x, y, width, height];
  return {
    inWindow,
    // The first two numbers are the place in the parent, without transform or scrolling; the last
    // two include both.
    measure: (view: View) => {
      const { x, y, width, height } = inWindow(view);
      const own = layout.boxOf(view);
      return [own?.x ?? 0, own?.y ?? 0, width, height, x, y];
    },
    measureInWindow: (view: View) => list(inWindow(view)),
    measureLayout: (view: View, ancestor: View) => {
      const [box, start] = [inWindow(view), inWindow(ancestor)];
      return list({ ...box, x: box.x - start.x, y: box.y - start.y });
    },
  };
};
