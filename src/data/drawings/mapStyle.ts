/*
 * Gathers the colours, sizes and small calculations with which drawings are styled on the map. The
 * helpers keep no state and can be called in any order. The kind of a drawing, looked up by its
 * type, decides with the geometry where its marker goes; a pair that matches no case keeps its
 * geometry.
 */
import { kindOf } from './kinds';

/** The corner from which the cells of a search grid are numbered. */
export const GRID_ORIGIN = { topLeft: '1', topRight: '2', bottomLeft: '3', bottomRight: '4' } as const;

const point = (coordinates: number[]) => ({ type: 'Point', coordinates });
/**
 * Takes the smallest x and the largest y, which may come from different positions: [1, 5] and [3,
 * 9] give [1, 9]. There must be at least one position, as `reduce` has no starting value here.
 */
const topLeft = (positions: number[][]) => positions.reduce(([left, top], [x, y]) => [Math.min(left, x), Math.max(top, y)]);

/** How the map pages draw selections, line ends and labels. */
export const mapStyleConstants = {
  QM_DARK_BLUE: '#000006',
  DEFAULT_LABEL_FONT: 'bold 16px Lato,sans-serif',
  TEXT_STROKE_WIDTH: 3,
  LOCKED_COLOR: 'rgba(0,255,255,0.4)',
  HIGHLIGHT_COLOR: 'rgba(255,0,255,0.4)',
  HIGHLIGHT_WIDTH: 10,
  VIGILANCE_STATUS_COLORS: { inactive: 'gray', 'up-to-date': 'green', pending: 'yellow', 'no-response': 'red' },
  ARROW_RADIUS: 4,
  CIRCLE_RADIUS: 2,
} as const;

const { ARROW_RADIUS, CIRCLE_RADIUS, HIGHLIGHT_COLOR, LOCKED_COLOR } = mapStyleConstants;

type Point = { x: number; y: number };
type Geometry = { type: string; coordinates: any; radius?: number };
/** What tells how a report stands. */
export type ReportStatus = { sitreptype?: string | null; sitrep_status?: string | null; status_color?: string | null };
type SitrepTypes = Record<string, { statuses?: Record<string, { color?: string }> } | undefined>;

export const mapStyleHelpers = {
  labelFont: (size: string) => `bold ${size} Lato,sans-serif`,
  toRadians: (degrees: number) => (degrees * Math.PI) / 180,
  toDegrees: (radians: number) => (radians * 180) / Math.PI,
  // The remainder keeps the sign of the angle, so a negative one needs a full turn added: -π/2
  // becomes 3π/2.
  normalizeRadians: (angle: number) => {
    const rest = angle % (2 * Math.PI);
    return rest < 0 ? rest + 2 * Math.PI : rest;
  },
  // Measured from the x axis towards y, in radians from -π to π: a target straight along y gives
  // π/2.
  getBearing: (from: Point, to: Point) => Math.atan2(to.y - from.y, to.x - from.x),
  // Members are compared by identity and in order. A missing list equals nothing, not even another
  // missing list.
  arrayEqual: (a?: readonly unknown[] | null, b?: readonly unknown[] | null) =>
    !!a && !!b && a.length === b.length && a.every((member, index) => member === b[index]),
  // The report's own colour wins over that of its type and status. An empty text counts as no
  // colour, and white is the last resort.
  getSitrepColor: (report: ReportStatus, types: SitrepTypes) =>
    report.status_color || types[report.sitreptype ?? '']?.statuses?.[report.sitrep_status ?? '']?.color || '#ffffff',

  /** Where the marker or the label of a drawing sits. */
  getPointGeometry: (type: string, geometry: Geometry): Geometry => {
    const { coordinates, radius = 0 } = geometry;
    const shape = kindOf(type)?.shape;
    const isLine = geometry.type === 'LineString';
    // The end of the last line, so the marker sits at the newest end if lines are appended in
    // order.
    if (type === 'resource' && geometry.type === 'MultiLineString') return point(coordinates.at(-1).at(-1));
    if (isLine && (shape === 'line' || type === 'grid')) return point(coordinates.at(-1));
    if (isLine && shape === 'area') return point(topLeft(coordinates));
    // The corner of the square around the circle, with the radius in the units of the coordinates:
    // centre [5, 52] and radius 1 give [4, 53].
    if (shape === 'circle' && geometry.type === 'Circle') return point([coordinates[0] - radius, coordinates[1] + radius]);
    return geometry;
  },

  /** An arrow for the code 2, a dot for every other; a shape without `points` is a circle. */
  buildLineEndShape: (end: number, lineWidth: number, selected: boolean, locked: boolean, color: string, rotation: number) => ({
    ...(end === 2
      ? { points: 3, radius: lineWidth + ARROW_RADIUS, rotation: -rotation, angle: Math.PI / 2 }
      : { radius: lineWidth + CIRCLE_RADIUS }),
    fill: color,
    stroke: selected ? { color: locked ? LOCKED_COLOR : HIGHLIGHT_COLOR, width: 5 } : undefined,
  }),
};
