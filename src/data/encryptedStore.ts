import { delayedSave, flushSaves } from '../core/delayedSaves';
import { sameLogin } from '../core/loginNumber';
import { mapValues } from '../core/utils';
import { withChanges } from '../core/withChanges';
import { LocalDatabase } from '../net/database';
import { CrashReporter } from '../platform/crash';
import { state, type State, type Thunk } from '../store/access';
import type { SideEffectModule } from '../store/passive';
import { rootReducer } from './reducers';
import { KEPT, type Kept } from './storedSettings';
import { tellUnkept } from './transfers/failure';

type Name = keyof State;
type Rows = Record<string, string>;

const SLICES = Object.entries(KEPT) as [Name, Kept<any>][];
const START = rootReducer(undefined, { type: '@@start' });

/** Whether the store holds what this account has kept: not before that has been brought back, and not from the log-out on. */
let isOpen = () => false;
/** Slice → its rows as they lie in the database. */
const stored: Partial<Record<Name, Rows>> = {};

const rowsOf = (slice: any, { key, part }: Kept<any>): Rows => {
  const value = part ? part(slice, state()) : slice;
  return key ? { [key]: JSON.stringify(value) } : mapValues(value, (field) => JSON.stringify(field));
};

const save = async (name: Name, kept: Kept<any>) => {
  const slice = state()[name];
  if (!isOpen() || kept.isChosen?.(slice) === false) return;
  const [before = {}, now] = [stored[name], rowsOf(slice, kept)];
  stored[name] = now;
  const table = LocalDatabase.getTable<string>(kept.table ?? 'settings');
  const changed = Object.keys(now).filter((id) => now[id] !== before[id]);
  const gone = Object.keys(before).filter((id) => !(id in now));
  try {
    // All at once: what is written from here on is newer.
    const changes = changed.length > 0 ? [table.insert(changed.map((id) => ({ id, value: now[id] })))] : [];
    await Promise.all([...changes, ...gone.map((id) => table.delete(id))]);
  } catch (error) {
    // The next change writes everything again.
    delete stored[name];
    if (kept.pause === undefined) tellUnkept(error);
    else CrashReporter.report(error);
  }
};

const savers = SLICES.map(([name, kept]) => {
  const saveNow = () => save(name, kept);
  return { sources: [name, ...(kept.follows ?? [])], save: kept.pause === undefined ? saveNow : delayedSave(saveNow, kept.pause) };
});
const saveChanges = (before: State, now: State) => {
  for (const { sources, save } of savers) if (sources.some((name) => before[name] !== now[name])) void save();
};

/** Saves what somebody changes, in the account's encrypted database. */
export const EncryptedStore: SideEffectModule = {
  ACTIONS: { has: () => true },
  process: (_, before, now) => {
    if (isOpen()) saveChanges(before, now);
  },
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
  for (const [name, kept] of SLICES) {
    const value = (kept.table ? tables[kept.table] : tables.settings[kept.key]) ?? START[name];
    stored[name] = rowsOf(value, kept);
    dispatch(kept.restore(withChanges(value, before[name], now[name])));
  }
  isOpen = current;
  saveChanges(before, now);
};

/** Another page of this browser has the session, and keeps what is changed there. */
export const closeStore = () => {
  flushSaves();
  isOpen = () => false;
};
