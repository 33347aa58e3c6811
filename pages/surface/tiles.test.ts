/*
 * Exercises `tileLayer` without a network or a real map: `fetch`, the page's `postMessage` and,
 * where needed, images and the canvas are replaced, and most load events are dispatched by hand.
 * The tests look at whether a tile stays in the renderer's cache, which address its image has, and
 * what the app is told. Each test chooses fake or real timers for itself, since waiting is a large
 * part of what is checked.
 */
import type ImageTile from 'ol/ImageTile';
import TileState from 'ol/TileState';
import { DROP } from 'ol/structs/PriorityQueue';
import { getCacheKey } from 'ol/tilecoord';
import { until } from '../../scripts/testing/until';
import type { MapLayer } from '../../src/data/drawings/pageContract';
import { tileLayer, type Tiles } from './tiles';

const LAYER: MapLayer = {
  id: 'hydrants',
  name: 'Hydrants',
  protocol: 'xyz',
  projection: 'EPSG:3857',
  options: { direct: { url: 'https://tiles.test/{z}/{x}/{y}.png' } },
};

const told = jest.fn();
// Imports are run before this line, so the code under test must read these globals when it needs
// them, not when it is loaded.
Object.assign(globalThis, { failedToLoad: 'Failed to load', ReactNativeWebView: { postMessage: told } });
beforeEach(() => told.mockClear());

/** As the map holds it until it is to be asked for anew, when it comes into view again. */
const hold = (tiles: Tiles) => {
  const tile = { getTileCoord: () => [3, 2, 1], getState: () => TileState.ERROR };
  const [source, held] = [tiles.getSource()!, tiles.getRenderer()!.getTileCache()];
  const key = getCacheKey(source, source.getKey(), 3, 2, 1);
  held.set(key, tile as never);
  return { tile, source, isHeld: () => held.containsKey(key) };
};

/**
 * Never answers; it rejects only when the caller aborts, and without a signal it stays pending.
 */
const silence: typeof fetch = (_, { signal } = {}) => new Promise((_resolve, reject) => signal?.addEventListener('abort', reject));
const late = (status: number) => () => new Promise<Partial<Response>>((resolve) => setTimeout(resolve, 5000, { status }));

test.each<[string, unknown, boolean]>([
  ['that the server does not have is not asked for again', async () => ({ status: 404 }), false],
  ['that the server does not have, as it says late, is not asked for again', late(404), false],
  ['that the server could not give is asked for again', async () => ({ status: 503 }), true],
  ['that was lost on its way is asked for again', () => Promise.reject(new TypeError('No network')), true],
  ['of which nothing is heard is asked for again', silence, true],
])('a tile %s, and only then its layer has failed', async (_, reply, isAsked) => {
  jest.useFakeTimers();
  const ask = jest.spyOn(globalThis, 'fetch').mockImplementation(reply as typeof fetch);
  const { tile, source, isHeld } = hold(tileLayer(LAYER));
  source.dispatchEvent({ type: 'tileloaderror', tile } as never);
  // These 21 seconds outlast the late answer, which takes 5. The silent row passes only if the
  // request is given up within them.
  await jest.advanceTimersByTimeAsync(21_000);
  expect(ask).toHaveBeenCalledWith('https://tiles.test/3/2/1.png', expect.objectContaining({ credentials: 'omit' }));
  // A failed tile that stays in the cache is not asked for again; one that was removed is made
  // anew. So 404 leaves it held and tells nothing, while 503 removes it and sends one message.
  expect(isHeld()).toBe(!isAsked);
  expect(told).toHaveBeenCalledTimes(Number(isAsked));
});

