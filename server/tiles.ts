/*
 * Draws the map of the town as square PNG tiles. A layer's name picks a drawer, which gets a frame
 * that turns points of the town into pixels of the one tile asked for. The drawers leave out what
 * lies outside, build the rest as SVG elements and give them in painting order, later ones on top;
 * the result is then rendered. Tiles share nothing but the cache of projected points.
 */
import { renderAsync } from '@resvg/resvg-js';
import { dirname, join } from 'node:path';
import { houses } from './houses';
import { labelsAt } from './labels';
import {
  CANALS,
  DISTRICTS,
  DOCKS,
  HYDRANTS,
  LAKES,
  METRES_TO_PIXELS,
  PARKS,
  PIERS,
  QUAYS,
  RIVER,
  ROAD_WIDTHS,
  ROADS,
  toLonLat,
  WOODS,
  type Point,
} from './town';
import { element, type Xml } from './xml';

/** Pixels of a tile; a page shows it half as large, so that it stays sharp on any phone. */
const TILE = 512;

/**
 * Both palettes need the same keys, because the type is taken from the light one. The roads are
 * indexed by the kind of road, 0 to 3.
 */
const PALETTES = {
  light: {
    land: '#f2efe9',
    town: '#e9e5de',
    paving: '#dedad2',
    water: '#a8d0e6',
    shore: '#8fbcd6',
    park: '#c9e3b8',
    wood: '#b9d8a8',
    house: '#dcd4c8',
    wall: '#c6bbab',
    casing: '#cfc7ba',
    roads: ['#f6b25e', '#ffdf8e', '#ffffff', '#ffffff'],
    text: '#4a4338',
    halo: '#ffffff',
    waterText: '#2f6f94',
  },
  dark: {
    land: '#15191f',
    town: '#1b2027',
    paving: '#232a33',
    water: '#0c2c40',
    shore: '#1b4a66',
    park: '#1a2c20',
    wood: '#18271d',
    house: '#282f39',
    wall: '#353e4b',
    casing: '#0f1216',
    roads: ['#8a6430', '#6b5a35', '#414c5b', '#384251'],
    text: '#c8d2de',
    halo: '#12161b',
    waterText: '#7fb6d6',
  },
};
type Palette = (typeof PALETTES)['light'];

const FONT = join(dirname(require.resolve('@expo-google-fonts/lato/package.json')), '700Bold', 'Lato_700Bold.ttf');

/** Where a point of the town lies in the picture of the whole world, whose sides are 1 long. */
const placeInWorld = (point: Point): Point => {
  // This is the Web Mercator projection: x grows eastwards and y southwards, so longitude 0 on the
  // equator gives 0.5 and 0.5, and longitude 180 gives x = 1.
  const [lon, lat] = toLonLat(point);
  return [(lon + 180) / 360, (1 - Math.asinh(Math.tan((lat * Math.PI) / 180)) / Math.PI) / 2];
};
/**
 * Keyed by the point object itself, not by its numbers: a point changed in place would keep its
 * old position. Entries vanish with their points.
 */
const known = new WeakMap<Point, Point>();

/** Draws in the pixels of one tile. */
const tileFrame = (z: number, x: number, y: number) => {
  // The whole world is 512 pixels wide at level 0 and doubles with each level. At level 1 a point
  // at 0.75 and 0.25 lies at 768 and 256; in tile x = 1, y = 0 that becomes 256 and 256, its
  // centre.
  const size = TILE * 2 ** z;
  const place = (point: Point): Point => {
    const [east, south] = known.get(point) ?? placeInWorld(point);
    if (!known.has(point)) known.set(point, [east, south]);
    return [east * size - x * TILE, south * size - y * TILE];
  };
  const scale = METRES_TO_PIXELS * 2 ** z;
  // Compares the extent on each axis, not the single points. A line from -100,-100 to 600,600 has
  // no point inside the tile and is still kept, as it crosses it. Now and then something is drawn
  // in vain, but nothing visible is lost.
  const isNear = (points: Point[], margin: number) => {
    const touches = (axis: 0 | 1) => points.some((point) => point[axis] > -margin) && points.some((point) => point[axis] < TILE + margin);
    return touches(0) && touches(1);
  };
  return { place, scale, isNear };
};
type Frame = ReturnType<typeof tileFrame>;

const write = (points: Point[]) => points.map((point) => point.map((value) => value.toFixed(1)).join()).join(' ');

const drawShapes = (frame: Frame, shapes: Point[][], attributes: Record<string, string | number>) =>
  shapes.flatMap((shape) => {
    // The margin of 4 leaves room for an outline of up to 3 pixels around a shape that ends just
    // outside the tile.
    const points = shape.map(frame.place);
    return frame.isNear(points, 4) ? [element('polygon', { points: write(points), ...attributes })] : [];
  });

const drawLine = (frame: Frame, line: Point[], width: number, colour: string) => {
  const points = line.map(frame.place);
  const attributes = { fill: 'none', stroke: colour, 'stroke-width': width, 'stroke-linejoin': 'round', 'stroke-linecap': 'round' };
  return frame.isNear(points, width) ? [element('polyline', { points: write(points), ...attributes })] : [];
};

/**
 * The halo is a thick stroke, painted before the fill so that it does not eat into the letters.
 * SVG places text by its baseline; the shift of 0.35 of the size centres it on the point.
 */
