import type Map from 'ol/Map';
import {
  METADATA,
  OfflineViewState,
  type Extent,
  type MapLayer,
  type MapOperations,
  type OfflineViewInfo,
  type Storage,
  type TileProgress,
  type ZoomTileCounts,
} from '../../src/data/drawings/pageContract';
import { post } from './app';
import { tileLayer, tilesIn, type Tiles } from './tiles';
import { TileStore, type Level, type StoredView } from './tileStore';

const PROJECTION = 'EPSG:3857';
const AT_ONCE = 6;
/** On a dead line a request may hang for ever, and the whole download with it. */
const TILE_LIMIT = 20_000;
/** Somebody drives through a tunnel: between its attempts a tile waits. */
const PAUSES = [1000, 4000, 10_000];
const REPORT_EVERY = 400;

type Offer = { layer: MapLayer; tiles: Tiles; extent: Extent; levels: Level[] };

const storage = async (): Promise<Storage> => {
  const { usage, quota } = (await navigator.storage?.estimate().catch(() => undefined)) ?? {};
  return { usage, quota };
};

const keyOf = (layerId: string, place: number[]) => [layerId, ...place].join('/');

const placesIn = (levels: Level[]) =>
  levels.flatMap(({ zoom, minX, maxX, minY, maxY }) => {
    const places: number[][] = [];
    for (let x = minX; x <= maxX; x++) for (let y = minY; y <= maxY; y++) places.push([zoom, x, y]);
    return places;
  });

/** Ends with the other signal, or after so long. Web views of phones that have not been updated for long cannot join signals. */
const within = (ms: number, signal: AbortSignal) => {
  const joined = new AbortController();
  const end = () => {
    clearTimeout(timer);
    signal.removeEventListener('abort', end);
    joined.abort();
  };
  const timer = setTimeout(end, ms);
  signal.addEventListener('abort', end);
  if (signal.aborted) end();
  return { signal: joined.signal, end };
};

/** Nothing when the server has no such tile, or sends a page in its place. */
const askForTile = async (address: string, credentials: RequestCredentials, signal: AbortSignal) => {
  const limit = within(TILE_LIMIT, signal);
  try {
    const response = await fetch(address, { credentials, signal: limit.signal });
    if (response.status >= 500) throw new Error(`${response.status}`);
    const tile = await response.blob();
    return response.ok && tile.type.startsWith('image/') ? tile : undefined;
  } finally {
    limit.end();
  }
};

/** Ends early when nobody waits any more. */
const rest = (pause: number, signal: AbortSignal) =>
  new Promise<void>((resolve) => {
    const { signal: over } = within(pause, signal);
    if (over.aborted) resolve();
    else over.addEventListener('abort', () => resolve());
  });

const fetchTile = async (address: string, credentials: RequestCredentials, signal: AbortSignal) => {
  for (let attempt = 0; ; attempt++) {
    try {
      return await askForTile(address, credentials, signal);
    } catch (error) {
      if (signal.aborted || attempt === PAUSES.length) throw error;
      await rest(PAUSES[attempt], signal);
    }
  }
};