test('a silent tile gives its place in the queue back, later each time', async () => {
  // `setImmediate` stays real, so that the loop below can let pending promises run while the faked
  // clock stands still.
  jest.useFakeTimers({ doNotFake: ['setImmediate'] });
  const fetch = jest.spyOn(globalThis, 'fetch').mockClear();
  const source = tileLayer(LAYER).getSource()!;
  const image = Object.assign(new EventTarget(), { src: '' });
  const tile = { getTileCoord: () => [3, 2, 1], getImage: () => image };
  // The same tile fails twice, and its time doubles: after 19,999 ms the address is still there,
  // at 20,000 it is gone, and the second round takes 40,000.
  for (const seconds of [20, 40]) {
    source.getTileLoadFunction()(tile as never, 'https://tiles.test/3/2/1.png');
    while (!image.src) await new Promise(setImmediate);
    await jest.advanceTimersByTimeAsync(1000 * seconds - 1);
    expect(image.src).toBe('https://tiles.test/3/2/1.png');
    await jest.advanceTimersByTimeAsync(1);
    expect(image.src).toBe('');
    // This image fires no error when its address is emptied, so the failure is reported by hand
    // before the next round.
    source.dispatchEvent({ type: 'tileloaderror', tile } as never);
  }
  // Nor does it take another connection to be asked why.
  expect(fetch).not.toHaveBeenCalled();
});

/** Fails without an address, as a browser's does. */
class FakeImage extends EventTarget {
  private address = '';
  get src() {
    return this.address;
  }
  set src(address: string) {
    this.address = address;
    // The error comes in a later turn, after the code that emptied the address has run on.
    if (!address) setTimeout(() => this.dispatchEvent(new Event('error')));
  }
}

test('of the organisation’s own server, a tile that has left the view before its turn gives it to one that is in view', async () => {
  jest.useRealTimers();
  const canvas = { getContext: () => ({ fillRect: () => {}, canvas }) };
  Object.assign(globalThis, { Image: FakeImage, document: { createElement: () => canvas }, proxyOrigin: 'https://own.test' });
  const tiles = tileLayer({ ...LAYER, options: { direct: { url: '/{z}/{x}/{y}.png' } } });
  let inView: unknown[] = [];
  tiles.setMapInternal({ getTilePriority: (tile: unknown) => (inView.includes(tile) ? 1 : DROP) } as never);
  const [source, held] = [tiles.getSource()!, tiles.getRenderer()!.getTileCache()];
  const keyOf = (x: number) => getCacheKey(source, source.getKey(), 4, x, 1);
  const all = [0, 1, 2, 3, 4, 5].map((x) => source.getTile(4, x, 1, 1, source.getProjection()!) as ImageTile);
  const imageOf = (x: number) => all[x].getImage() as HTMLImageElement;
  const asked = () => all.flatMap((_, x) => (imageOf(x).src ? [x] : []));

  inView = all;
  all.forEach((tile, x) => {
    held.set(keyOf(x), tile);
    tile.load();
  });
  await until(() => asked().length === 4);
  // Four of the six tiles have an address; 4 and 5 are waiting. Now only 5 is in view, so when 0
  // has loaded, its place passes over 4 and goes to 5. Tile 0 keeps its address and is still
  // counted in `asked`.
  inView = all.slice(5);
  imageOf(0).dispatchEvent(new Event('load'));
  await until(() => asked().includes(5));
  expect(asked()).toEqual([0, 1, 2, 3, 5]);
  // It is asked for anew when it comes back into view.
  await until(() => !held.containsKey(keyOf(4)));
});

test.each([
  ['of which nothing comes is told once', 0, 1],
  ['of which some tiles have come is not', 1, 0],
])('a layer %s', async (_, loaded, times) => {
  jest.useFakeTimers();
  jest.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('', { status: 403 }));
  const source = tileLayer(LAYER).getSource()!;
  const [good, bad, worse] = Array.from({ length: 3 }, () => ({ getTileCoord: () => [3, 2, 1] }));
  if (loaded) source.dispatchEvent({ type: 'tileloadend', tile: good } as never);
  for (const tile of [bad, worse]) source.dispatchEvent({ type: 'tileloaderror', tile } as never);
  await jest.advanceTimersByTimeAsync(5000);
  // Two tiles fail in both rows. With `times` 1 exactly one message is expected for them together,
  // with 0 the list of calls has to be empty.
  expect(told.mock.calls).toEqual(Array(times).fill([expect.stringContaining('Hydrants: Failed to load')]));
});
