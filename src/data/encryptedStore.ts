import { delayedSave, flushSaves } from '../core/delayedSaves';
import { sameLogin } from '../core/loginNumber';
import { isRecord, mapValues, pickBy } from '../core/utils';
import { LocalDatabase } from '../net/database';
import { CrashReporter } from '../platform/crash';
import { state, type State, type Thunk } from '../store/access';
import type { SideEffectModule } from '../store/passive';
import { rootReducer } from './reducers';
import { KEPT, type Kept } from './storedSettings';

type Name = keyof State;
type Rows = Record<string, string>;

const SLICES = Object.entries(KEPT) as [Name, Kept<any>][];
const START = rootReducer(undefined, { type: '@@start' });

/** Whether the store holds what this account has kept: not before that has been brought back, and not from the log-out on. */
let isOpen = () => false;
/** Slice → its rows as they lie in the database. */
const stored: Partial<Record<Name, Rows>> = {};

const rowsOf = (name: Name, { key, part }: Kept<any>): Rows | undefined => {
  const value: any = part ? part(state()[name]) : state()[name];
  if (value === undefined) return undefined;
  return key ? { [key]: JSON.stringify(value) } : mapValues(value, (field) => JSON.stringify(field));
};

const save = async (name: Name, kept: Kept<any>) => {
  const now = isOpen() ? rowsOf(name, kept) : undefined;
  if (!now) return;
  const before = stored[name] ?? {};
  stored[name] = now;
  const table = LocalDatabase.getTable<string>(kept.table ?? 'settings');
  const changed = Object.keys(now).filter((id) => now[id] !== before[id]);
  const gone = Object.keys(before).filter((id) => !(id in now));
  try {
    // All at once: what is written from here on is newer.
    const changes = changed.length > 0 ? [table.insert(changed.map((id) => ({ id, value: now[id] })))] : [];
    await Promise.all([...changes, ...gone.map((id) => table.delete(id))]);
  } catch (error) {
    CrashReporter.report(error);
    // The next change writes everything again.
    delete stored[name];
  }
};

const savers = SLICES.map(([name, kept]) => {
  const saveNow = () => save(name, kept);
  return { name, save: kept.pause === undefined ? saveNow : delayedSave(saveNow, kept.pause) };
});
const saveChanges = (before: State, now: State) => savers.forEach(({ name, save }) => before[name] !== now[name] && void save());

/** Saves what somebody changes, in the account's encrypted database. */
export const EncryptedStore: SideEffectModule = {
  ACTIONS: { has: () => true },
  process: (_, before, now) => {
    if (isOpen()) saveChanges(before, now);
  },
};

/** What was kept, with all that has been changed since `before`. */
const withChanges = (kept: any, before: any, now: any): any => {
  if (now === before) return kept;
  if (!isRecord(kept) || !isRecord(now)) return now;
  const merged = { ...kept };
  for (const field of Object.keys({ ...before, ...now })) {
    if (now[field] === before?.[field]) continue;
    if (field in now) merged[field] = withChanges(kept[field], before?.[field], now[field]);
    else delete merged[field];
  }
  return merged;
};

/** Lays over the store what this account has kept on this device, or each slice's start value. */
export const hydrateStore = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  if (isOpen()) return;
  const current = sameLogin();
  const before = getState();
  const tables: Record<string, Record<string, unknown>> = {};
  const read = async (table: string) => void (tables[table] = await LocalDatabase.getTable(table).getDict());
  await Promise.all(['settings', ...SLICES.flatMap(([, { table = [] }]) => table)].map(read));

  const now = getState();
  for (const [name, { key, table, restore }] of SLICES) {
    const rows = table ? tables[table] : pickBy(tables.settings, (_, id) => id === key);
    stored[name] = mapValues(rows, (value) => JSON.stringify(value));
    const kept = table ? rows : rows[key];
    dispatch(restore(withChanges(kept ?? START[name], before[name], now[name])));
  }
  isOpen = current;
  saveChanges(before, now);
};

/** Another page of this browser has the session, and keeps what is changed there. */
export const closeStore = () => {
  flushSaves();
  isOpen = () => false;
};
