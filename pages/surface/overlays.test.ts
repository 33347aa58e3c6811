/*
 * Loads one layer of features while the first two requests fail in a given way and later ones
 * succeed. Fake timers carry it through time limits and pauses, after which the scene shows
 * whether the features came and `told` how often the user heard of it.
 */
import type { MapLayer } from '../../src/data/drawings/pageContract';
import { createOverlays } from './overlays';
import { createScene } from './scene';
import { earth } from './space';

const told = jest.fn();
Object.assign(globalThis, { proxyOrigin: 'https://h', failedToLoad: 'Failed to load', ReactNativeWebView: { postMessage: told } });

const HYDRANTS: MapLayer = {
  id: 'hydrants',
  name: 'Hydrants',
  protocol: 'geojson',
  projection: 'EPSG:4326',
  options: { direct: { url: '/hydrants.json' } },
};
/**
 * The null is dropped when the features are read, so one item is expected.
 */
const DATA = { features: [null, { id: 1, geometry: { type: 'Point', coordinates: [5, 52] }, properties: {} }] };

/**
 * Settles only when its signal is aborted, so the time limit of the request has to end it.
 */
const silence: typeof fetch = (_, { signal } = {}) => new Promise((_, reject) => signal?.addEventListener('abort', reject));

test.each<[string, typeof fetch, boolean]>([
  ['a tunnel has swallowed comes', () => Promise.reject(new TypeError('No network')), true],
  ['a silent service keeps back comes', silence, true],
  ['the server refuses stays empty', async () => Response.json({}, { status: 403 }), false],
])('a layer that %s, and its user is told once', async (_, first, comes) => {
  jest.useFakeTimers();
  told.mockClear();
  jest
    .spyOn(globalThis, 'fetch')
    .mockImplementation(async () => Response.json(DATA))
    .mockImplementationOnce(first)
    .mockImplementationOnce(first);
  const scene = createScene(earth, jest.fn(), jest.fn());
  createOverlays({} as never, earth, scene).addOverlayLayer(HYDRANTS);
  // The asynchronous form lets promises settle between timers, which each new attempt depends on.
  await jest.advanceTimersByTimeAsync(100_000);
  expect(scene.items.size).toBe(comes ? 1 : 0);
  expect(told).toHaveBeenCalledTimes(1);
});
