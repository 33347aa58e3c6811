/*
 * Keeps rows in IndexedDB encrypted, with the table's name and a key readable beside them so that
 * they can be found. Work runs through `inTurn`, mostly by way of `withTable`, which looks the
 * table up first; so `createTable` has to come before reads and writes. `insert` computes keys and
 * encrypts before its transaction starts, while reads fetch entries by key or range and decrypt
 * them afterwards.
 */
import { openDB, type DBSchema, type IDBPDatabase } from 'idb';
import { createDatabases, noTable, type Query, type Row } from './databaseTypes';

interface Entry {
  table: string;
  key: string | number;
  iv: Uint8Array<ArrayBuffer>;
  sealed: ArrayBuffer;
}

interface Schema extends DBSchema {
  /**
   * `counted` is settled when the table is created and decides how its keys are made. `lastId` is
   * the highest number used so far; deleting rows does not lower it.
   */
  tables: { key: string; value: { name: string; counted: boolean; lastId: number } };
  rows: { key: [string, string | number]; value: Entry };
  keys: { key: string; value: { values: CryptoKey; ids: CryptoKey } };
}

interface Open {
  db: IDBPDatabase<Schema>;
  values: CryptoKey;
  ids: CryptoKey;
}

// The page can use these keys but never read them.
const loadKeys = async (db: IDBPDatabase<Schema>) => {
  const kept = await db.get('keys', 'keys');
  if (kept) return kept;
  const fresh = {
    values: await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt']),
    ids: await crypto.subtle.generateKey({ name: 'HMAC', hash: 'SHA-256' }, false, ['sign']),
  };
  // Another page may have stored its pair while this one was generated. The second look and the
  // put share one transaction, and the earlier pair wins: rows sealed with it could not be read
  // with another.
  const change = db.transaction('keys', 'readwrite');
  const earlier = await change.store.get('keys');
  if (!earlier) await change.store.put(fresh, 'keys');
  await change.done;
  return earlier ?? fresh;
};

const open = async (name: string): Promise<Open> => {
  const db = await openDB<Schema>(`quelmira-${name}`, 1, {
    upgrade(fresh) {
      fresh.createObjectStore('tables', { keyPath: 'name' });
      fresh.createObjectStore('rows', { keyPath: ['table', 'key'] });
      fresh.createObjectStore('keys');
    },
  });
  return { db, ...(await loadKeys(db)) };
};

const seal = async ({ values }: Open, row: Row) => {
  // AES-GCM must not meet the same iv twice under one key, so each row gets a new one, stored
  // beside it for decrypting.
  const iv = crypto.getRandomValues(new Uint8Array(12));
  return { iv, sealed: await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, values, new TextEncoder().encode(JSON.stringify(row))) };
};

const unseal = async ({ values }: Open, { key, iv, sealed }: Entry): Promise<Row> => {
  const row = JSON.parse(new TextDecoder().decode(await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, values, sealed)));
  // A number given out by `insert` is not in the sealed row, so the id is taken from the key.
  return typeof key === 'number' ? { ...row, id: key } : row;
};

// Ids are names of people and groups, so only their fingerprints are stored in the clear; counted ones say nothing.
const keyOf = async ({ ids }: Open, counted: boolean, id: unknown): Promise<string | number> => {
  // A missing id becomes NaN here, which `insert` takes as the wish for the next number.
  if (counted) return Number(id);
  const print = await crypto.subtle.sign('HMAC', ids, new TextEncoder().encode(String(id)));
  return Array.from(new Uint8Array(print), (byte) => byte.toString(16).padStart(2, '0')).join('');
};

/**
 * An array sorts before a longer one that it begins, and arrays sort after numbers and strings, so
 * this spans every key of the table and none of another.
 */
const rowsOf = (table: string) => IDBKeyRange.bound([table], [table, []]);

