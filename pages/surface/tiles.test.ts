import type { MapLayer } from '../../src/data/drawings/pageContract';
import { tileLayer } from './tiles';

const LAYER: MapLayer = {
  id: 'hydrants',
  name: 'Hydrants',
  protocol: 'xyz',
  projection: 'EPSG:3857',
  options: { direct: { url: 'https://tiles.test/{z}/{x}/{y}.png' } },
};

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
