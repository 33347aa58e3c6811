/*
 * Draws an item's box and handles, and turns a finger's way across the screen into a changed item.
 * Painting and grabbing take box and places from the same helpers, so a handle is hit where it is
 * seen. The changes that `moveBy` and `grab` give remember where the finger began, and cover the
 * whole way from there. So they must get the item as it was at the start: fed with its own last
 * result, a change would add the same way twice.
 */
import { LayerConfig } from '../../src/data/drawings/layers';
import type { Position } from '../../src/data/drawings/pageContract';
import type { Frame } from './frame';
import { extentOf, reshape, type Item } from './items';
import type { Brush } from './paintDrawing';

const CAPABILITIES = LayerConfig.TRANSFORM_CAPABILITIES_WHITELIST;
/** A thumb in a glove hits this. */
const REACH = 26;
const HANDLE = 9;
const LEAST_BOX = 56;
const STALK = 44;
/** Up there the app has its own buttons, which take the finger. */
const COVERED = 56;

export const isMovable = ({ type, layer, properties }: Item) =>
  LayerConfig.INTERNAL_MOVEABLE_LAYERS.has(layer.type) &&
  LayerConfig.INTERNAL_MOVABLE_FEATURES.has(type) &&
  !properties.lock &&
  !!properties.selectable;

type Box = { left: number; top: number; right: number; bottom: number };

/** What encloses it on the screen, with room for fingers between the handles. */
const boxOf = (frame: Frame, { parts }: Item): Box => {
  const [x1, y1, x2, y2] = extentOf([parts.flat().map(frame.toPixel)]);
  const around = (least: number, most: number) => {
    // A side of 20 lacks 36, so 18 go to each end; a single point gets a box of 56 by 56 around
    // it.
    const missing = Math.max(0, LEAST_BOX - (most - least)) / 2;
    return [least - missing, most + missing];
  };
  const [[left, right], [top, bottom]] = [around(x1, x2), around(y1, y2)];
  return { left, top, right, bottom };
};

/** Where a handle stands on the box, and which sides it pulls along. */
type Handle = { x: 0 | 0.5 | 1; y: 0 | 0.5 | 1; turns?: true };

const CORNERS: Handle[] = [{ x: 0, y: 0 }, { x: 1, y: 0 }, { x: 1, y: 1 }, { x: 0, y: 1 }]; // prettier-ignore
const EDGES: Handle[] = [{ x: 0.5, y: 0 }, { x: 1, y: 0.5 }, { x: 0.5, y: 1 }, { x: 0, y: 0.5 }]; // prettier-ignore
const TURN: Handle = { x: 0.5, y: 0, turns: true };

const handlesOf = ({ type }: Item) => [
  ...(CAPABILITIES.scale.has(type) ? CORNERS : []),
  ...(CAPABILITIES.stretch.has(type) ? EDGES : []),
  ...(CAPABILITIES.rotate.has(type) ? [TURN] : []),
];

const placeOf = ({ left, top, right, bottom }: Box, { x, y, turns }: Handle): Position => {
  // With the top at 90 the stalk would end at 46, which is covered, so the handle goes below the
  // box; with the top at 100 it ends at 56 and stays above.
  const turner = top - STALK < COVERED ? bottom + STALK : top - STALK;
  return [left + (right - left) * x, turns ? turner : top + (bottom - top) * y];
};

export const paintHandles = (brush: Brush, item: Item) => {
  const { context, frame } = brush;
  const box = boxOf(frame, item);
  context.strokeStyle = '#ffffff';
  context.lineWidth = 1.5;
  context.setLineDash([6, 4]);
  context.strokeRect(box.left, box.top, box.right - box.left, box.bottom - box.top);
  // The dashes stay set on the context, and would break up the rims of the handles.
  context.setLineDash([]);
  for (const handle of handlesOf(item)) {
    context.beginPath();
    context.arc(...placeOf(box, handle), HANDLE, 0, 2 * Math.PI);
    context.fillStyle = handle.turns ? '#45ff00' : '#ffffff';
    context.fill();
    context.strokeStyle = '#000006';
    context.lineWidth = 2;
    context.stroke();
  }
};

type Change = (frame: Frame, item: Item, to: Position) => Item;

const moved = (frame: Frame, item: Item, change: (pixel: Position) => Position) =>
  reshape(
    item,
    item.parts.map((part) => part.map((point) => frame.toPoint(change(frame.toPixel(point))))),
  );

export const moveBy =
  ([fromX, fromY]: Position): Change =>
  (frame, item, [toX, toY]) =>
    moved(frame, item, ([x, y]) => [x + toX - fromX, y + toY - fromY]);

/** What the finger does that has come down here; nothing when it has missed all handles. */
export const grab = (frame: Frame, item: Item, [x, y]: Position): Change | undefined => {
  const box = boxOf(frame, item);
  const gap = (handle: Handle) => Math.hypot(placeOf(box, handle)[0] - x, placeOf(box, handle)[1] - y);
  // In a small box the reaches overlap: at 56, an edge's handle is 28 from its corners. So the
  // nearest one counts, not the first within reach.
  const handle = handlesOf(item).sort((a, b) => gap(a) - gap(b))[0];
  if (!handle || gap(handle) > REACH) return undefined;
  const [middleX, middleY] = [(box.left + box.right) / 2, (box.top + box.bottom) / 2];

  if (handle.turns) {
    const begin = Math.atan2(y - middleY, x - middleX);
    return (_, given, [toX, toY]) => {
      const angle = Math.atan2(toY - middleY, toX - middleX) - begin;
      const { properties, parts } = given;
      // A single point lies in the middle of its box and would turn on the spot, so its angle is
      // added to a property instead, in radians.
      if (parts[0].length === 1) return { ...given, properties: { ...properties, rotation: (properties.rotation ?? 0) + angle } };
      const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
      return moved(frame, given, ([a, b]) => [
        middleX + (a - middleX) * cos - (b - middleY) * sin,
        middleY + (a - middleX) * sin + (b - middleY) * cos,
      ]);
    };
  }
  // The opposite side stays where it is.
  const [fixedX, fixedY] = placeOf(box, { x: (1 - handle.x) as Handle['x'], y: (1 - handle.y) as Handle['y'] });
  // With the fixed side at 100 and the start at 200, a finger at 250 gives 1.5. Distances have no
  // sign, so crossing the fixed side enlarges again and does not mirror. The 0.05 keeps the item
  // from shrinking to nothing, the 1 keeps from dividing by zero.
  const factor = (to: number, from: number, fixed: number) => Math.max(0.05, Math.abs(to - fixed) / Math.max(1, Math.abs(from - fixed)));
  return (_, given, [toX, toY]) => {
    const [across, down] = [factor(toX, x, fixedX), factor(toY, y, fixedY)];
    // A corner takes the larger factor for both directions, which keeps the proportions; an edge
    // leaves the other direction at 1.
    const both = handle.x !== 0.5 && handle.y !== 0.5 ? Math.max(across, down) : undefined;
    const [scaleX, scaleY] = [both ?? (handle.x === 0.5 ? 1 : across), both ?? (handle.y === 0.5 ? 1 : down)];
    return moved(frame, given, ([a, b]) => [fixedX + (a - fixedX) * scaleX, fixedY + (b - fixedY) * scaleY]);
  };
};
