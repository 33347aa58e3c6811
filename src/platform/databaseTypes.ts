import { withReasons } from './files';
import { createSerial } from './serial';

/** One row by its columns; a column without a value is left out. */
export type Row = Record<string, string | number | null | undefined>;

const NO_TABLE = 'NO_TABLE';

export const noTable = (table: string) => Object.assign(new Error(`There is no table ${table}`), { code: NO_TABLE });

/** These hold copies of what the server has; all others hold what only this device knows. */
const cacheTables = ['file', 'whiteboards'];

/** Arguments that a caller does not need are left empty. */
export type Query = (
  distinct: boolean,
  table: string,
  columns?: string[] | null,
  selection?: string | null,
  selectionArgs?: (string | number)[] | null,
  groupBy?: string | null,
  having?: string | null,
  orderBy?: string | null,
  limit?: string | null,
) => Promise<Row[]>;

interface Engine<Db> {
  open: (name: string) => Promise<Db>;
  close: (db: Db) => unknown;
  emptyTable: (db: Db, table: string) => Promise<void>;
  /** Gives the room of what has been deleted back to the device, where that does not come by itself. */
  shrink?: (db: Db) => Promise<void>;
}

/** One database at a time. `inTurn` does each piece of work in the one that is open when its turn comes. */
export const createDatabases = <Db>({ open, close, emptyTable, shrink }: Engine<Db>) => {
  const serial = createSerial();
  let current: { name: string; db: Db } | undefined;
  let failure: unknown = new Error('No database is open');
  let name = '';

  return {
    NO_TABLE,

    inTurn: <T>(work: (db: Db) => Promise<T>): Promise<T> =>
      serial(() => {
        if (!current) throw failure;
        const { db } = current;
        return withReasons(() => work(db));
      }),

    /** The database last asked for. What began with another one must not write into this one. */
    name: () => name,

    initialize(next: string): Promise<boolean> {
      name = next;
      return serial(async () => {
        if (current?.name === next) return true;
        // Should the next one not open, its user must not end up in the former account.
        const former = current;
        current = undefined;
        if (former) await close(former.db);
        try {
          current = { name: next, db: await withReasons(() => open(next)) };
        } catch (error) {
          failure = error;
          throw error;
        }
        return true;
      });
    },

    /** Empties the tables that only copy what the server has. */
    clearCache(callback: (success: boolean) => void) {
      serial(async () => {
        if (!current) return;
        for (const table of cacheTables) await emptyTable(current.db, table);
        await shrink?.(current.db);
      }).then(
        () => callback(true),
        () => callback(false),
      );
    },
  };
};
