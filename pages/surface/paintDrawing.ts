/*
 * Paints one drawing, or the outline that marks it as selected, onto a 2D canvas. The type of the
 * item chooses the painter in paintDrawing, with paintShape for types that have none of their own;
 * positions on the surface become pixels through the frame of the brush. The painters share the
 * state of one context: trace only builds a path, which its caller strokes or fills, and the ends
 * of lines take the colour that was set before them.
 */
import { getAlphabetLetter } from '../../src/core/numbers';
import { boxSides } from '../../src/data/drawings/boxSides';
import { kindOf, type DrawingsWith } from '../../src/data/drawings/kinds';
import { GRID_ORIGIN, mapStyleConstants } from '../../src/data/drawings/mapStyle';
import type { Position } from '../../src/data/drawings/pageContract';
import { angleOf, type Frame } from './frame';
import { gridSizeOf, isArea, lineWidthOf, textOf, textSizeOf, type Item } from './items';
import { artOf, type Look } from './markerArt';
import type { Sprites } from './sprites';

const { QM_DARK_BLUE, TEXT_STROKE_WIDTH, ARROW_RADIUS, CIRCLE_RADIUS, HIGHLIGHT_COLOR, HIGHLIGHT_WIDTH, LOCKED_COLOR } = mapStyleConstants;
const ARROW = 2;
const DOT = 3;
/** In pixels. */
const [LARGEST_NAME, SMALLEST_NAME] = [16, 11];
/** A line with more points is drawn with fewer: in all, and of those that can be seen, which cost the most where they cross each other. */
const [MOST_POINTS, MOST_SEEN] = [10_000, 2000];

export type Brush = { context: CanvasRenderingContext2D; frame: Frame; look: Look; sprites: Sprites; ratio: number };

const colourOf = (digits?: string, fallback = '#0000ff') => (digits ? `#${digits}` : fallback);

/**
 * The count that sets the step may be smaller than the number of points, as in trace. With 25,000
 * points and a limit of 10,000 the step is 3, and 8,334 points remain. The last point is kept only
 * if its index is a multiple of the step.
 */
const thinned = (points: Position[], count: number, most: number) => {
  const step = Math.ceil(count / most);
  return step > 1 ? points.filter((_, index) => index % step === 0) : points;
};

export const trace = ({ context, frame }: Brush, parts: Position[][], isClosed = false) => {
  context.beginPath();
  for (const part of parts) {
    const points = thinned(part, part.length, MOST_POINTS).map(frame.toPixel);
    // Up to 2000 points the count stays 0, so that nothing more is left out. If 5000 of 8000
    // points lie in view, the step is 3 and the whole line is thinned by it, not only the part in
    // view.
    const seen = points.length > MOST_SEEN ? points.filter((point) => frame.isNear(point, 0)).length : 0;
    thinned(points, seen, MOST_SEEN).forEach(([x, y], index) => (index ? context.lineTo(x, y) : context.moveTo(x, y)));
    if (isClosed) context.closePath();
  }
};

/** White with a dark edge can be read on any map, by day and by night. */
export const writeText = (
  { context }: Brush,
  text: string,
  [x, y]: Position,
  size: number,
  colour = '#ffffff',
  edge: string = QM_DARK_BLUE,
) => {
  context.font = `bold ${size}px Lato,sans-serif`;
  context.lineWidth = TEXT_STROKE_WIDTH;
  context.lineJoin = 'round';
  context.strokeStyle = edge;
  // The edge goes first: half of its width falls inside the letters, and the fill then covers that
  // half.
  context.strokeText(text, x, y);
  context.fillStyle = colour;
  context.fillText(text, x, y);
};

/** An arrow or a dot at the end of a line, which comes from the other point. */
const paintEnd = ({ context }: Brush, kind: number, [x, y]: Position, [fromX, fromY]: Position, width: number) => {
  context.beginPath();
  if (kind === DOT) context.arc(x, y, width + CIRCLE_RADIUS, 0, 2 * Math.PI);
  if (kind === ARROW) {
    const angle = Math.atan2(y - fromY, x - fromX);
    const radius = width + ARROW_RADIUS;
    // A triangle around the end of the line: its tip lies ahead in the direction of the line, the
    // other two corners about 132 degrees to either side. On the empty path the first lineTo
    // merely sets the starting point, and fill closes the shape.
    for (const turn of [0, 2.3, -2.3]) context.lineTo(x + radius * Math.cos(angle + turn), y + radius * Math.sin(angle + turn));
  }
  context.fill();
};

