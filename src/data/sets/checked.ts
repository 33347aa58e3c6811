import { numberFrom } from '../../core/numbers';
import { isRecord } from '../../core/utils';
import { isJid } from '../../net/xmpp/elements';
import type { IncomingAffiliate, IncomingSets, SetRecord } from './types';

/** Screens sort, search and cut these. */
const TEXTS = new Set<string>([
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
] satisfies (keyof SetRecord)[]);

const NUMBERS = new Set<string>(['latitude', 'longitude', 'resolution'] satisfies (keyof SetRecord)[]);

/** As the name of a field, this one would write into every object. */
const isText = (value: unknown): value is string => typeof value === 'string' && value !== '__proto__';
const isThere = (value: unknown) => value !== null;

/** A set as the app can rely on it: one odd value of the server must not take a screen down. Nothing for what names no set. */
export const checkedSet = (given: unknown): SetRecord | undefined => {
  if (!isRecord(given) || !isText(given.jid) || !given.jid.includes('@')) return undefined;
  const set: Record<string, unknown> = { ...given };
  for (const field of Object.keys(set)) {
    const value = set[field];
    if (TEXTS.has(field) && !isText(value)) set[field] = '';
    else if (NUMBERS.has(field)) set[field] = numberFrom(value);
    else if (Array.isArray(value) && value.includes(null)) set[field] = value.filter(isThere);
  }
  if (set.status && !(isRecord(set.status) && isText(set.status.value))) set.status = null;
  return set as SetRecord;
};

export const checkedSets = (given: unknown): IncomingSets => {
  const sets: IncomingSets = {};
  // An organisation has thousands of them.
  for (const one of isRecord(given) ? Object.values(given) : []) {
    const set = checkedSet(one);
    if (set) sets[set.jid] = set;
  }
  return sets;
};

/** The members of a set that have a name. */
export const checkedMembers = (given: unknown[]): IncomingAffiliate[] =>
  given.filter((one): one is IncomingAffiliate => isRecord(one) && isJid(one.member ?? one.user ?? one.jid) && isText(one.affiliation));

/** These are long, and whoever reads them checks each entry. */
const isHistory = (term: string) => /^(chat|files)/.test(term);

/** What a server writes as null counts as missing, in lists too: there is a default for that. In place, since an answer may be long. */
export const dropNulls = (given: any): void => {
  for (const name of Object.keys(given)) {
    if (Array.isArray(given[name]) && given[name].includes(null)) given[name] = given[name].filter(isThere);
    const value = given[name];
    if (value === null) delete given[name];
    else if (typeof value === 'object' && !isHistory(name)) dropNulls(value);
  }
};
