/*
 * Runs the app's SQL through a WebAssembly build of SQLite on files of the device's folder.
 * Connections to one path share a single opened database, which counts its users and holds its
 * prepared statements. A statement is prepared by its connection, then run, then stepped or read
 * to its end. Failures of SQLite are rethrown with the text "Error code 1", and a full device
 * refuses writes before they reach the file.
 */
import { existsSync, mkdirSync, rmSync } from 'node:fs';
import { dirname } from 'node:path';
import { Database, type QueryResult, type Statement } from 'node-sqlite3-wasm';
import type { App } from '../app';
import type { StandIn } from '../expoBridge';

type Opened = { db: Database; users: number; statements: Set<Statement> };
type Value = string | number | boolean | Uint8Array | null;

const WRITES = /^\s*(insert|update|replace|create|delete|drop)/i;

/** A table that is there already is not written again. */
const isWrite = (db: Database, source: string) => {
  // With "create table if not exists notes (id)" the name is "notes": when that table exists, the
  // statement passes even on a full device. For an insert no name is found, so it counts as a
  // write.
  const [, table] = /^\s*create table if not exists (\w+)/i.exec(source) ?? [];
  return WRITES.test(source) && !(table && db.get('SELECT name FROM sqlite_master WHERE name = ?', [table]));
};

/** As the system does: a statement that is still at work would keep the file locked for the next start. */
const close = ({ db, statements }: Opened) => {
  // The app may have finalized some of them itself, and those are skipped.
  for (const statement of statements) if (!statement.isFinalized) statement.finalize();
  db.close();
};

/** SQLite on files, without a cipher: it only remembers with which key each file began. */
export const database = ({ device, ended }: App): Record<string, StandIn> => {
  const open = new Map<string, Opened>();
  ended.add(() => open.forEach(close));

  const work = <T>(db: Database, source: string, run: () => T): T => {
    if (device.isFull && isWrite(db, source)) throw new Error('Error code 13: database or disk is full');
    try {
      return run();
    } catch (error) {
      throw new Error(`Error code 1: ${(error as Error).message}`);
    }
  };

  class NativeDatabase {
    private isClosed = false;
    private isLocked = false;
    constructor(readonly path: string) {
      // A key belongs to a file. When the file is gone, the next one at this path may begin with
      // another key.
      if (!existsSync(path)) device.databaseKeys.delete(path);
      mkdirSync(dirname(path), { recursive: true });
      const known = open.get(path);
      if (known) known.users++;
      else open.set(path, { db: new Database(path), users: 1, statements: new Set() });
    }
    private get opened() {
      if (this.isClosed) throw new Error('Access to closed resource');
      return open.get(this.path)!;
    }
    get db() {
      return this.opened.db;
    }
    initAsync() {}
    initSync() {}
    isInTransactionAsync() {
      return this.db.inTransaction;
    }
    closeAsync() {
      // This has to be read before the flag is set, because the getter throws once the connection
      // is closed. For the same reason a second close fails.
      const { opened } = this;
      this.isClosed = true;
      // With two connections to a path, the first close only lowers the count from 2 to 1, and the
      // second one really closes the file.
      if (--opened.users > 0) return;
      close(opened);
      open.delete(this.path);
    }
    execAsync(source: string) {
      const [, key] = /PRAGMA key = "([^"]+)"/.exec(source) ?? [];
      // The first key is noted for the path, and a later connection with a different one is
      // locked. Giving the wrong key raises no error yet: the next statement without a key does.
      if (!key) this.checkKey();
      else if (!device.databaseKeys.has(this.path)) device.databaseKeys.set(this.path, key);
      else this.isLocked = device.databaseKeys.get(this.path) !== key;
      work(this.db, source, () => this.db.exec(source));
    }
    /** A wrong key is noticed when something is read with it. */
    private checkKey() {
      if (this.isLocked) throw new Error('Error code 26: file is not a database');
    }
    prepareAsync(statement: NativeStatement, source: string) {
      const asksForCipher = source === 'PRAGMA cipher_version';
      if (!asksForCipher) this.checkKey();
      // The question for the cipher is answered by a constant row, and needs no right key.
      const known = asksForCipher ? "SELECT '4.6' AS cipher_version" : source;
      const { db, statements } = this.opened;
      const prepared = work(db, source, () => db.prepare(known));
      statements.add(prepared);
      statement.prepare(known, prepared);
    }
  }

  class NativeStatement {
    private source = '';
    private statement?: Statement;
    private rows?: IterableIterator<QueryResult>;
    private columns: string[] = [];

    prepare(source: string, statement: Statement) {
      this.source = source;
      this.statement = statement;
    }
    private next() {
      // The step itself can fail, for example on a constraint, so it runs inside the translation
      // of errors, too. Past the last row it gives null, which ends the loop over all rows.
      const { value } = work(this.statement!.database, this.source, () => this.rows!.next());
      if (!value) return null;
      this.columns = Object.keys(value);
      return Object.values(value);
    }
    runAsync({ db }: NativeDatabase, values: Record<string, Value>, bytes: Record<string, Value>, isArray: boolean) {
      const bound = { ...values, ...bytes };
      // Bytes arrive apart from the other values, under their own positions. With values {0: 'a',
      // 2: 'c'} and bytes {1: b} the list becomes ['a', b, 'c']; named parameters stay an object.
      this.rows = this.statement!.iterate(isArray ? Object.keys(bound).map((_, index) => bound[index]) : bound);
      // Stepping is what carries out an insert or update, so it comes before the counts are read.
      // The row taken here is handed over in the result, and later steps go on behind it.
      const firstRowValues = this.next() ?? [];
      const { id, changes } = db.get('SELECT last_insert_rowid() AS id, changes() AS changes') as Record<string, number>;
      return { lastInsertRowId: id, changes, firstRowValues };
    }
    stepAsync() {
      return this.next();
    }
    getAllAsync() {
      const rows = [];
      for (let row = this.next(); row; row = this.next()) rows.push(row);
      return rows;
    }
    resetAsync() {
      this.rows = undefined;
    }
    getColumnNamesAsync() {
      return this.columns;
    }
    finalizeAsync() {
      this.statement!.finalize();
    }
  }

  return {
    ExpoSQLite: {
      defaultDatabaseDirectory: `${device.home}/files/SQLite`,
      bundledExtensions: {},
      NativeDatabase,
      NativeStatement,
      ensureDatabasePathExistsAsync: (path: string) => void mkdirSync(dirname(path), { recursive: true }),
      deleteDatabaseAsync: (path: string) => {
        // An open file is refused first, then a missing one, so the app gets a distinct error for
        // each.
        if (open.has(path)) throw new Error(`Unable to delete database '${path}' that is currently open. Close it prior to deletion.`);
        if (!existsSync(path)) throw new Error(`Database '${path}' not found`);
        rmSync(path);
        device.databaseKeys.delete(path);
      },
    },
  };
};