/** Keeps parts of the map on the device. */
export const createOfflineViews = (map: Map, current: () => { layer: MapLayer; tiles: Tiles } | undefined) => {
  let offer: Offer | undefined;
  let running: { id: string; controller: AbortController } | undefined;

  const download = async ({ name, zoomTileCounts }: { name: string; zoomTileCounts: ZoomTileCounts }) => {
    if (!offer) return;
    running?.controller.abort();
    const { layer, tiles, extent } = offer;
    const controller = new AbortController();
    const { signal } = controller;
    const mine = (running = { id: crypto.randomUUID(), controller });
    const view: StoredView = {
      ...{ id: mine.id, name, layerId: layer.id, created: new Date().toISOString(), extent, projection: PROJECTION },
      ...{ zoomTileCounts, state: OfflineViewState.DOWNLOADING, upToZoomLevel: Math.max(...Object.keys(zoomTileCounts).map(Number)) },
      levels: offer.levels.filter(({ zoom }) => zoom in zoomTileCounts),
    };
    const progress: Record<string, TileProgress> = { [METADATA]: [1, 0, 0] };
    const totalProgress: TileProgress = [1, 0, 0];
    const count = (zoom: number, kind: 0 | 1 | 2) => {
      (progress[zoom] ??= [0, 0, 0])[kind] += 1;
      totalProgress[kind] += 1;
    };
    const report = async () =>
      post({ type: 'offlineViewDownloadProgress', download: { totalProgress, progress }, storage: await storage() });

    const source = tiles.getSource()!;
    const addressOf = source.getTileUrlFunction();
    const credentials = layer.isProxy ? 'include' : 'omit';
    /** Once none of those that are asked for at the same time comes any more, the others need not be tried. */
    let lost = 0;
    const keep = async (place: number[]) => {
      const [key, address] = [keyOf(layer.id, place), addressOf(place, 1, source.getProjection()!) ?? ''];
      if (await TileStore.hasTile(key)) return 1;
      const tile = await fetchTile(address, credentials, signal).then(
        (answer) => {
          lost = 0;
          return answer;
        },
        () => void (lost += 1),
      );
      if (tile) await TileStore.saveTile(key, tile);
      return tile ? 0 : 2;
    };
    // From afar to near: what has come when it is broken off is of use.
    const queue = placesIn(view.levels).values();
    const work = async () => {
      for (const place of queue) {
        if (signal.aborted || lost >= AT_ONCE) return;
        const kind = await keep(place);
        if (!signal.aborted) count(place[0], kind);
      }
    };
    const reporting = setInterval(report, REPORT_EVERY);
    let state: number = OfflineViewState.ERROR;
    try {
      await TileStore.saveView(view);
      await Promise.all(Array.from({ length: AT_ONCE }, work));
      if (signal.aborted) state = OfflineViewState.CANCELLED;
      else if (totalProgress[2] === 0) state = OfflineViewState.DOWNLOADED;
      await TileStore.saveView({ ...view, state });
    } catch {
      // The device has no room, or keeps nothing at all: the state says so, and nothing more is asked for.
      state = OfflineViewState.ERROR;
      controller.abort();
    }
    clearInterval(reporting);
    if (running === mine) {
      running = undefined;
      await report();
    }
    post({ type: 'offlineViewDownloadCompleted', viewId: view.id, name, state });
  };

  /** What the page has left in the middle of a download has not come. */
  const views = async () =>
    (await TileStore.views()).map(({ levels, ...view }): OfflineViewInfo => {
      const isBroken = view.state === OfflineViewState.DOWNLOADING && view.id !== running?.id;
      return isBroken ? { ...view, state: OfflineViewState.ERROR } : view;
    });

  /** Takes the tiles along that no other view needs. */
  const remove = async (id: string) => {
    const stored = await TileStore.views();
    const view = stored.find((one) => one.id === id);
    if (!view) return;
    await TileStore.deleteView(id);
    const keysOf = ({ layerId, levels }: StoredView) => placesIn(levels).map((place) => keyOf(layerId, place));
    const needed = new Set(stored.filter((one) => one !== view && one.layerId === view.layerId).flatMap(keysOf));
    await TileStore.deleteTiles(keysOf(view).filter((key) => !needed.has(key)));
  };

  const operations: Pick<
    MapOperations,
    | 'createOfflineView'
    | 'downloadOfflineView'
    | 'cancelDownloadOfflineView'
    | 'getOfflineViews'
    | 'deleteOfflineView'
    | 'deleteOfflineViews'
  > = {
    createOfflineView: async () => {
      const shown = current();
      if (!shown) return;
      const extent = map.getView().calculateExtent(map.getSize()) as Extent;
      // A layer of its own: the one that is shown may go meanwhile.
      const tiles = tileLayer(shown.layer);
      const levels = tilesIn(tiles, extent);
      offer = { layer: shown.layer, tiles, extent, levels };
      const counts = levels.map(({ zoom, minX, maxX, minY, maxY }) => [zoom, (maxX - minX + 1) * (maxY - minY + 1)]);
      const zoomTileCounts: ZoomTileCounts = { [METADATA]: 1, ...Object.fromEntries(counts) };
      post({
        type: 'offlineViewCreated',
        ...{ layerId: shown.layer.id, projection: PROJECTION, extent, zoomTileCounts, storage: await storage() },
      });
    },
    downloadOfflineView: (wanted) => void download(wanted),
    cancelDownloadOfflineView: () => running?.controller.abort(),
    getOfflineViews: async () => post({ type: 'offlineViews', info: await views().catch(() => []) }),
    deleteOfflineView: ({ id }) => void remove(id),
    deleteOfflineViews: () => void TileStore.clear(),
  };
  return operations;
};
