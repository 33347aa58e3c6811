/*
 * Checks the centre and zoom of a new map view for different globals from the app. Each row fills
 * `given`, builds a view and compares it with a place projected by the view's own `earth.place`.
 */
import type { PageGlobals } from '../../src/data/drawings/pageContract';
import { given } from './app';
import { createView } from './firstView';
import { earth } from './space';

const [NOWHERE, HOME, QUAY] = [
  [0, 0],
  [4.9, 52.3],
  [0, 51.5],
] as const;

test.each<[string, Partial<PageGlobals>, zoom: number, place: readonly number[]]>([
  ['the whole world without a home', { homeLocation: [0, 0], center: [0, 0], resolution: 1 }, 2, NOWHERE],
  ['the whole world, too, where the open sea was left', { homeLocation: [0, 0], center: [0, 0], zoom: 16 }, 2, NOWHERE],
  ['the home that was chosen since', { homeLocation: [4.9, 52.3], center: [0, 0], zoom: 2 }, 16, HOME],
  ['the home', { homeLocation: [4.9, 52.3], center: [4.9, 52.3] }, 16, HOME],
  ['what was left', { homeLocation: [4.9, 52.3], center: [0, 51.5], zoom: 12 }, 12, QUAY],
])('a map opens with %s', (_, globals, zoom, place) => {
  // `given` outlives a row. Without this reset the fourth row would inherit zoom 2 from the third,
  // instead of opening at 16.
  Object.assign(given, { zoom: undefined, resolution: undefined }, globals);
  const view = createView();
  expect(view.getZoom()).toBe(zoom);
  expect(view.getCenter()).toEqual(earth.place([...place] as [number, number]));
});
