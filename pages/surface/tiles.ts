import type ImageTile from 'ol/ImageTile';
import type Tile from 'ol/Tile';
import TileState from 'ol/TileState';
import { getIntersection, isEmpty, wrapAndSliceX } from 'ol/extent';
import TileLayer from 'ol/layer/Tile';
import { get as getProjection, transformExtent } from 'ol/proj';
import XYZ from 'ol/source/XYZ';
import { DROP } from 'ol/structs/PriorityQueue';
import { getCacheKey } from 'ol/tilecoord';
import { getUid } from 'ol/util';
import { pauseAfter } from '../../src/core/numbers';
import type { Extent, MapLayer } from '../../src/data/drawings/pageContract';
import { accessOf, projectionOf } from '../../src/data/drawings/projections';
import { given, tellUnloaded } from './app';
import { askForTile, limitOf } from './askForTile';
import { keyOf, TileStore, type Level } from './tileStore';
import { inTurn, isOwnServer, type Asker } from './turns';

/** Addresses may leave the server out. What stands in braces is for the tile. */
const addressOf = (url = '') => (/^https?:/.test(url) ? url : `${given.proxyOrigin}${url.startsWith('/') ? '' : '/'}${url}`);

const show = (image: HTMLImageElement, picture: Blob) => {
  const address = URL.createObjectURL(picture);
  image.addEventListener('load', () => URL.revokeObjectURL(address), { once: true });
  image.src = address;
};

/** The map waits for few tiles at a time, so one that never comes keeps others from coming. */
const ask = (image: HTMLImageElement, address: string, limit: number, giveUp: () => void) =>
  new Promise<void>((resolve) => {
    const timer = setTimeout(() => {
      giveUp();
      // Without an address the image counts as failed.
      image.src = '';
    }, limit);
    const end = () => {
      clearTimeout(timer);
      resolve();
    };
    for (const type of ['load', 'error']) image.addEventListener(type, end, { once: true });
    image.src = address;
  });

const RENEWAL: Asker = { line: 'renewal' };

/** What is kept on the device is there at once. It stands in until the server's has come, which takes its place: on the device, too. */
const loadTile = async (layer: MapLayer, key: string, tile: ImageTile, address: string, begin: () => void, renewed: () => void) => {
  const image = tile.getImage() as HTMLImageElement;
  const kept = await TileStore.tile(key).catch(() => undefined);
  if (!kept?.tile.size) return begin();
  show(image, kept.tile);
  const newer = await askForTile(layer, address, RENEWAL).catch(() => undefined);
  if (!newer?.size) return;
  const successor = new Image();
  successor.onload = () => {
    tile.setImage(successor);
    renewed();
    // On a full device the old one stays.
    TileStore.renewTile(key, newer).catch(() => undefined);
  };
  show(successor, newer);
};

