import type ImageTile from 'ol/ImageTile';
import type Tile from 'ol/Tile';
import TileLayer from 'ol/layer/Tile';
import { transformExtent } from 'ol/proj';
import XYZ from 'ol/source/XYZ';
import { pauseAfter } from '../../src/core/numbers';
import type { Extent, MapLayer } from '../../src/data/drawings/pageContract';
import { accessOf, projectionOf } from '../../src/data/drawings/projections';
import { given } from './app';
import { TileStore, type Level } from './tileStore';

/** There is no such tile. Asking again and again, for all the gaps of a sparse layer, would fill a weak line. */
const GAP = new Set([204, 404, 410]);

/** Addresses may leave the server out. What stands in braces is for the tile. */
const addressOf = (url = '') => (/^https?:/.test(url) ? url : `${given.proxyOrigin}${url.startsWith('/') ? '' : '/'}${url}`);

/** What is kept on the device needs no network, and no waiting either. */
const loadTile = (layerId: string) => (tile: Tile, source: string) => {
  const image = (tile as ImageTile).getImage() as HTMLImageElement;
  const fromServer = () => void (image.src = source);
  TileStore.tile([layerId, ...tile.getTileCoord()].join('/')).then((kept) => {
    if (!kept) return fromServer();
    image.src = URL.createObjectURL(kept);
    image.addEventListener('load', () => URL.revokeObjectURL(image.src), { once: true });
  }, fromServer);
};

/** Tiles of a layer, in whatever projection they come. */
export const tileLayer = (layer: MapLayer) => {
  const { url, maxExtent, minZoom, maxZoom } = accessOf(layer);
  const source = new XYZ({
    url: addressOf(url),
    projection: projectionOf(layer),
    minZoom,
    maxZoom,
    tilePixelRatio: layer.hd ? 2 : 1,
    // Without it the browser would not hand out a picture of the map. Only our own server knows who asks.
    crossOrigin: layer.isProxy ? 'use-credentials' : 'anonymous',
    tileLoadFunction: loadTile(layer.id),
  });
  const failures = new WeakMap<Tile, number>();
  source.on('tileloaderror', ({ tile }) => {
    const tries = (failures.get(tile) ?? 0) + 1;
    failures.set(tile, tries);
    const again = setTimeout(() => tile.load(), pauseAfter(tries));
    // The image does not tell why it has failed.
    const address = source.getTileUrlFunction()(tile.getTileCoord(), 1, source.getProjection()!) ?? '';
    fetch(address, { credentials: layer.isProxy ? 'include' : 'omit' }).then(
      ({ status }) => GAP.has(status) && clearTimeout(again),
      () => undefined,
    );
  });
  // What lies around the view is there before the finger has moved the map, and coarse tiles stand in for those that cannot be had.
  const extent = maxExtent && transformExtent(maxExtent, layer.projection, 'EPSG:3857');
  return new TileLayer({ source, extent, preload: Infinity });
};

export type Tiles = ReturnType<typeof tileLayer>;

/** Which tiles show a part of the map. */
export const tilesIn = (tiles: Tiles, extent: Extent) => {
  const source = tiles.getSource()!;
  const grid = source.getTileGrid()!;
  const own = transformExtent(extent, 'EPSG:3857', source.getProjection()!);
  const levels = Array.from({ length: grid.getMaxZoom() - grid.getMinZoom() + 1 }, (_, step) => grid.getMinZoom() + step);
  return levels.map((zoom): Level => ({ zoom, ...grid.getTileRangeForExtentAndZ(own, zoom) }));
};