const paintEnds = (brush: Brush, { parts, properties }: Item, width: number) => {
  const [line] = parts;
  if (line.length < 2) return;
  const { toPixel } = brush.frame;
  // A few points back, so that a trembling finger doesn't turn the arrow.
  const near = Math.min(line.length - 1, 4);
  paintEnd(brush, properties.lineStart, toPixel(line[0]), toPixel(line[near]), width);
  paintEnd(brush, properties.lineEnd, toPixel(line.at(-1)!), toPixel(line.at(-1 - near)!), width);
};

/** The four corners of a grid, from the one where its numbers begin: along the letters, then along the numbers. */
const cornersFrom = (origin: string, ring: Position[]) => {
  const corners = ring.slice(0, 4);
  // Turns the origin into two signs, 1 for right or bottom and -1 for left or top. The comparison
  // needs the values of the bottom corners to sort after those of the top ones.
  const [right, down] = [origin === GRID_ORIGIN.topRight || origin === GRID_ORIGIN.bottomRight, origin >= GRID_ORIGIN.bottomLeft].map(
    (is) => (is ? 1 : -1),
  );
  // On the surface y grows upwards. For the top left origin the weight is y - x: in a square from
  // 0 to 10 the corner [0, 10] gets 10, the others 0, 0 and -10, so it becomes the first.
  const weight = ([x, y]: Position) => x * right - y * down;
  const first = corners.reduce((best, corner, index) => (weight(corner) > weight(corners[best]) ? index : best), 0);
  const [start, next, opposite, last] = [0, 1, 2, 3].map((step) => corners[(first + step) % 4]);
  // Rings can run either way round. The neighbour that lies further off horizontally is taken for
  // the direction of the letters, and the two are swapped if needed.
  const isAcross = Math.abs(next[0] - start[0]) > Math.abs(last[0] - start[0]);
  return isAcross ? [start, next, opposite, last] : [start, last, opposite, next];
};

const letterOf = (column: number) => getAlphabetLetter(column + 1) ?? '';

/** How large the names of a grid's cells can be without running into each other, however the grid is turned. */
const nameSize = ({ context }: Brush, count: number, [ax, ay]: Position, [bx, by]: Position) => {
  context.font = `bold ${LARGEST_NAME}px Lato,sans-serif`;
  const widthOf = (text: string) => context.measureText(text).width / LARGEST_NAME;
  const letters = Array.from({ length: count }, (_, column) => widthOf(letterOf(column)));
  // With a gap as wide as a letter.
  const width = Math.max(...letters) + widthOf(`${count}0`);
  // The steps from one name to its neighbours: across, down and along both diagonals. Two names
  // stay apart if they differ enough in x or in y, so the better of the two counts, and the
  // tightest neighbour decides. With cells of 30 by 30 pixels and a width of 2 the steps allow 15,
  // 20, 20 and 20, hence a size of 15.
  const neighbours = [[ax, ay], [bx, by], [ax + bx, ay + by], [ax - bx, ay - by]]; // prettier-ignore
  return Math.min(LARGEST_NAME, ...neighbours.map(([x, y]) => Math.max(Math.abs(x) / width, Math.abs(y) / 1.5)));
};

const paintGrid = (brush: Brush, item: Item) => {
  const { context, frame } = brush;
  const [ring] = item.parts;
  if (ring.length < 4) return;
  const count = gridSizeOf(item);
  const [start, across, opposite, down] = cornersFrom(String(item.properties.gridOrigin ?? GRID_ORIGIN.topLeft), ring).map(frame.toPixel);
  const mix = ([a, b]: Position, [c, d]: Position, part: number): Position => [a + (c - a) * part, b + (d - b) * part];
  const at = (column: number, row: number) => mix(mix(start, across, column / count), mix(down, opposite, column / count), row / count);
  context.lineWidth = 1.5;
  context.beginPath();
  for (let step = 0; step <= count; step++) {
    for (const [from, to] of [
      [at(step, 0), at(step, count)],
      [at(0, step), at(count, step)],
    ]) {
      context.moveTo(...from);
      context.lineTo(...to);
    }
  }
  context.stroke();
  const side = ([x, y]: Position): Position => [(x - start[0]) / count, (y - start[1]) / count];
  const size = nameSize(brush, count, side(across), side(down));
  // Below this size the lines stand without names. It also ends the work before the loop over the
  // cells, whose number is the square of count.
  if (size < SMALLEST_NAME) return;
  const reach = 4 * size;
  for (let column = 0; column < count; column++) {
    // The middles of a column's cells lie on the straight line between these two points. If both
    // are beyond the same edge by more than the reach, the whole column is out of view.
    const ends = [at(column + 0.5, 0), at(column + 0.5, count)];
    const isBeside = (axis: 0 | 1, side: number) =>
      ends.every((end) => end[axis] < -reach) || ends.every((end) => end[axis] > side + reach);
    // Of thousands of cells only a few can be seen.
    if (isBeside(0, frame.width) || isBeside(1, frame.height)) continue;
    for (let row = 0; row < count; row++) {
      const place = at(column + 0.5, row + 0.5);
      if (frame.isNear(place, reach)) writeText(brush, `${letterOf(column)}${row + 1}`, place, size);
    }
  }
};

