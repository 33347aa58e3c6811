import { isRecord } from '../../core/utils';
import type { IncomingSets, SetRecord } from './types';

/** Screens sort, search and cut these. */
const TEXTS: (keyof SetRecord)[] = [
  'name',
  'alias',
  'username',
  'firstName',
  'lastName',
  'email',
  'mobile',
  'notes',
  'color',
  'created',
  'creator',
  'deptOwner',
  'defaultDept',
  'incident',
  'map',
  'mode',
  'myAffiliation',
];

const isText = (value: unknown) => typeof value === 'string';

/** A set as the app can rely on it: one odd value of the server must not take a screen down. Nothing for what names no set. */
export const checkedSet = (given: unknown): SetRecord | undefined => {
  if (!isRecord(given) || !isText(given.jid) || !given.jid.includes('@')) return undefined;
  const set: Record<string, unknown> = { ...given };
  for (const field of TEXTS) if (field in set && !isText(set[field])) set[field] = '';
  if (set.status && !(isRecord(set.status) && isText(set.status.value))) set.status = null;
  return set as SetRecord;
};

export const checkedSets = (given: unknown): IncomingSets => {
  const sets = isRecord(given) ? Object.values(given).flatMap((set) => checkedSet(set) ?? []) : [];
  return Object.fromEntries(sets.map((set) => [set.jid, set]));
};
