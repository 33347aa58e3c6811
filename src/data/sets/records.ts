/*
 * Keeps users, departments, groups, incidents and sites in the store, one slice and one map by JID
 * for each, and makes the actions that change them. Incoming users, departments, groups and
 * incidents go through merged, so an update may carry just the fields that changed. Groups can
 * also be swept: UNSYNC_STATE takes the synced mark from those stored, UPDATE_GROUPS gives it to
 * those that arrive, and REMOVE_UNSYNCED drops the rest. Removing before the update has come would
 * empty the list.
 */
import { pickBy } from '../../core/utils';
import { without } from '../../core/without';
import { slice } from '../../store/slice';
import type { IncomingSets, QuickText, SetMap, SetRecord } from './types';

export type MyAffiliationAction = { type: 'UPDATE_MY_AFFILIATION'; jid: string; myAffiliation: string };

/** For marks by set: those of one that I have left would light a tab behind which nothing new is to be seen. */
export const withoutLeft = <T>(marks: Record<string, T>, { jid, myAffiliation }: MyAffiliationAction) =>
  myAffiliation === 'none' && jid in marks ? without(marks, jid) : marks;

type RecordAction =
  | { type: 'UPDATE_USERS'; users: IncomingSets }
  | { type: 'UPDATE_DEPTS'; depts: IncomingSets }
  | { type: 'SET_QUICK_TEXTS'; deptJid: string; quickTexts: QuickText[] }
  | { type: 'UPDATE_GROUPS'; groups: IncomingSets }
  | { type: 'SET_GROUPS'; groups: IncomingSets }
  | { type: 'UPDATE_INCIDENTS'; incidents: IncomingSets }
  | { type: 'UPDATE_SITES'; sites: SetMap }
  | { type: 'UNSYNC_STATE' }
  | { type: 'REMOVE_UNSYNCED' }
  | MyAffiliationAction;

/** Lays each incoming record over the stored one of its JID; the other records stay the same objects. */
const merged = (stored: SetMap, incoming: IncomingSets = {}, mark?: Partial<SetRecord>) => {
  const sets = { ...stored };
  // The later spread wins: { name: 'A', active: true } stored and { name: 'B' } incoming give {
  // name: 'B', active: true }, then the mark on top. A field that comes as undefined overwrites
  // too. For a JID not stored yet the first spread adds nothing.
  for (const jid of Object.keys(incoming)) sets[jid] = { ...stored[jid], ...incoming[jid], ...mark } as SetRecord;
  return sets;
};

const SYNCED = { synced: true };
const UNSYNCED = { synced: false };
const empty = () => ({});

const withMyAffiliation = (sets: SetMap, { jid, myAffiliation }: MyAffiliationAction) =>
  sets[jid] ? { ...sets, [jid]: { ...sets[jid], myAffiliation } } : sets;

export const users = slice<SetMap, RecordAction>(
  {},
  { UPDATE_USERS: (current, action) => merged(current, action.users), CLEAR_STATE: empty },
);

export const depts = slice<SetMap, RecordAction>(
  {},
  {
    UPDATE_DEPTS: (current, action) => merged(current, action.depts),
    SET_QUICK_TEXTS: (current, { deptJid, quickTexts }) => merged(current, { [deptJid]: { quicktext: quickTexts } }),
    CLEAR_STATE: empty,
  },
);

export const groups = slice<SetMap, RecordAction>(
  {},
  {
    UPDATE_GROUPS: (current, action) => merged(current, action.groups, SYNCED),
    // Starts from an empty map, so a group that is not in the action disappears, and fields stored
    // earlier do not survive in the others.
    SET_GROUPS: (_, action) => merged({}, action.groups, SYNCED),
    UPDATE_MY_AFFILIATION: withMyAffiliation,
    // The map is laid over itself, so nothing but the mark changes.
    UNSYNC_STATE: (current) => merged(current, current, UNSYNCED),
    REMOVE_UNSYNCED: (current) => pickBy(current, ({ synced }) => synced),
    CLEAR_STATE: empty,
  },
);

export const incidents = slice<SetMap, RecordAction>(
  {},
  {
    UPDATE_INCIDENTS: (current, action) => merged(current, action.incidents, SYNCED),
    UPDATE_MY_AFFILIATION: withMyAffiliation,
    CLEAR_STATE: empty,
  },
);

/** A site is replaced whole. */
export const sites = slice<SetMap, RecordAction>(
  {},
  { UPDATE_SITES: (current, action) => ({ ...current, ...action.sites }), CLEAR_STATE: empty },
);

const action = <A extends RecordAction>(record: A) => record;

export const updateDepts = (incoming: IncomingSets) => action({ type: 'UPDATE_DEPTS', depts: incoming });
export const setQuickTexts = (deptJid: string, quickTexts: QuickText[]) => action({ type: 'SET_QUICK_TEXTS', deptJid, quickTexts });
export const updateGroups = (incoming: IncomingSets) => action({ type: 'UPDATE_GROUPS', groups: incoming });
export const setGroups = (incoming: IncomingSets) => action({ type: 'SET_GROUPS', groups: incoming });
export const updateIncidents = (incoming: IncomingSets) => action({ type: 'UPDATE_INCIDENTS', incidents: incoming });
export const updateSites = (incoming: SetMap) => action({ type: 'UPDATE_SITES', sites: incoming });
