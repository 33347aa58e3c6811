import { openDB, type DBSchema, type IDBPDatabase } from 'idb';
import type { OfflineViewInfo } from '../../src/data/drawings/pageContract';

/** The tiles of a zoom level, from one corner to the other. There are two where a part crosses the edge of the world. */
export type Level = { zoom: number; minX: number; maxX: number; minY: number; maxY: number };

export type StoredView = Omit<OfflineViewInfo, 'upToZoomLevel'> & {
  levels: Level[];
  /** Its tiles are on their way out. */
  isDeleted?: true;
};

/** A tile with its date. An empty one says that the layer has none there. */
type KeptTile = { tile: Blob; kept: number };

interface Schema extends DBSchema {
  views: { key: string; value: StoredView };
  /** By "layer/z/x/y". The oldest ones are without a date. */
  tiles: { key: string; value: KeptTile | Blob };
}

let opened: Promise<IDBPDatabase<Schema>> | undefined;
const database = () =>
  (opened ??= openDB<Schema>('offline-maps', 1, {
    upgrade: (db) => {
      db.createObjectStore('views', { keyPath: 'id' });
      db.createObjectStore('tiles');
    },
  }));

export const keyOf = (layerId: string, place: number[]) => [layerId, ...place].join('/');

const isIn = ({ zoom, minX, maxX, minY, maxY }: Level, [z, x, y]: number[]) =>
  z === zoom && x >= minX && x <= maxX && y >= minY && y <= maxY;

/** So many tiles are looked through in one step: others wait for the store meanwhile. */
const STEP = 200;

/** Not a tile: room that is given back when the device is full. What a browser says of its free room is not true. */
const RESERVE = 'reserve';
const MEGABYTES = 50;

/** What of the map is kept for use without a network. */
export const TileStore = {
  views: async () => (await database()).getAll('views'),
  saveView: async (view: StoredView) => void (await (await database()).put('views', view)),
  deleteView: async (id: string) => (await database()).delete('views', id),

  tile: async (key: string): Promise<KeptTile | undefined> => {
    const found = await (await database()).get('tiles', key);
    return found instanceof Blob ? { tile: found, kept: 0 } : found;
  },
  saveTile: async (key: string, tile: Blob) => void (await (await database()).put('tiles', { tile, kept: Date.now() }, key)),
  /** Takes the place of the one that is there; somebody may have deleted it meanwhile. */
  renewTile: async (key: string, tile: Blob) => {
    const { store, done } = (await database()).transaction('tiles', 'readwrite');
    if ((await store.getKey(key)) !== undefined) await store.put({ tile, kept: Date.now() }, key);
    await done;
  },

  /** Whether each tile of a level is there. */
  isWhole: async (layerId: string, { zoom, minX, maxX, minY, maxY }: Level) => {
    const { store } = (await database()).transaction('tiles');
    for (let x = minX; x <= maxX; x++) {
      const column = keyOf(layerId, [zoom, x]);
      // "0" comes right behind "/". The numbers themselves are texts here, of which "10" comes before "9".
      const keys = await store.getAllKeys(IDBKeyRange.bound(`${column}/`, `${column}0`, false, true));
      const rows = keys.map((key) => Number(key.slice(column.length + 1))).filter((y) => y >= minY && y <= maxY);
      if (rows.length <= maxY - minY) return false;
    }
    return true;
  },

  /** Deletes, of the next tiles behind this one, those that lie in no kept part. Gives the last of them, or nothing at the end. */
  clean: async (after: string) => {
    const transaction = (await database()).transaction(['views', 'tiles'], 'readwrite');
    const tiles = transaction.objectStore('tiles');
    const keys = await tiles.getAllKeys(IDBKeyRange.lowerBound(after, true), STEP);
    const kept = (await transaction.objectStore('views').getAll()).filter(({ isDeleted }) => !isDeleted);
    const isNeeded = (key: string) => {
      const place = key.split('/').slice(-3).map(Number);
      if (key === RESERVE) return true;
      return kept.some(({ layerId, levels }) => key === keyOf(layerId, place) && levels.some((level) => isIn(level, place)));
    };
    const deletions = [];
    for (let from = 0, to = 0; from < keys.length; from = to + 1) {
      for (to = from; to < keys.length && !isNeeded(keys[to]); to++);
      // Neighbours go at once, which is much faster.
      if (to > from) deletions.push(tiles.delete(IDBKeyRange.bound(keys[from], keys[to - 1])));
    }
    await Promise.all([...deletions, transaction.done]);
    return keys.at(-1);
  },

  /** Holds room for messages and reports, until it is given back. */
  holdRoom: async () => {
    const megabyte = new Blob([new Uint8Array(1_000_000)]);
    return TileStore.saveTile(RESERVE, new Blob(Array<Blob>(MEGABYTES).fill(megabyte)));
  },
  giveRoomBack: async () => (await database()).delete('tiles', RESERVE),
};
