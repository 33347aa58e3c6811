import { DatabaseModule } from '../platform/database';
import { createSerial } from '../platform/serial';
import { bringUpToDate } from './databaseSteps';

type Row = Record<string, string | number | null | undefined>;

/** Taking what waits to send it, changing it, and opening another account's database never happen at once. */
export const locked = createSerial();

/** The tables that the open database has for sure. */
const made = new Set<string>();

/** A table of the account whose database is open; whoever first writes to it makes it. */
export abstract class Table {
  protected abstract readonly columns: string;

  constructor(
    protected readonly store: typeof DatabaseModule,
    readonly name: string,
  ) {}

  createSql() {
    return `CREATE TABLE IF NOT EXISTS ${this.name} (${this.columns})`;
  }

  get(id: string | number): Promise<any> {
    return this._read(() => this.store.get(this.name, id));
  }

  set(id: string | number, value: any): Promise<unknown> {
    return this._execute(() => this.store.set(this.name, id, value));
  }

  delete(id: string | number) {
    return this._read(() => this.store.delete(this.name, 'id = ?', [id]));
  }

  async getDict(): Promise<any> {
    return (await this._read(() => this.query(true, ['*']))) ?? [];
  }

  insert(rows: Row | Row[]) {
    return this._execute(() => (Array.isArray(rows) ? this.store.insertRows(this.name, rows) : this.store.insertRow(this.name, rows)));
  }

  query(
    distinct = false,
    columns: string[] | null = null,
    selection: string | null = null,
    selectionArgs: (string | number)[] | null = null,
    groupBy: string | null = null,
    having: string | null = null,
    orderBy: string | null = null,
    limit: string | null = null,
  ): Promise<Row[]> {
    return this.store.query(distinct, this.name, columns, selection, selectionArgs, groupBy, having, orderBy, limit);
  }

  /** The table is asked for in the same breath: a first value must not be overtaken by whoever looks for it. */
  protected async _execute<T>(operation: () => Promise<T>): Promise<T> {
    if (made.has(this.name)) return operation();
    made.add(this.name);
    const making = this.store.createTable(this.name, this.createSql());
    making.catch(() => made.delete(this.name));
    // When there is no room for the table, that is what the writer has to hear.
    const [, result] = await Promise.all([making, operation()]);
    return result;
  }

  /** Gives nothing where there is no table yet. Reading makes none: it has to go on when the device is full. */
  protected async _read<T>(operation: () => Promise<T>): Promise<T | undefined> {
    try {
      return await operation();
    } catch (error) {
      if ((error as { code?: unknown }).code === DatabaseModule.NO_TABLE) return undefined;
      throw error;
    }
  }
}

const asJson = (value: unknown) => (value === undefined ? undefined : JSON.stringify(value));

export class KeyValueTable extends Table {
  protected readonly columns = 'id TEXT PRIMARY KEY DEFAULT NULL, value TEXT DEFAULT NULL';

  async get<T = any>(key: string): Promise<T | undefined> {
    const row = await super.get(key);
    return row && JSON.parse(row.value);
  }

  set(key: string, value: unknown) {
    return super.set(key, JSON.stringify(value));
  }

  async getDict<T = any>(): Promise<Record<string, T>> {
    const rows: Row[] = await super.getDict();
    return Object.fromEntries(rows.map(({ id, value }) => [id, JSON.parse(value as string)]));
  }
}

export class FileTable extends Table {
  protected readonly columns = 'id TEXT PRIMARY KEY, file TEXT, properties TEXT DEFAULT NULL';

  async get(id: string): Promise<{ id: string; file: string; properties?: any } | undefined> {
    const row = await super.get(id);
    return row?.properties ? { ...row, properties: JSON.parse(row.properties) } : row;
  }

  set(id: string, file: string, properties?: unknown) {
    return this.insert({ id, file, properties: asJson(properties) });
  }
}

export type QueueRow = { id: number; type: string; value?: string };

export class Queue extends Table {
  protected readonly columns = 'id INTEGER PRIMARY KEY AUTOINCREMENT, type TEXT, value TEXT DEFAULT NULL';

  set(id: string | number, type: string, value?: unknown) {
    return this.insert({ id: Number(id), type, value: asJson(value) });
  }

  async next(): Promise<QueueRow | undefined> {
    const rows = await this._read(() => this.query(true, ['*'], null, null, null, null, 'id', '1'));
    return rows?.[0] as QueueRow | undefined;
  }
}

export class Location extends Table {
  protected readonly columns = 'id INTEGER PRIMARY KEY AUTOINCREMENT, value TEXT DEFAULT NULL';

  /** The oldest rows. */
  async first(count: number): Promise<{ id: number; value: string }[]> {
    return ((await this._read(() => this.query(true, ['*'], null, null, null, null, 'id', String(count)))) ?? []) as any;
  }

  deleteUpTo(id: number) {
    return this._read(() => this.store.delete(this.name, 'id <= ?', [id]));
  }
}

/** The keys of the settings table and what lies under them; whoever knows the values declares them. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface StoredSettings {}

/** A key-value table whose keys are known. */
type SettingsTable = Omit<KeyValueTable, 'get' | 'set' | 'delete'> & {
  get: <K extends keyof StoredSettings>(key: K) => Promise<StoredSettings[K] | undefined>;
  set: <K extends keyof StoredSettings>(key: K, value: StoredSettings[K]) => Promise<unknown>;
  delete: (key: keyof StoredSettings) => Promise<unknown>;
};

const classes = { file: FileTable, whiteboards: FileTable, uploadItems: Queue, locations: Location };
type Classes = typeof classes;
type TableOf<N extends string> = N extends keyof Classes ? InstanceType<Classes[N]> : N extends 'settings' ? SettingsTable : KeyValueTable;

const tables = new Map<string, Table>();

const getTable = <N extends string>(name: N): TableOf<N> => {
  const known = tables.get(name);
  if (known) return known as unknown as TableOf<N>;
  const TableClass = classes[name as keyof Classes] ?? KeyValueTable;
  const table = new TableClass(DatabaseModule, name);
  tables.set(name, table);
  return table as unknown as TableOf<N>;
};

const settings = getTable('settings');
const read =
  <K extends keyof StoredSettings>(key: K) =>
  () =>
    settings.get(key);
const write =
  <K extends keyof StoredSettings>(key: K) =>
  (value: StoredSettings[K]) =>
    settings.set(key, value);

let open: string | undefined;

/** The database of the account that is signed in: one per user and server. */
export const LocalDatabase = {
  /** What somebody has written before a log-out is noted down first, however slow the device is. */
  initialize: (name: string) =>
    locked(async () => {
      made.clear();
      const opened = await DatabaseModule.initialize(name);
      if (!opened) return opened;
      await bringUpToDate(getTable);
      open = name;
      return opened;
    }),
  get initilised() {
    return open !== undefined;
  },
  getTable,
  // For a look at a single setting. What the store holds of them is saved and brought back by itself.
  getContainerState: read('containerState'),
  setContainerState: write('containerState'),
  getCameraSettings: read('cameraSettings'),
  getPTTSettings: read('pttSettings'),
  setPTTSettings: write('pttSettings'),
  getGeotagSettings: read('geotagSettings'),
  setGeotagSettings: write('geotagSettings'),
  getUnread: read('unread'),
  setUnread: write('unread'),
  getScreenAwake: read('screenAwake'),
  setScreenAwake: write('screenAwake'),
};
