import { kindOf, type DrawingsWith } from '../../src/data/drawings/kinds';
import type { ItemFields } from '../../src/data/drawings/mapCommands';
import { getFormattedLineLength } from '../../src/data/drawings/measuring';
import { GRID_ORIGIN } from '../../src/data/drawings/mapStyle';
import type { Position } from '../../src/data/drawings/pageContract';
import { randomString } from '../../src/data/drawings/randomString';
import { given } from './app';
import type { Frame } from './frame';
import { OWN_LAYER, reshape, type Item } from './items';

/** How the next drawing will look. */
export type Pen = {
  color: string;
  fill: string;
  icon: string;
  text: string;
  textSize: number;
  gridSize: number;
  lineWidth: number;
  lineStart: number;
  lineEnd: number;
};

const digits = (colour: string) => {
  const text = colour.replace('#', '');
  return text.length === 3 ? [...text].map((digit) => digit + digit).join('') : text;
};

/** What a drawing takes over from the pen, by the fields that its kind has. */
const TAKEN: { [field in keyof ItemFields]?: (pen: Pen) => object } = {
  textSize: ({ text, textSize }) => ({ label: text, textSize }),
  icon: ({ icon }) => ({ icon, uri: icon, iconName: icon.slice(icon.lastIndexOf('/') + 1) }),
  rotation: () => ({ rotation: 0 }),
  lineWidth: ({ lineWidth }) => ({ lineWidth }),
  // What has ends encloses nothing.
  lineEnd: ({ lineStart, lineEnd }) => ({ lineStart, lineEnd, fill: '00000000' }),
  gridSize: ({ gridSize }) => ({ 'grid-size': gridSize, gridOrigin: given.gridOrigin ?? GRID_ORIGIN.topLeft }),
};

/** A drawing that begins at this point. */
export const beginSketch = (type: string, pen: Pen, point: Position): Item => {
  const properties = { type, color: digits(pen.color), fill: digits(pen.fill), lock: false, label: '', selectable: true };
  const item = {
    id: randomString(),
    type,
    layer: OWN_LAYER,
    parts: [[point]],
    extent: [...point, ...point] as Item['extent'],
    icon: pen.icon,
  };
  const taken = kindOf(type)?.fields.map((field) => TAKEN[field]?.(pen));
  return reshape({ ...item, properties: Object.assign(properties, ...(taken ?? [])) }, item.parts);
};

/** From corner to corner as the eye sees it, whichever way the map is turned. */
const corners = (frame: Frame, from: Position, to: Position): Position[] => {
  const [[a, b], [x, y]] = [frame.toPixel(from), frame.toPixel(to)];
  const [left, right, top, bottom] = [Math.min(a, x), Math.max(a, x), Math.min(b, y), Math.max(b, y)];
  const ring: Position[] = [[left, top], [right, top], [right, bottom], [left, bottom], [left, top]]; // prettier-ignore
  return ring.map(frame.toPoint);
};

const asBox = (item: Item, frame: Frame, begin: Position, point: Position) => reshape(item, [corners(frame, begin, point)]);

type Stroke = (item: Item, frame: Frame, begin: Position, point: Position) => Item;
/** What a drawing that is made by one stroke of the finger becomes when it has moved on to this point. */
export const STROKES: Record<string, Stroke | undefined> = {
  pen: (item, frame, _, point) => {
    const line = item.parts[0];
    const [x, y] = line.at(-1)!;
    // Closer ones would only make the line heavy.
    if (Math.hypot(point[0] - x, point[1] - y) < 2 * frame.resolution) return item;
    return reshape(item, [[...line, point]]);
  },
  measure: (item, _, begin, point) => {
    const length = getFormattedLineLength({ getCoordinates: () => [begin, point] }, 'EPSG:3857', given.prefUnits);
    return reshape({ ...item, properties: { ...item.properties, label: length } }, [[begin, point]]);
  },
  circle: (item, _, begin, point) => reshape(item, item.parts, Math.hypot(point[0] - begin[0], point[1] - begin[1])),
  rect: asBox,
  grid: asBox,
  qvbx: asBox,
} satisfies Record<DrawingsWith<'made', 'stroke'>, Stroke>;