/** Tiles of a layer, in whatever projection they come. */
export const tileLayer = (layer: MapLayer, line: 'ground' | 'above' = 'ground') => {
  const { url, maxExtent, minZoom, maxZoom } = accessOf(layer);
  /** Tile → how often it has failed. */
  const failures = new Map<string, number>();
  const silent = new WeakSet<Tile>();
  /** Those that had left the view before their turn came. */
  const left = new WeakSet<Tile>();
  // Of several layers above the ground, one that never answers must not hold all turns.
  const asker: Asker = { line, isSilent: line === 'above' };
  const source = new XYZ({
    url: addressOf(url),
    projection: projectionOf(layer),
    minZoom,
    maxZoom,
    tilePixelRatio: layer.hd ? 2 : 1,
    // Without it the browser would not hand out a picture of the map. Only our own server knows who asks.
    crossOrigin: layer.isProxy ? 'use-credentials' : 'anonymous',
    tileLoadFunction: (tile, address) => {
      // Whoever has moved the map around the world sees the same tiles.
      const place = source.getTileCoordForTileUrlFunction(tile.getTileCoord()) ?? tile.getTileCoord();
      const limit = limitOf((failures.get(cacheKeyOf(tile)) ?? 0) + 1);
      const image = (tile as ImageTile).getImage() as HTMLImageElement;
      const load = async () => {
        // Only the organisation's own server lets it wait.
        if (!isOwnServer(address) || isInView(tile)) return ask(image, address, limit, () => silent.add(tile));
        left.add(tile);
        image.src = '';
      };
      const begin = () => void inTurn(address, asker, load);
      void loadTile(layer, keyOf(layer.id, place), tile as ImageTile, address, begin, () => tiles.changed());
    },
  });
  const cacheKeyOf = (tile: Tile) => {
    const [z, x, y] = tile.getTileCoord();
    return getCacheKey(source, source.getKey(), z, x, y);
  };
  const isInView = (tile: Tile) => {
    const map = tiles.getMapInternal();
    if (!map) return false;
    // In another projection it is a part of those that the map knows.
    const isPart = tiles.getRenderer()!.getSourceTileCache().containsKey(cacheKeyOf(tile));
    return isPart || map.getTilePriority(tile, getUid(source), [0, 0], 1) !== DROP;
  };
  /** In its turn, and only while it is in view: the places of a silent layer are few, and a browser has not many more connections. */
  const askAnew = (tile: Tile) => {
    const renderer = tiles.getRenderer()!;
    const [shown, parts] = [renderer.getTileCache(), renderer.getSourceTileCache()];
    const key = cacheKeyOf(tile);
    if (parts.containsKey(key)) {
      // In another projection a tile is made of several, and has failed with them.
      parts.remove(key);
      shown.forEach((made, place) => made.getState() === TileState.ERROR && shown.remove(place));
    } else if (shown.containsKey(key)) shown.remove(key);
    tiles.changed();
  };
  /** Whether there is something to see, or it has been told that there is not. */
  let isSettled = false;
  source.on('tileloadend', () => {
    isSettled = true;
    asker.isSilent = false;
  });
  source.on('tileloaderror', ({ tile }) => {
    if (left.has(tile)) return askAnew(tile);
    asker.isSilent = silent.has(tile);
    const key = cacheKeyOf(tile);
    const tries = (failures.get(key) ?? 0) + 1;
    failures.set(key, tries);
    const tryAgain = () =>
      setTimeout(() => {
        if (!isSettled) tellUnloaded(layer);
        isSettled = true;
        askAnew(tile);
      }, pauseAfter(tries));
    if (silent.has(tile)) return void tryAgain();
    // The image does not tell why it has failed.
    const address = source.getTileUrlFunction()(tile.getTileCoord(), 1, source.getProjection()!) ?? '';
    askForTile(layer, address, asker).then((answer) => answer?.size !== 0 && tryAgain(), tryAgain);
  });
  // What lies around the view is there before the finger has moved the map, and coarse tiles stand in for those that cannot be had.
  const extent = maxExtent && transformExtent(maxExtent, layer.projection, 'EPSG:3857');
  const tiles = new TileLayer({ source, extent, preload: Infinity });
  return tiles;
};

export type Tiles = ReturnType<typeof tileLayer>;

/** Which tiles show a part of the map. One that crosses the edge of the world is cut there. */
export const tilesIn = (tiles: Tiles, extent: Extent) => {
  const source = tiles.getSource()!;
  const grid = source.getTileGrid()!;
  const pieces = wrapAndSliceX([...extent], getProjection('EPSG:3857')!)
    .map((piece) => getIntersection(transformExtent(piece, 'EPSG:3857', source.getProjection()!), grid.getExtent()!))
    .filter((piece) => !isEmpty(piece));
  const levels = Array.from({ length: grid.getMaxZoom() - grid.getMinZoom() + 1 }, (_, step) => grid.getMinZoom() + step);
  return levels.flatMap((zoom) => pieces.map((piece): Level => ({ zoom, ...grid.getTileRangeForExtentAndZ(piece, zoom) })));
};
