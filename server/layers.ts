/*
 * Gives the shapes of a map layer in two forms, a GeoJSON record for clients and a KML document as
 * text. Both begin with featuresOf, which reads the layer's file or turns the drawings of a
 * whiteboard into features, so they show the same shapes in the same order. The drawings are
 * parsed anew at each call and nothing is written to the world.
 */
import { readLayerFile, type Feature, type Geometry } from './layerFiles';
import type { ObjectRecord, World } from './world';
import { element, firstIn, parse, type Xml } from './xml';

type Place = [number, number];

/**
 * One place makes a point and several make a line, so a drawing with a closed edge becomes a line
 * too.
 */
const feature = (name: string, places: Place[]): Feature => ({
  type: 'Feature',
  properties: { name },
  geometry: places.length === 1 ? { type: 'Point', coordinates: places[0] } : { type: 'LineString', coordinates: places },
});

/** What people have drawn on a map or a picture. */
export const drawingsOf = (world: World, whiteboard: string) =>
  [...(world.drawings.get(whiteboard)?.values() ?? [])].flatMap((drawing) => {
    const drawn = parse(drawing.feature);
    const places = drawn && firstIn(drawn, 'coordinates')?.textContent?.split(' ');
    if (!places) return [];
    // Only a missing label lets the value of "text" count; `??` keeps a label that is there but
    // empty.
    const name = firstIn(drawn, 'label')?.textContent ?? firstIn(drawn, 'text')?.getAttribute('value') ?? '';
    const color = firstIn(drawn, 'color')?.textContent ?? '000000';
    // "10.5,53.2 10.6,53.3" becomes [[10.5, 53.2], [10.6, 53.3]]; the order within a pair stays as
    // drawn.
    return [{ name, color, places: places.map((place) => place.split(',').map(Number) as Place) }];
  });

/** Drawings of a map that have become a layer. */
const readDrawings = (world: World, whiteboard: string) => drawingsOf(world, whiteboard).map(({ name, places }) => feature(name, places));

export const featuresOf = (world: World, { uri, featureslayerobject_data: source }: ObjectRecord): Feature[] =>
  uri ? readLayerFile(uri).features : readDrawings(world, (source as { whiteboard?: string } | undefined)?.whiteboard ?? '');

/** What can be drawn by itself: some shapes have several parts, or are collections. */
export const partsOf = (geometry?: Geometry | null): Geometry[] => {
  const { type = '', coordinates = [], geometries } = geometry ?? {};
  if (geometries) return geometries.flatMap(partsOf);
  const [, part] = /^Multi(.*)/.exec(type) ?? [];
  // A MultiPoint with [[1, 2], [3, 4]] gives two Points; a plain shape gives itself, and a missing
  // geometry an empty list.
  return part ? coordinates.map((one: unknown) => ({ type: part, coordinates: one })) : geometry ? [geometry] : [];
};

export const layerOf = (world: World, object: ObjectRecord) => ({
  jid: object.jid,
  geojson_data: {
    type: 'FeatureCollection',
    // Clients ask for the attributes of a shape by its id, which few files have.
    features: featuresOf(world, object).map((shape, index) => ({ ...shape, id: String(shape.id ?? index + 1) })),
  },
  original_file_format: (object.featureslayerobject_data as { geojson_data_source?: string } | undefined)?.geojson_data_source,
  style_options: {},
});

const KML_SHAPES: Record<string, (coordinates: any) => Xml> = {
  Point: (place: Place) => element('Point', {}, element('coordinates', {}, place.join(','))),
  // Joining turns each inner pair into text with a comma: [[1, 2], [3, 4]] becomes "1,2 3,4".
  LineString: (places: Place[]) => element('LineString', {}, element('coordinates', {}, places.join(' '))),
  // GeoJSON lists the outer ring of a polygon first, and that is the one taken here.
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
          element('MultiGeometry', {}, ...partsOf(geometry).map((part) => KML_SHAPES[part.type]?.(part.coordinates))),
        ),
      ),
    ),
  ).xml;
