import { gpx, kml } from '@tmcw/togeojson';
import { readFileSync } from 'node:fs';
import { extname } from 'node:path';
import { refuse } from './routing';
import { pathOf } from './storage';
import type { ObjectRecord, World } from './world';
import { element, firstIn, parse, type Xml } from './xml';

type Place = [number, number];
export type Feature = {
  type: 'Feature';
  properties: Record<string, unknown> | null;
  geometry: { type: string; coordinates: any } | null;
};

const feature = (name: string, places: Place[]): Feature => ({
  type: 'Feature',
  properties: { name },
  geometry: places.length === 1 ? { type: 'Point', coordinates: places[0] } : { type: 'LineString', coordinates: places },
});

const xml = (text: string) => parse(text)?.ownerDocument ?? refuse('This layer cannot be read');

/** "name,latitude,longitude" with a line of titles. */
const readTable = (text: string) =>
  text
    .trim()
    .split(/\r?\n/)
    .slice(1)
    .map((line) => line.split(','))
    .map(([name, lat, lon]) => feature(name, [[Number(lon), Number(lat)]]));

/** The reader keeps a description with tags apart; the app gets the text alone. */
const plain = ({ properties, ...feature }: Feature): Feature => {
  const { description } = properties ?? {};
  const text = (description as { value?: string } | undefined)?.value ?? description;
  return { ...feature, properties: { ...properties, ...(text !== undefined && { description: text }) } };
};

const READERS: Record<string, (text: string) => Feature[]> = {
  '.kml': (text) => (kml(xml(text)).features as Feature[]).map(plain),
  '.gpx': (text) => gpx(xml(text)).features as Feature[],
  '.csv': readTable,
  '.json': (text) => JSON.parse(text).features,
  '.geojson': (text) => JSON.parse(text).features,
};

/** What people have drawn on a map or a picture. */
export const drawingsOf = (world: World, whiteboard: string) =>
  [...(world.drawings.get(whiteboard)?.values() ?? [])].flatMap((drawing) => {
    const drawn = parse(drawing.feature);
    const places = drawn && firstIn(drawn, 'coordinates')?.textContent?.split(' ');
    if (!places) return [];
    const name = firstIn(drawn, 'label')?.textContent ?? firstIn(drawn, 'text')?.getAttribute('value') ?? '';
    const color = firstIn(drawn, 'color')?.textContent ?? '000000';
    return [{ name, color, places: places.map((place) => place.split(',').map(Number) as Place) }];
  });

/** Drawings of a map that have become a layer. */
const readDrawings = (world: World, whiteboard: string) => drawingsOf(world, whiteboard).map(({ name, places }) => feature(name, places));

/** XML says itself how its letters are written, or begins with a mark that does. */
const readText = (path: string) => {
  const bytes = readFileSync(path);
  const [, declared = 'utf-8'] = /^<\?xml[^>]*encoding=["']([\w-]+)/.exec(bytes.toString('latin1', 0, 200)) ?? [];
  const marked = { fffe: 'utf-16le', feff: 'utf-16be' }[bytes.toString('hex', 0, 2)];
  return new TextDecoder(marked ?? declared).decode(bytes);
};

export const featuresOf = (world: World, { uri, featureslayerobject_data: source }: ObjectRecord): Feature[] => {
  const path = pathOf(uri);
  const read = path && READERS[extname(path)];
  return read ? read(readText(path)) : readDrawings(world, (source as { whiteboard?: string } | undefined)?.whiteboard ?? '');
};

export const layerOf = (world: World, object: ObjectRecord) => ({
  jid: object.jid,
  geojson_data: { type: 'FeatureCollection', features: featuresOf(world, object) },
  original_file_format: (object.featureslayerobject_data as { geojson_data_source?: string } | undefined)?.geojson_data_source,
  style_options: {},
});

const KML_SHAPES: Record<string, (coordinates: any) => Xml> = {
  Point: (place: Place) => element('Point', {}, element('coordinates', {}, place.join(','))),
  LineString: (places: Place[]) => element('LineString', {}, element('coordinates', {}, places.join(' '))),
  Polygon: ([edge]: Place[][]) =>
    element('Polygon', {}, element('outerBoundaryIs', {}, element('LinearRing', {}, element('coordinates', {}, edge.join(' '))))),
};

export const toKml = (world: World, object: ObjectRecord) =>
  element(
    'kml',
    { xmlns: 'http://www.opengis.net/kml/2.2' },
    element(
      'Document',
      {},
      element('name', {}, object.name),
      ...featuresOf(world, object).map(({ geometry, properties }) =>
        element(
          'Placemark',
          {},
          element('name', {}, String(properties?.name ?? '')),
          geometry && KML_SHAPES[geometry.type]?.(geometry.coordinates),
        ),
      ),
    ),
  ).xml;
