import { KINDS, SHAPE, type DrawingType } from './kinds';

/** How a change of the store reaches an open page. The items that it draws go by their ids. */
export type MapCommand = { type: number; id: string; props?: unknown[] };

export const MAP_ACTION = { CREATE: 1, READ: 2, UPDATE: 3, DELETE: 4 } as const;

export const GEOMETRY_TYPE: Record<string, number | undefined> = { POINT: 1, LINESTRING: 2, MULTILINESTRING: 3 };

const drawn = Object.entries(KINDS).map(([type, { code }]) => [type.toUpperCase(), code]);

export const FEATURE_CODE = {
  ...(Object.fromEntries(drawn) as { [type in DrawingType as Uppercase<type>]: number }),
  RECTANGLE: KINDS.rect.code,
  RESOURCE: 201,
  EXTERNAL_LOCATION: 202,
  FILE: 203,
  TRAIL: 700,
};

/** How the icon of an outside position shows where it is heading. */
export const ICON_PRESENTATION: Record<string, number | undefined> = { DISABLE: 0, FLIP: 1, INDICATOR: 2, ROTATE: 3 };

/** Markers that the page draws itself. It alone uses those of clusters. */
export const STATIC_ICONS = {
  DEAD_RECKON_LOCATION: 0,
  BEARING_LOCATION: 1,
  FIXED_LOCATION: 2,
  FILE_DEFAULT: 3,
  FILE_PENDING: 4,
  FILE_IMAGE: 5,
  FILE_WEBCAM: 6,
  FILE_WEBPAGE: 7,
  FILE_GMS: 8,
  FILE_PDF: 9,
  FILE_SITREP: 10,
  FILE_RAPID_SOS: 11,
  CLUSTER_FILE: 12,
  CLUSTER_LOCATION: 13,
  TEAM_LIST: 14,
  FEATURE_LAYER: 15,
  GOOGLE_CALENDAR: 16,
  GOOGLE_DOCS: 17,
  GOOGLE_FORMS: 18,
  GOOGLE_MEET: 19,
  GOOGLE_SHEETS: 20,
  GOOGLE_SLIDES: 21,
  VIDEO: 22,
  MS_WORD: 23,
  MS_EXCEL: 24,
  MS_PPT: 25,
  CLUSTER_EXTERNAL_LOCATION: 26,
  AUDIO: 27,
} as const;

/** What a page is told of an item. */
export type ItemFields = {
  coordinates: any;
  /** Centre and radius. */
  circle: [center: number[], radius: number];
  icon: string | number;
  presentation: number;
  colors: (string | null | undefined)[];
  rotation: number;
  lock: boolean;
  selectable: boolean;
  label: string;
  trailed: boolean;
  trail: number[][][];
  endTrail: boolean;
  isEmergency: boolean;
  textSize: number;
  gridSize: number;
  gridOrigin: string;
  lineWidth: number;
  lineStart: number;
  lineEnd: number;
};
type Item = { type: string; code: number; fields: readonly (keyof ItemFields)[] };

const MARKER = KINDS.icon.fields;
const ITEMS: Item[] = [
  ...Object.entries(KINDS).map(([type, { code, fields }]) => ({ type, code, fields })),
  {
    type: 'resource',
    code: FEATURE_CODE.RESOURCE,
    fields: ['coordinates', 'icon', 'colors', 'rotation', 'lock', 'label', 'trailed', 'trail', 'isEmergency'],
  },
  { type: 'externalLocation', code: FEATURE_CODE.EXTERNAL_LOCATION, fields: [...MARKER, 'isEmergency'] },
  { type: 'file', code: FEATURE_CODE.FILE, fields: MARKER },
  { type: 'trail', code: FEATURE_CODE.TRAIL, fields: ['trailed', 'endTrail'] },
];
const byCode = new Map<unknown, Item>(ITEMS.map((item) => [item.code, item]));
const fieldsOf = (code: unknown) => byCode.get(code)?.fields ?? SHAPE;

/** After the codes of its geometry and its kind, the fields of an item follow without their names. */
export const writeItem = (geometry: unknown, code: number | undefined, fields: Partial<ItemFields>): unknown[] => [
  geometry,
  code,
  ...fieldsOf(code).map((name) => fields[name]),
];

/** The other way, for the page: absent fields have become null on theirs. */
export const readItem = ([, code, ...values]: unknown[]) => {
  const fields = fieldsOf(code).flatMap((name, index) => (values[index] == null ? [] : [[name, values[index]]]));
  return { type: byCode.get(code)?.type, fields: Object.fromEntries(fields) as Partial<ItemFields> };
};

/** What changes without the rest of a drawing: kind of change → the attributes, in the order of their numbers. */
const ATTRIBUTES = {
  UpdateColor: ['color', 'fill'],
  UpdateLineStyle: ['lineWidth', 'lineEnd', 'lineStart'],
  UpdateGridSize: ['grid-size'],
  UpdateGridOrigin: ['gridOrigin'],
  UpdateTextSize: ['textSize'],
  UpdateLabel: ['label'],
  UpdateLock: ['lock'],
} as const;
type Attributes = typeof ATTRIBUTES;

const changeOf =
  <T extends keyof Attributes>(type: T) =>
  (id: string, given: { [name in Attributes[T][number]]?: unknown }): MapCommand => {
    const values = ATTRIBUTES[type].map((name) => (given as Record<string, unknown>)[name]);
    // Where there are several, those that stay as they are are left out.
    const numbered = values.flatMap((value, number) => (value ? [[number, value]] : []));
    return { type: MAP_ACTION.UPDATE, id, props: [type, ...(values.length > 1 ? numbered : values)] };
  };

type TrailChange = Partial<Record<'enable' | 'disable' | 'endTrail', Iterable<string>>>;

const trail = (id: string, trailed: boolean, endTrail?: boolean): MapCommand => ({
  type: MAP_ACTION.UPDATE,
  id,
  props: writeItem(GEOMETRY_TYPE.POINT, FEATURE_CODE.TRAIL, { trailed, endTrail }),
});

/** Commands that change what is drawn without drawing it anew. */
export const MapCommands = {
  UpdateColor: changeOf('UpdateColor'),
  UpdateLineStyle: changeOf('UpdateLineStyle'),
  UpdateGridSize: changeOf('UpdateGridSize'),
  UpdateGridOrigin: changeOf('UpdateGridOrigin'),
  UpdateTextSize: changeOf('UpdateTextSize'),
  UpdateLabel: changeOf('UpdateLabel'),
  UpdateLock: changeOf('UpdateLock'),
  /** Switches trails on and off, or lets the next position of a device begin a new piece of its trail. */
  UpdateTrail: ({ enable = [], disable = [], endTrail = [] }: TrailChange) => [
    ...[...enable].map((id) => trail(id, true)),
    ...[...disable].map((id) => trail(id, false)),
    ...[...endTrail].map((id) => trail(id, true, true)),
  ],
};

/** Applies a change of attributes to what the page has drawn. */
export const doUpdate = (drawn: { set(name: string, value: unknown): void }, [type, ...values]: unknown[]) => {
  const names: readonly string[] = ATTRIBUTES[type as keyof Attributes] ?? [];
  if (names.length === 1) drawn.set(names[0], values[0]);
  else for (const [number, value] of values as [number, unknown][]) if (names[number]) drawn.set(names[number], value);
};
