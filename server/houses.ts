/*
 * Lays out the houses of the sample town, each as four corners. For every piece of a street it
 * walks along both sides, proposes a house of random size and keeps it if no obstacle covers a
 * corner and no other house is too near. The seeded dice make the result repeatable, and the first
 * call keeps it for later ones.
 */
import { dice } from './dice';
import { box, CANALS, DOCKS, PARKS, QUAYS, RIVER, ROAD_WIDTHS, ROADS, type Point } from './town';

/** Squared: there are many thousands to compare. */
const gap = (x: number, y: number) => x * x + y * y;
/**
 * Squared distance to the nearest point of a piece of line. From 3,4 to the piece 0,0 to 10,0 the
 * share along is 0.3 and the result 16. Clamping keeps to the ends, and the 1 avoids dividing by
 * zero when both ends coincide.
 */
const distance = ([x, y]: Point, [a, b]: Point, [c, d]: Point) => {
  const along = ((x - a) * (c - a) + (y - b) * (d - b)) / (gap(c - a, d - b) || 1);
  const part = Math.min(1, Math.max(0, along));
  return gap(x - a - part * (c - a), y - b - part * (d - b));
};
const isNear = (point: Point, line: Point[], reach: number) =>
  line.some((end, index) => index > 0 && distance(point, line[index - 1], end) < reach * reach);
/**
 * Counts the edges crossed on the way to the right; an odd number means inside. The first corner
 * pairs with the last, as at(-1) wraps round.
 */
const isInside = ([x, y]: Point, shape: Point[]) => {
  let inside = false;
  shape.forEach(([a, b], index) => {
    const [c, d] = shape.at(index - 1)!;
    if (b > y !== d > y && x < ((c - a) * (y - b)) / (d - b) + a) inside = !inside;
  });
  return inside;
};

/** Most of the town is far away from any one thing in it. */
const bounded = (points: Point[], reach: number, test: (point: Point) => boolean) => {
  const [xs, ys] = [points.map(([x]) => x), points.map(([, y]) => y)];
  const [left, right, bottom, top] = [Math.min(...xs), Math.max(...xs), Math.min(...ys), Math.max(...ys)];
  return ([x, y]: Point) => x > left - reach && x < right + reach && y > bottom - reach && y < top + reach && test([x, y]);
};
const along = (line: Point[], reach: number) => bounded(line, reach, (point) => isNear(point, line, reach));

const OBSTACLES = [
  ...[RIVER, ...DOCKS, ...PARKS, ...QUAYS].map((shape) => bounded(shape, 0, (point) => isInside(point, shape))),
  ...CANALS.map(({ line, width }) => along(line, width / 2 + 5)),
  ...ROADS.map(({ line, kind }) => along(line, ROAD_WIDTHS[kind] / 2 + 1.5)),
];
const isBuildable = (corners: Point[]) => !corners.some((corner) => OBSTACLES.some((covers) => covers(corner)));

/** Houses stand in rows along the streets, the same at each start. */
const build = () => {
  const random = dice(12);
  const houses: Point[][] = [box(-144, -66, -68, -14), box(50, -62, 120, -16)];
  // The first two houses are guarded by a circle through their corners, so rows keep well away
  // from them.
  const centres = houses.map(([[a, b], , [c, d]]): [Point, number] => [[(a + c) / 2, (b + d) / 2], Math.hypot(c - a, d - b) / 2]);
  for (const { line, kind } of ROADS.filter((one) => one.kind >= 2)) {
    line.slice(1).forEach((end, index) => {
      const [begin, length] = [line[index], Math.hypot(end[0] - line[index][0], end[1] - line[index][1])];
      const [dx, dy] = [(end[0] - begin[0]) / length, (end[1] - begin[1]) / length];
      for (const side of [-1, 1]) {
        // Six metres stay free at both ends, so a piece of 12 or less gets no house.
        for (let at = 6; at < length - 6;) {
          const [width, depth] = [9 + random() * 13, 11 + random() * 7];
          // Turns steps along and away from the street into a place. Fronts begin 2.5 beyond the
          // road's edge, clear of the 1.5 that OBSTACLES reserves.
          const corner = (along: number, away: number): Point => [
            begin[0] + dx * (at + along) - dy * side * (ROAD_WIDTHS[kind] / 2 + 2.5 + away),
            begin[1] + dy * (at + along) + dx * side * (ROAD_WIDTHS[kind] / 2 + 2.5 + away),
          ];
          const house = [corner(0, 0), corner(width, 0), corner(width, depth), corner(0, depth)];
          const middle = corner(width / 2, depth / 2);
          // Half the shorter side lets neighbours stand close: two houses 10 wide and 12 deep need
          // more than 10 between their middles and have 10.6.
          const reach = Math.min(width, depth) / 2;
          if (isBuildable(house) && centres.every(([[x, y], other]) => gap(x - middle[0], y - middle[1]) > (reach + other) ** 2)) {
            houses.push(house);
            centres.push([middle, reach]);
          }
          // Moves on after a refused house too, which leaves a gap there.
          at += width + (random() < 0.15 ? 5 : 0.6);
        }
      }
    });
  }
  return houses;
};

let built: Point[][] | undefined;
export const houses = () => (built ??= build());
