import type { MapLayer } from '../../src/data/drawings/pageContract';
import { tileLayer } from './tiles';

const LAYER: MapLayer = {
  id: 'hydrants',
  name: 'Hydrants',
  protocol: 'xyz',
  projection: 'EPSG:3857',
  options: { direct: { url: 'https://tiles.test/{z}/{x}/{y}.png' } },
};

const told = jest.fn();
Object.assign(globalThis, { failedToLoad: 'Failed to load', ReactNativeWebView: { postMessage: told } });
beforeEach(() => told.mockClear());

test.each<[string, () => Promise<Partial<Response>>, number]>([
  ['that the server does not have is not asked for again', async () => ({ status: 404 }), 0],
  ['that the server could not give is asked for again', async () => ({ status: 503 }), 1],
  ['that was lost on its way is asked for again', () => Promise.reject(new TypeError('No network')), 1],
  ['of which nothing is heard is asked for again', () => new Promise(() => {}), 1],
])('a tile %s', async (_, reply, times) => {
  jest.useFakeTimers();
  const ask = jest.spyOn(globalThis, 'fetch').mockImplementation(reply as typeof fetch);
  const tile = { getTileCoord: () => [3, 2, 1], load: jest.fn() };
  tileLayer(LAYER)
    .getSource()!
    .dispatchEvent({ type: 'tileloaderror', tile } as never);
  await jest.advanceTimersByTimeAsync(1000);
  expect(ask).toHaveBeenCalledWith('https://tiles.test/3/2/1.png', expect.objectContaining({ credentials: 'omit' }));
  expect(tile.load).toHaveBeenCalledTimes(times);
});

test('a silent tile gives its place in the queue back, later each time', async () => {
  jest.useFakeTimers({ doNotFake: ['setImmediate'] });
  const source = tileLayer(LAYER).getSource()!;
  const image = Object.assign(new EventTarget(), { src: '' });
  const tile = { getTileCoord: () => [3, 2, 1], getImage: () => image, load: jest.fn() };
  for (const seconds of [20, 40]) {
    source.getTileLoadFunction()(tile as never, 'https://tiles.test/3/2/1.png');
    while (!image.src) await new Promise(setImmediate);
    await jest.advanceTimersByTimeAsync(1000 * seconds - 1);
    expect(image.src).toBe('https://tiles.test/3/2/1.png');
    await jest.advanceTimersByTimeAsync(1);
    expect(image.src).toBe('');
    source.dispatchEvent({ type: 'tileloaderror', tile } as never);
  }
});

test.each([
  ['of which nothing comes is told once', 0, 1],
  ['of which some tiles have come is not', 1, 0],
])('a layer %s', async (_, loaded, times) => {
  jest.useFakeTimers();
  jest.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('', { status: 403 }));
  const source = tileLayer(LAYER).getSource()!;
  const [good, bad, worse] = Array.from({ length: 3 }, () => ({ getTileCoord: () => [3, 2, 1], load: jest.fn() }));
  if (loaded) source.dispatchEvent({ type: 'tileloadend', tile: good } as never);
  for (const tile of [bad, worse]) source.dispatchEvent({ type: 'tileloaderror', tile } as never);
  await jest.advanceTimersByTimeAsync(5000);
  expect(told.mock.calls).toEqual(Array(times).fill([expect.stringContaining('Hydrants: Failed to load')]));
});
