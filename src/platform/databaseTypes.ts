/** One row by its columns; a column without a value is left out. */
export type Row = Record<string, string | number | null | undefined>;

export const NO_TABLE = 'NO_TABLE';

export const noTable = (table: string) => Object.assign(new Error(`There is no table ${table}`), { code: NO_TABLE });

/** These hold copies of what the server has; all others hold what only this device knows. */
export const cacheTables = ['file', 'whiteboards'];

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
