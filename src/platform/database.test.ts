/*
 * Checks the database through its public calls, and once by looking into IndexedDB itself. Each
 * test gets an account of its own from a rising number, so no rows pass from one to the next and
 * nothing has to be cleared away. A new account has no tables; each test creates those that it
 * needs.
 */
import { DatabaseModule } from './database';

const table = 'settings';
const textTable = `CREATE TABLE IF NOT EXISTS ${table} (id TEXT PRIMARY KEY DEFAULT NULL, value TEXT DEFAULT NULL)`;
const queueTable = 'CREATE TABLE IF NOT EXISTS uploadItems (id INTEGER PRIMARY KEY AUTOINCREMENT, type TEXT, value TEXT DEFAULT NULL)';

const allRows = (name: string, limit?: string) => DatabaseModule.query(true, name, ['*'], null, null, null, null, 'id', limit);

let count = 0;
beforeEach(async () => {
  await DatabaseModule.initialize(`account${++count}`);
});

test('a missing table is told by its code, and an existing one keeps every text', async () => {
  await expect(DatabaseModule.get(table, 'auth')).rejects.toMatchObject({ code: DatabaseModule.NO_TABLE });
  await DatabaseModule.createTable(table, textTable);
  // Texts that a careless conversion would change: into a boolean, a number or nothing, or by
  // taking off the quotes as JSON does.
  for (const value of ['false', '0', '', '"é ✓"']) {
    await DatabaseModule.set(table, 'auth', value);
    expect(await DatabaseModule.get(table, 'auth')).toEqual({ id: 'auth', value });
  }
  await DatabaseModule.delete(table, 'id = ?', ['auth']);
  expect(await DatabaseModule.get(table, 'auth')).toBeUndefined();
});

test('rows of a queue get rising ids that are never used again, and the oldest comes first', async () => {
  await DatabaseModule.createTable('uploadItems', queueTable);
  await DatabaseModule.insertRows('uploadItems', [{ type: 'chat' }, { type: 'sitrep', value: '1' }]);
  // The value that was left out must not come back as null, although the table names that as its
  // default; `toEqual` only overlooks undefined.
  expect(await allRows('uploadItems', '1')).toEqual([{ id: 1, type: 'chat' }]);
  // Takes away the highest id. Counting on from the rows that are left would give 2 again, but the
  // next one has to be 3.
  await DatabaseModule.delete('uploadItems', 'id = ?', ['2']);
  await DatabaseModule.insertRow('uploadItems', { type: 'file' });
  expect((await allRows('uploadItems')).map(({ id }) => id)).toEqual([1, 3]);
});

test('writes land in the order in which they were made', async () => {
  await DatabaseModule.createTable(table, textTable);
  // Long enough that its write would probably be overtaken by the short one if both ran side by
  // side.
  const long = 'x'.repeat(1_000_000);
  await Promise.all([DatabaseModule.set(table, 'note', long), DatabaseModule.set(table, 'note', 'last')]);
  expect(await allRows(table)).toEqual([{ id: 'note', value: 'last' }]);
});

test('what was asked of one account never lands in the next one', async () => {
  await DatabaseModule.createTable(table, textTable);
  // Not awaited on purpose: the account changes while this write is still under way, and it has to
  // land where it was asked for.
  const late = DatabaseModule.set(table, 'auth', 'ann');
  await DatabaseModule.initialize('somebody else');
  await late;
  await DatabaseModule.createTable(table, textTable);
  expect(await allRows(table)).toEqual([]);
  await DatabaseModule.initialize(`account${count}`);
  expect(await allRows(table)).toEqual([{ id: 'auth', value: 'ann' }]);
});

test('an account whose database does not open never works in the former one', async () => {
  await DatabaseModule.createTable(table, textTable);
  // Only the next opening fails. After it, writes have to fail with the same error instead of
  // reaching the account that was open before.
  jest.spyOn(indexedDB, 'open').mockImplementationOnce(() => {
    throw new Error('The disk is full');
  });
  await expect(DatabaseModule.initialize('somebody else')).rejects.toThrow('The disk is full');
  await expect(DatabaseModule.set(table, 'auth', 'ann')).rejects.toThrow('The disk is full');
});

test('nothing of an account can be read in the store', async () => {
  await DatabaseModule.createTable(table, textTable);
  await DatabaseModule.set(table, 'ann@quelm.test', 'secret');
  // Opened without a version, so the database comes as it is, past the module and its decryption.
  const db = await new Promise<IDBDatabase>((resolve) => {
    const request = indexedDB.open(`quelmira-account${count}`);
    request.onsuccess = () => resolve(request.result);
  });
  const read = (store: string) =>
    new Promise<unknown[]>((resolve) => {
      const request = db.transaction(store).objectStore(store).getAll();
      request.onsuccess = () => resolve(request.result);
    });
  const [row] = (await read('rows')) as { sealed: ArrayBuffer; key: string }[];
  expect(row.key).not.toContain('ann');
  // Latin-1 turns each byte into one character, so the plain word would show up if it were stored
  // anywhere in the row.
  expect(Buffer.from(row.sealed).toString('latin1')).not.toContain('secret');
  const [keys] = (await read('keys')) as { values: CryptoKey; ids: CryptoKey }[];
  // The keys lie beside the rows, but the browser refuses to export them.
  expect([keys.values.extractable, keys.ids.extractable]).toEqual([false, false]);
});

test('clearing the cache spares what only this device knows', async () => {
  await DatabaseModule.createTable(table, textTable);
  await DatabaseModule.createTable('file', textTable);
  await DatabaseModule.set(table, 'unsent', '1');
  await DatabaseModule.set('file', 'copy', '1');
  // `clearCache` takes a callback, so it can serve as the promise's executor: what it calls back
  // with becomes the result.
  expect(await new Promise(DatabaseModule.clearCache)).toBe(true);
  expect(await allRows('file')).toEqual([]);
  expect(await allRows(table)).toHaveLength(1);
});
