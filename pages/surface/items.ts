import type { AnnotationFeature, FeatureProperties } from '../../src/data/drawings/feature';
import { kindOf } from '../../src/data/drawings/kinds';
import { Layer, type LayerKind } from '../../src/data/drawings/layers';
import { THICKNESS } from '../../src/data/drawings/lineStyle';
import { readItem, type ItemFields } from '../../src/data/drawings/mapCommands';
import { mapStyleHelpers } from '../../src/data/drawings/mapStyle';
import { TEXT_SIZES, type Extent, type Position, type SelectedFeature } from '../../src/data/drawings/pageContract';
import type { Space } from './space';

export type ItemLayer = { id: string; type: LayerKind; remote: boolean };

/** Something that lies on the surface, placed in the surface's own units. */
export type Item = {
  id: string;
  type: string;
  layer: ItemLayer;
  /** Lines, or the rings of an area. What lies at one point has one of one position. */
  parts: Position[][];
  radius?: number;
  /** The way of a device, in pieces. */
  trail?: Position[][];
  extent: Extent;
  /** As records hold them: colours without "#", angles in radians. */
  properties: FeatureProperties;
  /** What an outside layer knows of it: its own id, if it has one, and attributes of any kind. */
  foreign?: { id?: string; attributes: FeatureProperties };
  /** Of a marker: the colours between which the page chooses, and the icon. */
  colors?: ItemFields['colors'];
  icon?: string | number;
  presentation?: number;
};

export const OWN_LAYER: ItemLayer = { id: 'annotations', type: Layer.Annotation, remote: false };

/** What is drawn as a picture at one place, as big at every scale. */
export const MARKERS = new Set(['resource', 'externalLocation', 'file', 'marker']);
/** A pin stands on its place; the mark of a home lies on it, like all others. */
export const isPin = ({ type, id }: Pick<Item, 'type' | 'id'>) => type === 'marker' && id !== 'home';
export const PIN_SIZE = 36;
export const isArea = ({ type }: Pick<Item, 'type'>) => kindOf(type)?.shape === 'area';

type Look = Pick<Item, 'properties'>;

/**
 * No more than people can choose, and 4 where nothing is said: a drawing can say anything, and what takes too long to paint ends the
 * app of all who see it.
 */
const chosen = (value: unknown, least: number, most: number) => Math.min(most, Math.max(least, Number(value) || 4));

export const lineWidthOf = ({ properties }: Look) => chosen(properties.lineWidth, THICKNESS.min, THICKNESS.max);
/** How many cells a grid has along each side. */
export const gridSizeOf = ({ properties }: Look) => Math.round(chosen(properties['grid-size'], 1, 255));

const LONGEST_TEXT = 1000;
export const textOf = ({ properties }: Look) => String(properties.label ?? '').slice(0, LONGEST_TEXT);

/** How high the letters of a text are, in pixels. */
export const textSizeOf = ({ properties }: Look) => TEXT_SIZES[Number(properties.textSize) - 1] ?? TEXT_SIZES[0];

const isPosition = (value: unknown): value is Position =>
  Array.isArray(value) && value.length >= 2 && typeof value[0] === 'number' && typeof value[1] === 'number';

/** Records nest positions as deep as their geometry needs. Nothing for one that lies nowhere. */
export const readParts = (coordinates: unknown): Position[][] | undefined => {
  if (isPosition(coordinates)) return [[coordinates]];
  if (!Array.isArray(coordinates) || coordinates.length === 0) return undefined;
  if (coordinates.every(isPosition)) return [coordinates];
  const parts = coordinates.map(readParts);
  return parts.every((part) => part !== undefined) ? parts.flat() : undefined;
};

export const extentOf = (parts: Position[][], radius = 0): Extent => {
  const extent: Extent = [Infinity, Infinity, -Infinity, -Infinity];
  for (const part of parts) {
    for (const [x, y] of part) {
      extent[0] = Math.min(extent[0], x - radius);
      extent[1] = Math.min(extent[1], y - radius);
      extent[2] = Math.max(extent[2], x + radius);
      extent[3] = Math.max(extent[3], y + radius);
    }
  }
  return extent;
};

/** The server keeps a colour as the text or the number as which somebody has sent it. */
const withoutHash = (colour: unknown) => (colour == null ? undefined : String(colour).replace('#', ''));

const propertiesOf = (type: string, fields: Partial<ItemFields>): FeatureProperties => {
  const { colors = [], rotation, gridSize, lock, label = '', selectable = type === 'resource', circle } = fields;
  const { gridOrigin, lineWidth, lineStart, lineEnd, textSize, isEmergency, trailed } = fields;
  const isMarker = MARKERS.has(type);
  return {
    type,
    label,
    selectable,
    ...(isMarker
      ? { rotation, isEmergency, trailed }
      : {
          color: withoutHash(colors[0]),
          fill: withoutHash(colors[1]),
          lock: !!lock,
          rotation: rotation === undefined ? undefined : mapStyleHelpers.toRadians(rotation),
          ...(circle && { radius: circle[1] }),
          ...(gridSize && { 'grid-size': gridSize, gridOrigin }),
          ...(type === 'icon' && { icon: fields.icon, uri: fields.icon }),
          lineWidth,
          lineStart,
          lineEnd,
          textSize,
        }),
  };
};

/** An item as a command tells it; nothing when it is of an unknown kind or lies nowhere. */
export const itemOf = (space: Space, id: string, props: unknown[]): Item | undefined => {
  const { type, fields } = readItem(props);
  const [coordinates, radius] = fields.circle ?? [fields.coordinates];
  const places = type && readParts(coordinates);
  if (!places || (fields.circle && (!Number.isFinite(radius) || radius! <= 0))) return undefined;
  const parts = places.map((part) => part.map(space.place));
  return {
    id,
    type,
    layer: OWN_LAYER,
    parts,
    radius,
    trail: fields.trail?.map((piece) => piece.map((position) => space.place(position as Position))),
    extent: extentOf(parts, radius),
    properties: propertiesOf(type, fields),
    colors: fields.colors,
    icon: fields.icon,
    presentation: fields.presentation,
  };
};

export const reshape = (item: Item, parts: Position[][], radius = item.radius): Item => ({
  ...item,
  parts,
  radius,
  extent: extentOf(parts, radius),
  properties: radius === undefined ? item.properties : { ...item.properties, radius },
});

/** As the app keeps it. */
export const recordOf = (space: Space, { id, parts, properties, foreign }: Item): AnnotationFeature => {
  const positions = parts.flat().map(space.locate);
  const geometry = positions.length > 1 ? { type: 'LineString', coordinates: positions } : { type: 'Point', coordinates: positions[0] };
  const { selectable, ...own } = properties;
  const known = Object.entries(foreign?.attributes ?? own).filter(([, value]) => value !== undefined);
  return { id: foreign ? foreign.id! : id, type: 'Feature', geometry, properties: Object.fromEntries(known) };
};

export const selectedRecord = (space: Space, item: Item): SelectedFeature => ({
  ...recordOf(space, item),
  label: String(item.properties.label ?? ''),
  layer: item.layer,
});
