import * as SecureStore from 'expo-secure-store';
import * as SQLite from 'expo-sqlite';
import { i18n } from '../i18n';
import { Alert } from './alert';
import { createDatabases, noTable, type Query, type Row } from './databaseTypes';
import { Files } from './files';
import { randomBytes } from './random';

const quoted = (name: string) => `"${name.replaceAll('"', '""')}"`;

const newKey = () => Array.from(randomBytes(32), (byte) => byte.toString(16).padStart(2, '0')).join('');

const unlock = async (file: string, key: string) => {
  const db = await SQLite.openDatabaseAsync(file);
  try {
    // A key cannot be bound as a parameter; this one is made of hexadecimal digits only.
    await db.execAsync(`PRAGMA key = "x'${key}'"`);
    // Without the cipher in the build the key would be ignored, and everything written in the clear. Asked before anything is read:
    // such a build takes every sound file for none.
    if (!(await db.getFirstAsync('PRAGMA cipher_version'))) throw new Error('This build cannot encrypt its database');
    await db.execAsync('PRAGMA journal_mode = WAL');
    await db.getFirstAsync('SELECT count(*) FROM sqlite_master');
  } catch (error) {
    await db.closeAsync();
    throw error;
  }
  return db;
};

/** Nobody can read a damaged file, but it would lock its account out of this phone for good. */
const putAside = async (file: string) => {
  const folder = `${Files.documents}/SQLite`;
  for (const path of ['', '-wal', '-shm'].map((ending) => `${folder}/${file}${ending}`))
    if (await Files.exists(path)) await Files.move(path, `${path}.damaged`);
};

const open = async (name: string) => {
  const file = `${name}.db`;
  const keyName = `database-${name}`;
  let key = await SecureStore.getItemAsync(keyName);
  if (!key) {
    // Without its key an older file can never be read again; it would only keep the new one from opening.
    await SQLite.deleteDatabaseAsync(file).catch(() => undefined);
    key = newKey();
    await SecureStore.setItemAsync(keyName, key);
  }
  return unlock(file, key).catch(async (error) => {
    if (!/not a database|malformed/i.test(String(error))) throw error;
    await putAside(file);
    Alert.alert(i18n.t('common:err:databaseLost'));
    return unlock(file, key);
  });
};

const { inTurn, ...databases } = createDatabases({
  open,
  close: (db) => db.closeAsync(),
  emptyTable: (db, table) => db.execAsync(`DROP TABLE IF EXISTS ${quoted(table)}`),
  // Until the log beside it has been written back, the file stays as large as it was.
  shrink: (db) => db.execAsync('VACUUM; PRAGMA wal_checkpoint(TRUNCATE)'),
});

const withTable = <T>(table: string, work: (db: SQLite.SQLiteDatabase) => Promise<T>) =>
  inTurn(async (db) => {
    try {
      return await work(db);
    } catch (error) {
      throw /no such table/i.test(String(error)) ? noTable(table) : error;
    }
  });

const insertRow = async (db: SQLite.SQLiteDatabase, table: string, row: Row) => {
  const columns = Object.keys(row).filter((column) => row[column] !== undefined);
  const places = columns.map(() => '?').join(', ');
  const values = columns.map((column) => (Number.isNaN(row[column]) ? null : row[column]!));
  await db.runAsync(`INSERT OR REPLACE INTO ${quoted(table)} (${columns.map(quoted).join(', ')}) VALUES (${places})`, values);
};

const withoutNulls = (row: Row): Row => Object.fromEntries(Object.entries(row).filter(([, value]) => value !== null));

const query: Query = (distinct, table, columns, selection, selectionArgs, groupBy, having, orderBy, limit) =>
  withTable(table, async (db) => {
    const clauses = [
      `SELECT ${distinct ? 'DISTINCT ' : ''}${(columns ?? ['*']).join(', ')} FROM ${quoted(table)}`,
      selection && `WHERE ${selection}`,
      groupBy && `GROUP BY ${groupBy}`,
      having && `HAVING ${having}`,
      orderBy && `ORDER BY ${orderBy}`,
      limit && `LIMIT ${limit}`,
    ];
    const rows = await db.getAllAsync<Row>(clauses.filter(Boolean).join(' '), selectionArgs ?? []);
    return rows.map(withoutNulls);
  });

/** One encrypted database at a time. */
export const DatabaseModule = {
  ...databases,

  createTable: (table: string, sql: string): Promise<void> => inTurn((db) => db.execAsync(sql)),

  get: (table: string, id: string | number): Promise<Row | undefined> =>
    withTable(table, async (db) => {
      const row = await db.getFirstAsync<Row>(`SELECT * FROM ${quoted(table)} WHERE id = ?`, [id]);
      return row ? withoutNulls(row) : undefined;
    }),

  set: (table: string, id: string | number, value: string): Promise<void> => withTable(table, (db) => insertRow(db, table, { id, value })),

  delete: (table: string, where: string, args: (string | number)[]): Promise<void> =>
    withTable(table, async (db) => {
      await db.runAsync(`DELETE FROM ${quoted(table)} WHERE ${where}`, args);
    }),

  query,

  insertRow: (table: string, row: Row): Promise<void> => withTable(table, (db) => insertRow(db, table, row)),

  insertRows: (table: string, rows: Row[]): Promise<void> =>
    withTable(table, (db) =>
      db.withTransactionAsync(async () => {
        for (const row of rows) await insertRow(db, table, row);
      }),
    ),
};
