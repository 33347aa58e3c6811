import type Map from 'ol/Map';
import {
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
import { TileStore } from './tileStore';

const PROJECTION = 'EPSG:3857';
/** What describes the layer counts like a tile of its own level. */
const METADATA = '-1';
const AT_ONCE = 6;
/** On a dead line a request may hang for ever, and the whole download with it. */
const TILE_LIMIT = 20_000;
const ATTEMPTS = 3;
const REPORT_EVERY = 400;

type Offer = { layer: MapLayer; tiles: Tiles; extent: Extent };
type Wanted = { zoom: string; key: string; address: string };

const storage = async (): Promise<Storage> => {
  const { usage, quota } = (await navigator.storage?.estimate().catch(() => undefined)) ?? {};
  return { usage, quota };
};

const keyOf = (layerId: string, place: number[]) => [layerId, ...place].join('/');

const wantedTiles = ({ layer, tiles, extent }: Offer, counts: ZoomTileCounts): Wanted[] => {
  const source = tiles.getSource()!;
  const addressOf = source.getTileUrlFunction();
  return tilesIn(tiles, extent).flatMap(({ zoom, range }) => {
    const wanted: Wanted[] = [];
    if (!(zoom in counts)) return wanted;
    for (let x = range.minX; x <= range.maxX; x++) {
      for (let y = range.minY; y <= range.maxY; y++) {
        const place = [zoom, x, y];
        wanted.push({ zoom: String(zoom), key: keyOf(layer.id, place), address: addressOf(place, 1, source.getProjection()!) ?? '' });
      }
    }
    return wanted;
  });
};

const fetchTile = async (address: string, credentials: RequestCredentials, signal: AbortSignal): Promise<Blob> => {
  for (let attempt = 1; ; attempt++) {
    try {
      const response = await fetch(address, { credentials, signal: AbortSignal.any([signal, AbortSignal.timeout(TILE_LIMIT)]) });
      if (!response.ok) throw new Error(`${response.status}`);
      return await response.blob();
    } catch (error) {
      if (attempt === ATTEMPTS || signal.aborted) throw error;
    }
  }
};

/** Keeps parts of the map on the device. */
export const createOfflineViews = (map: Map, current: () => { layer: MapLayer; tiles: Tiles } | undefined) => {
  let offer: Offer | undefined;
  let running: AbortController | undefined;

  const download = async ({ name, zoomTileCounts }: { name: string; zoomTileCounts: ZoomTileCounts }) => {
    if (!offer || running) return;
    const controller = (running = new AbortController());
    const { layer, extent } = offer;
    const view: OfflineViewInfo = {
      ...{ id: crypto.randomUUID(), name, layerId: layer.id, created: new Date().toISOString(), extent, projection: PROJECTION },
      ...{ zoomTileCounts, state: OfflineViewState.DOWNLOADING, upToZoomLevel: Math.max(...Object.keys(zoomTileCounts).map(Number)) },
    };
    const progress: Record<string, TileProgress> = { [METADATA]: [1, 0, 0] };
    const totalProgress: TileProgress = [1, 0, 0];
    const count = (zoom: string, kind: 0 | 1 | 2) => {
      (progress[zoom] ??= [0, 0, 0])[kind] += 1;
      totalProgress[kind] += 1;
    };
    const report = async () =>
      post({ type: 'offlineViewDownloadProgress', download: { totalProgress, progress }, storage: await storage() });

    const queue = wantedTiles(offer, zoomTileCounts);
    const work = async () => {
      for (let tile = queue.pop(); tile && !controller.signal.aborted; tile = queue.pop()) {
        const { zoom, key, address } = tile;
        if (await TileStore.hasTile(key)) count(zoom, 1);
        else {
          await fetchTile(address, layer.isProxy ? 'include' : 'omit', controller.signal)
            .then((blob) => TileStore.saveTile(key, blob))
            .then(
              () => count(zoom, 0),
              () => count(zoom, 2),
            );
        }
      }
    };
    const reporting = setInterval(report, REPORT_EVERY);
    let state: number = OfflineViewState.ERROR;
    try {
      await TileStore.saveView(view);
      await Promise.all(Array.from({ length: AT_ONCE }, work));
      if (controller.signal.aborted) state = OfflineViewState.CANCELLED;
      else if (totalProgress[2] === 0) state = OfflineViewState.DOWNLOADED;
      await TileStore.saveView({ ...view, state });
    } catch {
      // The device has no room, or keeps nothing at all: the state says so.
      state = OfflineViewState.ERROR;
    }
    clearInterval(reporting);
    running = undefined;
    await report();
    post({ type: 'offlineViewDownloadCompleted', viewId: view.id, name, state });
  };

  /** Takes the tiles along that no other view needs. */
  const remove = async (id: string) => {
    const views = await TileStore.views();
    const view = views.find((one) => one.id === id);
    if (!view) return;
    await TileStore.deleteView(id);
    const { layer, tiles } = current() ?? {};
    if (!layer || !tiles) return;
    const keysOf = ({ layerId, extent, zoomTileCounts }: OfflineViewInfo) =>
      wantedTiles({ layer: { ...layer, id: layerId }, tiles, extent }, zoomTileCounts).map(({ key }) => key);
    const others = views.filter((one) => one !== view && one.layerId === view.layerId);
    const needed = new Set(others.flatMap(keysOf));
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
      offer = { layer: shown.layer, tiles: tileLayer(shown.layer), extent };
      const counts = tilesIn(offer.tiles, extent).map(({ zoom, range }) => [
        zoom,
        (range.maxX - range.minX + 1) * (range.maxY - range.minY + 1),
      ]);
      const zoomTileCounts: ZoomTileCounts = { [METADATA]: 1, ...Object.fromEntries(counts) };
      post({
        type: 'offlineViewCreated',
        ...{ layerId: shown.layer.id, projection: PROJECTION, extent, zoomTileCounts, storage: await storage() },
      });
    },
    downloadOfflineView: (wanted) => void download(wanted),
    cancelDownloadOfflineView: () => running?.abort(),
    getOfflineViews: async () => post({ type: 'offlineViews', info: await TileStore.views().catch(() => []) }),
    deleteOfflineView: ({ id }) => void remove(id),
    deleteOfflineViews: () => void TileStore.clear(),
  };
  return operations;
};