const paintBox = (brush: Brush, { parts }: Item) => {
  for (const { triangle, color, edge } of boxSides(parts[0])) {
    trace(brush, [triangle], true);
    for (const [colour, width] of [
      [edge, 5],
      [color, 3],
    ] as const) {
      brush.context.strokeStyle = colour;
      brush.context.lineWidth = width;
      brush.context.stroke();
    }
  }
};

export const turned = ({ context }: Brush, [x, y]: Position, angle: number, paint: () => void) => {
  context.save();
  context.translate(x, y);
  context.rotate(angle);
  paint();
  context.restore();
};

const paintText = (brush: Brush, item: Item) => {
  const { parts, properties } = item;
  // Colours of drawings can be as dark as the usual edge.
  turned(brush, brush.frame.toPixel(parts[0][0]), angleOf(brush.frame, properties.rotation), () =>
    writeText(brush, textOf(item), [0, 0], textSizeOf(item), colourOf(properties.color), '#ffffff'),
  );
};

const paintIcon = (brush: Brush, item: Item) => {
  const { context, ratio, look, frame } = brush;
  const size = look.presentation.annotation.iconSize * 1.3;
  const address = artOf(item, look);
  if (address)
    brush.sprites.paint(context, ratio, address, frame.toPixel(item.parts[0][0]), size, angleOf(frame, item.properties.rotation));
};

const paintShape = (brush: Brush, item: Item) => {
  const { context, frame } = brush;
  const { type, parts, properties, radius = 0 } = item;
  const width = lineWidthOf(item);
  const shape = kindOf(type)?.shape;
  if (shape === 'circle') {
    context.beginPath();
    context.arc(...frame.toPixel(parts[0][0]), radius / frame.resolution, 0, 2 * Math.PI);
  } else trace(brush, parts, shape === 'area');
  if (properties.fill && shape !== 'line') {
    context.fillStyle = colourOf(properties.fill);
    context.fill('evenodd');
  }
  // The fill colour is set too, after the area has been filled, because paintEnds fills arrows and
  // dots with it.
  context.strokeStyle = context.fillStyle = colourOf(properties.color);
  context.lineWidth = width;
  // Along a line with many points the dashes would be without number.
  context.setLineDash(type === 'measure' && parts[0].length === 2 ? [8, 8] : []);
  if (type !== 'grid') context.stroke();
  // The dashes would otherwise stay in the context and break up the strokes of later drawings,
  // such as those of paintBox.
  context.setLineDash([]);
  if (type === 'grid') paintGrid(brush, item);
  if (shape === 'line') paintEnds(brush, item, width);
};

const paintPlace = ({ context, frame }: Brush, { parts, properties }: Item) => {
  for (const [point] of parts) {
    context.beginPath();
    context.arc(...frame.toPixel(point), 7, 0, 2 * Math.PI);
    context.fillStyle = colourOf(properties.color);
    context.fill();
    context.strokeStyle = '#ffffff';
    context.lineWidth = 2;
    context.stroke();
  }
};

type Painter = (brush: Brush, item: Item) => void;
const PAINTERS: Record<string, Painter | undefined> = {
  text: paintText,
  icon: paintIcon,
  qvbx: paintBox,
  place: paintPlace,
} satisfies Record<DrawingsWith<'shape', 'point'> | 'qvbx' | 'place', Painter>;

export const paintDrawing = (brush: Brush, item: Item) => (PAINTERS[item.type] ?? paintShape)(brush, item);

/** Shows what is selected; in another colour what is locked. */
export const paintHighlight = (brush: Brush, item: Item) => {
  const { type, parts, radius = 0, properties } = item;
  const { context, frame } = brush;
  context.strokeStyle = properties.lock ? LOCKED_COLOR : HIGHLIGHT_COLOR;
  context.lineWidth = HIGHLIGHT_WIDTH + (parts[0].length > 1 || radius ? lineWidthOf(item) : 0);
  if (parts[0].length > 1) trace(brush, parts, isArea({ type }));
  else {
    context.beginPath();
    // A point without a radius has no size on the map, so its ring has a fixed radius of 24
    // pixels.
    context.arc(...frame.toPixel(parts[0][0]), radius ? radius / frame.resolution : 24, 0, 2 * Math.PI);
  }
  context.stroke();
};
