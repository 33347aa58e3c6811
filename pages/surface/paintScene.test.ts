/*
 * Runs paintScene to its end against a faked canvas, to show that damaged or huge drawings neither
 * stop the painting nor hide what comes after them. Drawings are built by writeItem and read back
 * by itemOf, then paint counts the reads of the context and collects the texts written. The tests
 * compare these two results instead of looking at pixels.
 */
import { FEATURE_CODE, writeItem, type ItemFields } from '../../src/data/drawings/mapCommands';
import { PRESENTATION_DEFAULTS } from '../../src/data/drawings/mapPresentation';
import type { Position } from '../../src/data/drawings/pageContract';
import { frameOf } from './frame';
import { itemOf, type Item } from './items';
import type { Brush } from './paintDrawing';
import { paintScene } from './paintScene';
import { image } from './space';

/** One point of the surface is one pixel, and its origin lies in the middle. */
const frame = frameOf(image, { center: [0, 0], resolution: 1, rotation: 0, width: 400, height: 400 });
const look = { presentation: PRESENTATION_DEFAULTS, icons: {}, feedIcons: {} };

/** How many steps the picture takes, and which texts are written. */
const paint = (items: Item[]) => {
  const told = { steps: 0, texts: [] as string[] };
  const canvas: Record<string, unknown> = {
    measureText: (text: string) => ({ width: 8 * text.length }),
    fillText: (text: string) => told.texts.push(text),
    // A browser throws on a negative radius, and the fake must do so too: otherwise a negative
    // width or radius would pass unnoticed.
    arc: (x: number, y: number, radius: number) => {
      if (radius < 0) throw new RangeError('A browser refuses this');
    },
  };
  // Each read of a property counts as a step, method calls included; assignments are not counted.
  // A name that the canvas lacks gives a function that does nothing.
  const context = new Proxy(canvas, {
    get: (_, name: string) => {
      told.steps++;
      return canvas[name] ?? (() => {});
    },
  });
  const brush = { context, frame, look, sprites: { paint: () => {} }, ratio: 1 } as unknown as Brush;
  const world = { items, look, showLabels: true, labelSettings: {}, broadcaster: null, labelled: new Set<string>() };
  for (const step of paintScene(brush, world)) expect(step).toBeUndefined();
  return told;
};

/**
 * itemOf may return nothing for fields it cannot use; the empty list then lets the caller spread
 * the result without a check.
 */
const drawing = (kind: keyof typeof FEATURE_CODE, fields: Partial<ItemFields>) => {
  const item = itemOf(image, kind, writeItem(undefined, FEATURE_CODE[kind], { colors: [], ...fields }));
  return item ? [item] : [];
};

const RING: Position[] = [[-90, -90], [90, -90], [90, 90], [-90, 90], [-90, -90]]; // prettier-ignore
const line = (length: number) => Array.from({ length }, (_, index): Position => [index % 2, index % 90]);

test.each<[string, keyof typeof FEATURE_CODE, Partial<ItemFields>]>([
  ['a grid with a million lines', 'GRID', { coordinates: RING, gridSize: 1_000_000 }],
  ['a grid without corners', 'GRID', { coordinates: [0, 0] }],
  ['a line thinner than nothing', 'PEN', { coordinates: RING, lineWidth: -100, lineEnd: 3 }],
  ['a circle smaller than nothing', 'CIRCLE', { circle: [[0, 0], -50] }],
  ['a circle larger than the world', 'CIRCLE', { circle: [[0, 0], 1e12], label: 'Nowhere' }],
  ['a colour that is a number', 'RECT', { coordinates: RING, colors: [123456 as unknown as string] }],
  ['an outline with 300,000 points', 'POLYGON', { coordinates: line(300_000), label: ' ' }],
])('%s neither holds up the map nor hides what others have drawn', (_, kind, fields) => {
  const { steps, texts } = paint([...drawing(kind, fields), ...drawing('TEXT', { coordinates: [0, 0], label: 'Hydrant' })]);
  expect(texts.filter((text) => text.trim())).toEqual(['Hydrant']);
  // Reads are counted instead of time, so that the speed of the machine doesn't matter.
  expect(steps).toBeLessThan(5000);
});

test('no name is written over one that has to be seen', () => {
  const fields = { coordinates: [0, 0], label: 'Harbour Quay.png 2' };
  const [file] = drawing('FILE', fields);
  // The same place as the file but another type and id: a marker's name is written even where the
  // room is taken.
  const address: Item = { ...file, id: 'lookupMarker', type: 'marker', properties: { label: 'Harbour Quay 132' } };
  // Where a colleague stands there is no free room.
  const [colleague] = drawing('RESOURCE', { ...fields, label: '' });
  expect(paint([file, address, colleague]).texts).toEqual(['Harbour Quay 132']);
});
