/*
 * Finds the view that a finger meets by walking the mounted tree from front to back. On the way
 * down the point is turned into each view's own coordinates, less its place and its drawn shift.
 * Children are tried before the view around them, and the first hit ends the search.
 */
import type { Foreign } from '../engine';
import type { Mounted } from './mounted';
import type { View } from './tree';

export interface Point {
  x: number;
  y: number;
}

/**
 * A string is read as a percentage of the side: '50%' of 200 gives 100. A missing value gives 0.
 */
const numberOf = (value: unknown, whole: number) => (typeof value === 'string' ? (parseFloat(value) / 100) * whole : Number(value ?? 0));

/** How far a view is drawn from its place. Turns do not occur where somebody touches. */
export const shiftOf = (transform: Foreign, { width, height }: { width: number; height: number }): Point =>
  (Array.isArray(transform) || transform?.length ? Array.from(transform as Foreign[]) : []).reduce<Point>(
    (sum, step) => ({ x: sum.x + numberOf(step.translateX, width), y: sum.y + numberOf(step.translateY, height) }),
    { x: 0, y: 0 },
  );

const slopOf = ({ props: { hitSlop } }: View) => ({ left: 0, right: 0, top: 0, bottom: 0, ...hitSlop });

/** Which view a finger meets there: TouchTargetHelper.kt. The scrolled distance of each view comes from outside. */
export const targetAt = (
  mounted: Mounted[],
  point: Point,
  scrolled: (view: View) => Point,
  drawn: (view: View) => Foreign,
): View | undefined => {
  for (const { view, box, children } of mounted.toReversed()) {
    const props = drawn(view);
    if (props.display === 'none') continue;
    const shift = shiftOf(props.transform, box);
    const inside = { x: point.x - box.x - shift.x, y: point.y - box.y - shift.y };
    const slop = slopOf(view);
    const isHit =
      inside.x >= -slop.left && inside.x < box.width + slop.right && inside.y >= -slop.top && inside.y < box.height + slop.bottom;
    const mode = props.pointerEvents ?? 'auto';
    // This shuts out the children too, while 'box-none' below rules out only the view itself.
    if (mode === 'none') continue;
    const clips = /hidden|scroll/.test(props.overflow ?? '') || view.kind.includes('ScrollView');
    // Children can reach beyond a box that does not clip, so a miss there still searches them.
    if (mode !== 'box-only' && (isHit || !clips)) {
      const offset = scrolled(view);
      // Scrolled down by 300, a touch 20 below a list's top meets its content at 320.
      const found = targetAt(children, { x: inside.x + offset.x, y: inside.y + offset.y }, scrolled, drawn);
      if (found) return found;
    }
    if (isHit && mode !== 'box-none') return view;
  }
  return undefined;
};