const drawText = (text: string, [x, y]: Point, size: number, fill: string, halo: string, angle = 0) => {
  const place = { transform: `translate(${x.toFixed(1)} ${y.toFixed(1)}) rotate(${angle.toFixed(1)})`, 'text-anchor': 'middle' };
  const outline = { stroke: halo, 'stroke-width': size / 4.5, 'stroke-linejoin': 'round', 'paint-order': 'stroke' };
  return element('text', { ...place, ...outline, fill, 'font-size': size, 'font-family': 'Lato', dy: size * 0.35 }, text);
};

const drawLabels = (frame: Frame, z: number, palette: Palette) =>
  labelsAt(z).flatMap(({ text, at, size, angle, isWater }) => {
    const point = frame.place(at);
    const [fill, halo] = isWater ? [palette.waterText, palette.water] : [palette.text, palette.halo];
    // The number of letters times the size is a generous guess at the width. A label across an
    // edge is thus drawn in both tiles, each showing its part.
    return frame.isNear([point], text.length * size) ? [drawText(text, point, size, fill, halo, angle)] : [];
  });

/** From which zoom level each kind of road is shown, and how wide it is at least. */
const ROAD_LEVELS = [0, 10, 13, 14];
const LEAST_WIDTHS = [4, 3, 2.5, 2];

const drawRoads = (frame: Frame, z: number, palette: Palette) => {
  // Filtering makes a new array, so sorting leaves the shared list alone. Kind 0 comes last and
  // lies on top of the others.
  const roads = ROADS.filter(({ kind }) => z >= ROAD_LEVELS[kind]).sort((a, b) => b.kind - a.kind);
  const widthOf = ({ kind }: (typeof ROADS)[0]) => Math.max(LEAST_WIDTHS[kind], ROAD_WIDTHS[kind] * frame.scale);
  // All casings come before all fills; drawn road by road, the edge of one would cut across
  // another at a crossing.
  return [
    ...roads.flatMap((road) => drawLine(frame, road.line, widthOf(road) + (z > 13 ? 4 : 2), palette.casing)),
    ...roads.flatMap((road) => drawLine(frame, road.line, widthOf(road), palette.roads[road.kind])),
  ];
};

/**
 * The order matters: docks are cut into the quays, piers stand in the docks, and labels cover
 * everything. An empty list leaves a kind out, so houses are not even asked for below level 15.
 */
const drawTown = (frame: Frame, z: number, palette: Palette): Xml[] => [
  element('rect', { width: TILE, height: TILE, fill: palette.land }),
  ...drawShapes(frame, WOODS, { fill: palette.wood }),
  ...drawShapes(frame, DISTRICTS, { fill: palette.town }),
  ...drawShapes(frame, z > 12 ? PARKS : [], { fill: palette.park }),
  ...drawShapes(frame, [RIVER, ...LAKES], { fill: palette.water, stroke: palette.shore, 'stroke-width': z > 14 ? 3 : 0 }),
  ...drawShapes(frame, z > 13 ? QUAYS : [], { fill: palette.paving }),
  ...drawShapes(frame, z > 12 ? DOCKS : [], { fill: palette.water }),
  ...(z > 12 ? CANALS.flatMap(({ line, width }) => drawLine(frame, line, width * frame.scale, palette.water)) : []),
  ...drawShapes(frame, z > 13 ? PIERS : [], { fill: palette.paving, stroke: palette.shore, 'stroke-width': 3 }),
  ...drawShapes(frame, z > 14 ? houses() : [], { fill: palette.house, stroke: palette.wall, 'stroke-width': z > 16 ? 2 : 1 }),
  ...drawRoads(frame, z, palette),
  ...drawLabels(frame, z, palette),
];

const drawHydrants = (frame: Frame, z: number) =>
  HYDRANTS.flatMap((hydrant) => {
    const [x, y] = frame.place(hydrant);
    // The radius is 5 at level 14, 6 at 15 and 7 at 16, then jumps to 13 to hold the letter. This
    // layer has no background, so it can lie over a map.
    const radius = z > 16 ? 13 : z - 9;
    if (z < 14 || !frame.isNear([[x, y]], radius * 2)) return [];
    const disc = element('circle', { cx: x, cy: y, r: radius, fill: '#0a64c8', stroke: '#ffffff', 'stroke-width': 3 });
    return z > 16 ? [disc, drawText('H', [x, y], 18, '#ffffff', '#0a64c8')] : [disc];
  });

const DRAWERS: Record<string, (frame: Frame, z: number) => Xml[]> = {
  light: (frame, z) => drawTown(frame, z, PALETTES.light),
  dark: (frame, z) => drawTown(frame, z, PALETTES.dark),
  hydrants: drawHydrants,
};

/**
 * Taken from the drawers, so a new one is listed by itself. Only these names may be passed to
 * drawTile.
 */
export const TILE_LAYERS = Object.keys(DRAWERS);

export const drawTile = async (layer: string, z: number, x: number, y: number) => {
  const picture = element(
    'svg',
    { xmlns: 'http://www.w3.org/2000/svg', width: TILE, height: TILE },
    ...DRAWERS[layer](tileFrame(z, x, y), z),
  );
  // With the fonts of the system left out, labels look the same on every machine.
  const font = { loadSystemFonts: false, fontFiles: [FONT], defaultFontFamily: 'Lato' };
  return (await renderAsync(picture.xml, { font })).asPng();
};