const { inTurn, ...databases } = createDatabases({
  open,
  close: ({ db }) => db.close(),
  emptyTable: ({ db }, table) => db.delete('rows', rowsOf(table)),
});

const withTable = <T>(table: string, work: (at: Open, counted: boolean) => Promise<T>) =>
  inTurn(async (at) => {
    const known = await at.db.get('tables', table);
    if (!known) throw noTable(table);
    return work(at, known.counted);
  });

const insert = (table: string, rows: Row[]): Promise<void> =>
  withTable(table, async (at, counted) => {
    // Encryption has to be over before the transaction opens, which would end by itself while
    // waiting for anything but its own requests.
    const entries = await Promise.all(rows.map(async (row) => ({ key: await keyOf(at, counted, row.id), ...(await seal(at, row)) })));
    const change = at.db.transaction(['tables', 'rows'], 'readwrite');
    // Another page of this account may have counted on since, so ids are given out here.
    const info = (await change.objectStore('tables').get(table))!;
    for (const entry of entries) {
      // With `lastId` at 7, rows with no id, 12 and no id get 8, 12 and 13.
      const key = Number.isNaN(entry.key) ? info.lastId + 1 : entry.key;
      if (typeof key === 'number') info.lastId = Math.max(info.lastId, key);
      change.objectStore('rows').put({ ...entry, table, key });
    }
    change.objectStore('tables').put(info);
    // The rows and the new `lastId` are stored together or not at all.
    await change.done;
  });

const query: Query = (distinct, table, columns, selection, selectionArgs, groupBy, having, orderBy, limit) =>
  withTable(table, async (at, counted) => {
    if (selection || groupBy || having || (orderBy && orderBy !== 'id')) throw new Error('The browser database has no such query');
    const most = limit ? Number(limit) : undefined;
    // Counted ids lie in their order; the fingerprints of others do not.
    const entries = await at.db.getAll('rows', rowsOf(table), counted ? most : undefined);
    const rows = await Promise.all(entries.map((entry) => unseal(at, entry)));
    // For fingerprints the limit has to wait for this sort; cut earlier, it would keep arbitrary
    // rows instead of the first ids.
    if (orderBy && !counted) rows.sort((a, b) => (String(a.id) < String(b.id) ? -1 : 1));
    return rows.slice(0, most);
  });

/** One encrypted database at a time: a small table store over IndexedDB, for the few queries that the app makes. */
export const DatabaseModule = {
  ...databases,

  createTable: (table: string, sql: string): Promise<void> =>
    inTurn(async ({ db }) => {
      const change = db.transaction('tables', 'readwrite');
      const known = await change.store.get(table);
      // `id INTEGER PRIMARY KEY` makes a counted table, `id TEXT` one with fingerprints. A known
      // table keeps its entry, so its numbers do not start over.
      if (!known) await change.store.put({ name: table, counted: /\bid INTEGER\b/i.test(sql), lastId: 0 });
      await change.done;
    }),

  get: (table: string, id: string | number): Promise<Row | undefined> =>
    withTable(table, async (at, counted) => {
      const entry = await at.db.get('rows', [table, await keyOf(at, counted, id)]);
      return entry && unseal(at, entry);
    }),

  set: (table: string, id: string | number, value: string): Promise<void> => insert(table, [{ id, value }]),

  // `id <= ?` needs counted keys, as fingerprints do not follow the order of ids; with 20 it
  // removes everything up to and including 20.
  delete: (table: string, where: string, args: (string | number)[]): Promise<void> =>
    withTable(table, async (at, counted) => {
      if (where === 'id = ?') await at.db.delete('rows', [table, await keyOf(at, counted, args[0])]);
      else if (where === 'id <= ?' && counted) await at.db.delete('rows', IDBKeyRange.bound([table], [table, args[0]]));
      else throw new Error(`Unknown condition: ${where}`);
    }),

  query,

  insertRow: (table: string, row: Row): Promise<void> => insert(table, [row]),
  insertRows: insert,
};
