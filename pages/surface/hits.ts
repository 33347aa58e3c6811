/*
 * Finds what a finger touches. `itemsAt` takes clusters near the pixel first, then tests the
 * remaining selectable items one by one. Pins and writings keep their size on the screen and are
 * measured in pixels; everything else is measured in surface units, with the finger's reach
 * converted by the resolution.
 */
import { WRITINGS } from '../../src/data/drawings/kinds';
import type { Position } from '../../src/data/drawings/pageContract';
import { angleOf, type Frame } from './frame';
import { isArea, isPin, lineWidthOf, PIN_SIZE, textOf, textSizeOf, type Item } from './items';
import type { Cluster } from './paintScene';

/** From the finger's middle to what it still touches, in pixels. */
const REACH = 22;

/**
 * The nearest point is kept between both ends. For two equal ends `|| 1` avoids 0 / 0, which
 * leaves the distance to that point.
 */
const gapToLine = ([x, y]: Position, [a, b]: Position, [c, d]: Position) => {
  const along = ((x - a) * (c - a) + (y - b) * (d - b)) / ((c - a) ** 2 + (d - b) ** 2 || 1);
  const part = Math.min(1, Math.max(0, along));
  return Math.hypot(x - a - part * (c - a), y - b - part * (d - b));
};

/**
 * Each edge crossed to the right of the point flips the answer, so a ring within a ring is a hole.
 * `at(-1)` joins the first position to the last, closed or not.
 */
const isInside = ([x, y]: Position, parts: Position[][]) => {
  let inside = false;
  for (const ring of parts) {
    ring.forEach(([a, b], index) => {
      const [c, d] = ring.at(index - 1)!;
      if (b > y !== d > y && x < ((c - a) * (y - b)) / (d - b) + a) inside = !inside;
    });
  }
  return inside;
};

const isHit = (frame: Frame, pixel: Position, item: Item) => {
  if (isPin(item)) {
    const [x, y] = frame.toPixel(item.parts[0][0]);
    return gapToLine(pixel, [x, y], [x, y - PIN_SIZE / 2]) < REACH;
  }
  // Eighteen letters 20 pixels high reach 18 * 20 / 4 = 90 pixels to either side of the place.
  if (WRITINGS.has(item.type)) {
    // A letter is about half as wide as it is high.
    const half = (textOf(item).length * textSizeOf(item)) / 4;
    const angle = angleOf(frame, item.properties.rotation);
    const [x, y] = frame.toPixel(item.parts[0][0]);
    const [across, down] = [half * Math.cos(angle), half * Math.sin(angle)];
    return gapToLine(pixel, [x - across, y - down], [x + across, y + down]) < REACH;
  }
  const point = frame.toPoint(pixel);
  const reach = (REACH + lineWidthOf(item) / 2) * frame.resolution;
  const [left, bottom, right, top] = item.extent;
  // A cheap test that spares distant items the walk along all their edges.
  if (point[0] < left - reach || point[0] > right + reach || point[1] < bottom - reach || point[1] > top + reach) return false;
  const { parts, radius } = item;
  if (radius) return Math.hypot(point[0] - parts[0][0][0], point[1] - parts[0][0][1]) < radius + reach;
  if (isArea(item) && isInside(point, parts)) return true;
  // The first position is paired with itself, so a part of one position can be hit too.
  return parts.some((part) => part.some((end, index) => gapToLine(point, part[Math.max(0, index - 1)], end) < reach));
};

/** Everything that can be selected and lies under the finger, the uppermost first. */
export const itemsAt = (frame: Frame, pixel: Position, items: Iterable<Item>, clusters: Cluster[]): Item[] => {
  // Items in a cluster are found only through its mark, not at their own places.
  const gathered = new Set(clusters.flatMap((cluster) => cluster.items.map(({ id }) => id)));
  const near = clusters.filter(({ place }) => {
    const [x, y] = frame.toPixel(place);
    return Math.hypot(x - pixel[0], y - pixel[1]) < REACH;
  });
  const single = [...items].filter((item) => item.properties.selectable && !gathered.has(item.id) && isHit(frame, pixel, item));
  return [...near.flatMap((cluster) => cluster.items), ...single.reverse()];
};
