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
import { askForTile, within } from './askForTile';
import { tileLayer, tilesIn, type Tiles } from './tiles';
import { keyOf, TileStore, type Level, type StoredView } from './tileStore';
import type { Asker } from './turns';

const PROJECTION = 'EPSG:3857';
const AT_ONCE = 6;
const DOWNLOAD: Asker = { line: 'download' };
/** Somebody drives through a tunnel: between its attempts a tile waits. */
const PAUSES = [1000, 4000, 10_000];
const REPORT_EVERY = 400;
/** Younger tiles are as good as new ones: a download that broke off goes on where it was. */
const DAY = 86_400_000;
/** The places of the three counts of a `TileProgress`. */
const [DONE, EXISTING, FAILED] = [0, 1, 2] as const;

type Offer = { layer: MapLayer; tiles: Tiles; extent: Extent; levels: Level[] };

const storage = async (): Promise<Storage> => {
  const { usage, quota } = (await navigator.storage?.estimate().catch(() => undefined)) ?? {};
  return { usage, quota };
};

/** One by one: of a province there are hundreds of millions. From afar to near: what has come when it is broken off is of use. */
function* placesIn(levels: Level[]) {
  for (const { zoom, minX, maxX, minY, maxY } of levels)
    for (let x = minX; x <= maxX; x++) for (let y = minY; y <= maxY; y++) yield [zoom, x, y];
}

/** Ends early when nobody waits any more. */
const rest = (pause: number, signal: AbortSignal) =>
  new Promise<void>((resolve) => {
    const { signal: over } = within(pause, signal);
    if (over.aborted) resolve();
    else over.addEventListener('abort', () => resolve());
  });

const fetchTile = async (layer: MapLayer, address: string, signal: AbortSignal) => {
  for (let attempt = 0; ; attempt++) {
    try {
      return await askForTile(layer, address, DOWNLOAD, { signal, cache: 'no-cache' });
    } catch (error) {
      if (signal.aborted || attempt === PAUSES.length) throw error;
      await rest(PAUSES[attempt], signal);
    }
  }
};

/** The highest level that is complete on the device. */
const upToZoomLevel = async ({ layerId, levels, state, zoomTileCounts }: StoredView) => {
  const zooms = Object.keys(zoomTileCounts).map(Number);
  for (const zoom of zooms.sort((a, b) => b - a)) {
    if (state === OfflineViewState.DOWNLOADED) return zoom;
    const whole = levels.filter((level) => level.zoom === zoom).map((level) => TileStore.isWhole(layerId, level));
    if ((await Promise.all(whole)).every(Boolean)) return zoom;
  }
  return Number(METADATA);
};

/** How the tiles of a download went. */
const createCounts = () => {
  const progress: Record<string, TileProgress> = { [METADATA]: [1, 0, 0] };
  const totalProgress: TileProgress = [1, 0, 0];
  return {
    add: (zoom: number, kind: typeof DONE | typeof EXISTING | typeof FAILED) => {
      (progress[zoom] ??= [0, 0, 0])[kind] += 1;
      totalProgress[kind] += 1;
    },
    hasFailed: () => totalProgress[FAILED] > 0,
    report: async () => post({ type: 'offlineViewDownloadProgress', download: { totalProgress, progress }, storage: await storage() }),
  };
};

/** Brings tiles of a layer onto the device. */
const createKeeper = ({ layer, tiles }: Offer, signal: AbortSignal) => {
  const source = tiles.getSource()!;
  const addressOf = source.getTileUrlFunction();
  let lost = 0;
  const ask = async (place: number[]) => {
    try {
      const answer = await fetchTile(layer, addressOf(place, 1, source.getProjection()!) ?? '', signal);
      lost = 0;
      return answer;
    } catch {
      lost += 1;
      return undefined;
    }
  };
  return {
    /** Once none of those that are asked for at the same time comes any more, the others need not be tried. */
    isLost: () => lost >= AT_ONCE,
    keep: async (place: number[]) => {
      const key = keyOf(layer.id, place);
      const old = await TileStore.tile(key);
      if (old && old.kept > Date.now() - DAY) return EXISTING;
      const tile = await ask(place);
      if (!tile) return FAILED;
      // A gap takes the place of no tile.
      if (tile.size > 0 || !old) await TileStore.saveTile(key, tile);
      return DONE;
    },
  };
};

