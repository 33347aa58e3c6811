import type { ItemFields } from './mapCommands';

/** What people draw, and the server keeps. */
export const DRAWN = {
  PEN: 'pen',
  LINE_STRING: 'linestring',
  CIRCLE: 'circle',
  RECT: 'rect',
  TEXT: 'text',
  MEASURE: 'measure',
  GRID: 'grid',
  QVBX: 'qvbx',
  POLYGON: 'polygon',
  ICON: 'icon',
} as const;

/** All that can lie on a map. */
export const FeatureType = {
  ...DRAWN,
  COORD: 'coord',
  EXT_LOCATION: 'externalLocation',
  FILE: 'file',
  RESOURCE: 'resource',
  TYPE: 'type',
  MARKER: 'marker',
} as const;

export type DrawingType = (typeof DRAWN)[keyof typeof DRAWN];
type Field = keyof ItemFields;

export type Kind = {
  /** Its number in what the pages are told. */
  code: number;
  /** The key of its name. An icon is called after its picture, which is chosen in a palette. */
  name: string;
  shape: 'point' | 'circle' | 'line' | 'area';
  /** What the pages are told of it, in this order. Its line, its letters and its cells can be changed if they are among these. */
  fields: readonly Field[];
  /** What a finger makes it with: one tap, one stroke, or a tap for each of its points. Some are only made by others. */
  made: 'tap' | 'stroke' | 'taps' | undefined;
  /** What can be chosen while it is being made. */
  options: readonly ('gridSize' | 'color' | 'textSize' | 'lineStyle')[];
  /** What its handles change. */
  handles: 'all' | 'angle' | 'none';
  /** The next drawing does not go on with its colours. */
  keepsColours?: true;
  /** People give it a name and notes. */
  hasNotes?: true;
  /** An image has no metres. */
  isOnlyOnMaps?: true;
};

export const SHAPE = ['coordinates', 'colors', 'lock', 'selectable', 'label'] as const;
const TEXT = [...SHAPE, 'textSize', 'rotation'] as const;
const GRID = [...SHAPE, 'gridSize', 'gridOrigin'] as const;
const OUTLINE = [...SHAPE, 'lineWidth'] as const;
const LINE = [...OUTLINE, 'lineStart', 'lineEnd'] as const;
const CIRCLE = ['circle', 'colors', 'lock', 'selectable', 'label', 'lineWidth'] as const;
const ICON = ['coordinates', 'icon', 'presentation', 'colors', 'rotation', 'lock', 'selectable', 'label'] as const;

/** What is true of each kind of drawing, in the order in which their tools are offered. */
// prettier-ignore
export const KINDS = {
  pen:        { code: 300, name: 'wb:freehand',    shape: 'line',   fields: LINE,    made: 'stroke',  options: ['color', 'lineStyle'], handles: 'all' },
  linestring: { code: 400, name: 'wb:line',        shape: 'line',   fields: LINE,    made: 'taps',    options: [],                     handles: 'all' },
  circle:     { code: 600, name: 'wb:circle',      shape: 'circle', fields: CIRCLE,  made: 'stroke',  options: ['color', 'lineStyle'], handles: 'none' },
  rect:       { code: 501, name: 'wb:rectangle',   shape: 'area',   fields: OUTLINE, made: 'stroke',  options: ['color', 'lineStyle'], handles: 'all' },
  text:       { code: 100, name: 'wb:text',        shape: 'point',  fields: TEXT,    made: 'tap',     options: ['color', 'textSize'],  handles: 'angle' },
  measure:    { code: 401, name: 'wb:measurement', shape: 'line',   fields: SHAPE,   made: 'stroke',  options: [],                     handles: 'none',  keepsColours: true, isOnlyOnMaps: true },
  grid:       { code: 502, name: 'wb:searchGrid',  shape: 'area',   fields: GRID,    made: 'stroke',  options: ['gridSize', 'color'],  handles: 'angle' },
  qvbx:       { code: 503, name: 'wb:orientedBox', shape: 'area',   fields: SHAPE,   made: 'stroke',  options: [],                     handles: 'all',   keepsColours: true },
  polygon:    { code: 500, name: 'wb:polygon',     shape: 'area',   fields: OUTLINE, made: undefined, options: [],                     handles: 'all' },
  icon:       { code: 200, name: '',               shape: 'point',  fields: ICON,    made: 'tap',     options: [],                     handles: 'angle', hasNotes: true },
} as const satisfies Record<DrawingType, Kind>;

/** The kinds of which something is true, for a table that needs a row for each of them. */
export type DrawingsWith<Column extends keyof Kind, Value extends Kind[Column]> = {
  [type in DrawingType]: (typeof KINDS)[type] extends Record<Column, Value> ? type : never;
}[DrawingType];

const kinds = new Map<string | undefined, Kind>(Object.entries(KINDS));

/** Nothing for what is no drawing. */
export const kindOf = (type?: string) => kinds.get(type);

export const drawingsWith = (matches: (kind: Kind) => boolean): ReadonlySet<string | undefined> =>
  new Set([...kinds].flatMap(([type, kind]) => (matches(kind) ? [type] : [])));

/** Their label is what people have written there, and no name beside it. */
export const WRITINGS = drawingsWith(({ fields }) => fields.includes('textSize'));
