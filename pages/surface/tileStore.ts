import { openDB, type DBSchema, type IDBPDatabase } from 'idb';
import type { OfflineViewInfo } from '../../src/data/drawings/pageContract';

/** The tiles of a zoom level, from one corner to the other. */
export type Level = { zoom: number; minX: number; maxX: number; minY: number; maxY: number };

export type StoredView = OfflineViewInfo & { levels: Level[] };

interface Schema extends DBSchema {
  views: { key: string; value: StoredView };
  /** By "layer/z/x/y". */
  tiles: { key: string; value: Blob };
}

let opened: Promise<IDBPDatabase<Schema>> | undefined;
const database = () =>
  (opened ??= openDB<Schema>('offline-maps', 1, {
    upgrade: (db) => {
      db.createObjectStore('views', { keyPath: 'id' });
      db.createObjectStore('tiles');
    },
  }));

/** What of the map is kept for use without a network. */
export const TileStore = {
  views: async () => (await database()).getAll('views'),
  saveView: async (view: StoredView) => void (await (await database()).put('views', view)),
  deleteView: async (id: string) => (await database()).delete('views', id),
  tile: async (key: string) => (await database()).get('tiles', key),
  hasTile: async (key: string) => (await (await database()).getKey('tiles', key)) !== undefined,
  saveTile: async (key: string, tile: Blob) => void (await (await database()).put('tiles', tile, key)),
  deleteTiles: async (keys: string[]) => {
    const transaction = (await database()).transaction('tiles', 'readwrite');
    await Promise.all([...keys.map((key) => transaction.store.delete(key)), transaction.done]);
  },
  clear: async () => {
    const db = await database();
    await Promise.all([db.clear('views'), db.clear('tiles')]);
  },
};