/** Keeps parts of the map on the device. */
export const createOfflineViews = (map: Map, current: () => { layer: MapLayer; tiles: Tiles } | undefined) => {
  let offer: Offer | undefined;
  let running: { id: string; controller: AbortController; ended: Promise<unknown> } | undefined;

  /** Waits for what is still being written. */
  const stop = async () => {
    running?.controller.abort();
    await running?.ended;
  };

  /** Gives how it has ended. */
  const run = async (wanted: Offer, view: StoredView, controller: AbortController) => {
    const { signal } = controller;
    const counts = createCounts();
    const { keep, isLost } = createKeeper(wanted, signal);
    const places = placesIn(view.levels);
    const work = async () => {
      for (const place of places) {
        if (signal.aborted || isLost()) return;
        const kind = await keep(place);
        if (!signal.aborted) counts.add(place[0], kind);
      }
    };
    /** The device has no room, or keeps nothing at all. */
    let isFull = false;
    const giveUp = () => {
      isFull = true;
      controller.abort();
    };
    const reporting = setInterval(counts.report, REPORT_EVERY);
    await TileStore.holdRoom()
      .then(() => TileStore.saveView(view))
      .catch(giveUp);
    await Promise.all(Array.from({ length: AT_ONCE }, () => work().catch(giveUp)));
    await TileStore.giveRoomBack().catch(giveUp);
    clearInterval(reporting);
    await counts.report();
    const isBroken = isFull || (!signal.aborted && counts.hasFailed());
    const state = isBroken ? OfflineViewState.ERROR : signal.aborted ? OfflineViewState.CANCELLED : OfflineViewState.DOWNLOADED;
    // Without it the part counts as broken off, and it is.
    await TileStore.saveView({ ...view, state }).catch(() => undefined);
    return state;
  };

  const download = async ({ name, zoomTileCounts }: { name: string; zoomTileCounts: ZoomTileCounts }) => {
    const wanted = offer;
    if (!wanted) return;
    await stop();
    const view: StoredView = {
      id: crypto.randomUUID(),
      name,
      layerId: wanted.layer.id,
      created: new Date().toISOString(),
      extent: wanted.extent,
      projection: PROJECTION,
      zoomTileCounts,
      state: OfflineViewState.DOWNLOADING,
      levels: wanted.levels.filter(({ zoom }) => zoom in zoomTileCounts),
    };
    const controller = new AbortController();
    const ended = run(wanted, view, controller);
    running = { id: view.id, controller, ended };
    const state = await ended;
    running = undefined;
    post({ type: 'offlineViewDownloadCompleted', viewId: view.id, name, state });
  };

  const views = async (): Promise<OfflineViewInfo[]> => {
    const stored = (await TileStore.views()).filter(({ isDeleted }) => !isDeleted);
    const listed = stored.map(async ({ levels, ...view }) => {
      // What the page has left in the middle of a download has not come.
      const isBroken = view.state === OfflineViewState.DOWNLOADING && view.id !== running?.id;
      const state = isBroken ? OfflineViewState.ERROR : view.state;
      return { ...view, state, upToZoomLevel: await upToZoomLevel({ ...view, levels }) };
    });
    return (await Promise.all(listed)).sort((a, b) => a.created.localeCompare(b.created));
  };

  /** Takes the tiles along that no other part needs. */
  const clean = async () => {
    const deleted = (await TileStore.views()).filter(({ isDeleted }) => isDeleted);
    if (deleted.length === 0) return;
    for (let last: string | undefined = ''; last !== undefined; last = await TileStore.clean(last));
    await Promise.all(deleted.map(({ id }) => TileStore.deleteView(id)));
  };
  // The page before may have been left in the middle of a download, or of a deletion.
  void TileStore.giveRoomBack()
    .then(clean)
    .catch(() => undefined);

  /** One of them, or all. */
  const remove = async (id?: string) => {
    if (!id || id === running?.id) await stop();
    const meant = (await TileStore.views()).filter((view) => !id || view.id === id);
    await Promise.all(meant.map((view) => TileStore.saveView({ ...view, isDeleted: true })));
    await clean();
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
      const zoomTileCounts: ZoomTileCounts = { [METADATA]: 1 };
      for (const { zoom, minX, maxX, minY, maxY } of levels)
        zoomTileCounts[zoom] = (zoomTileCounts[zoom] ?? 0) + (maxX - minX + 1) * (maxY - minY + 1);
      post({
        type: 'offlineViewCreated',
        layerId: shown.layer.id,
        projection: PROJECTION,
        extent,
        zoomTileCounts,
        storage: await storage(),
      });
    },
    downloadOfflineView: (wanted) => void download(wanted),
    cancelDownloadOfflineView: () => running?.controller.abort(),
    getOfflineViews: async () => post({ type: 'offlineViews', info: await views().catch(() => []) }),
    deleteOfflineView: ({ id }) => void remove(id),
    deleteOfflineViews: () => void remove(),
  };
  return operations;
};
