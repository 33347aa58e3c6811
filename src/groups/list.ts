import groupBy from 'lodash/groupBy';
import { weakMapMemoize } from 'reselect';
import { getSetType } from '../core/jid';
import { isFound } from '../core/utils';
import { hasUnread } from '../data/news/conversations';
import { myInvites } from '../data/sets/memberSelectors';
import { myGroups } from '../data/sets/selectors';
import type { InviteRecord, SetKind, SetMap, SetRecord } from '../data/sets/types';
import { createSelector } from '../store/createSelector';
import groupSort from '../data/sets/sort';

/** A row of the groups tab. It stays the same object while nothing in it has changed, so that only changed rows are drawn again. */
export type ListEntry = {
  set: SetRecord;
  /** An invitation: of its set only the JID, the name and the kind are known. */
  isInvite: boolean;
  /** Stands below its incident. */
  child: boolean;
  /** Has news. */
  highlight: boolean;
  newGroup: boolean;
};

const entryOf = weakMapMemoize((set: SetRecord, child: boolean, highlight: boolean, newGroup: boolean): ListEntry => {
  return { set, isInvite: false, child, highlight, newGroup };
});

const inviteOf = weakMapMemoize(({ name }: InviteRecord, jid: string): ListEntry => {
  const set = { jid, name, type: getSetType({ jid }) as SetKind };
  return { set, isInvite: true, child: false, highlight: false, newGroup: false };
});

/** My sets in order, and the groups of each incident of mine. */
const ordered = createSelector([myGroups], (groups) => {
  const rows = groupSort(groups).map(({ jid, child = false }) => ({ set: groups[jid], child }));
  const children = rows.filter(({ child }) => child).map(({ set }) => set);
  return { groups, rows, below: groupBy(children, 'incident') };
});

const invitations = createSelector([myInvites, myGroups], (invites, groups) => {
  const open = Object.keys(invites).filter((jid) => invites[jid].status === 'pending' && !(jid in groups));
  const entries = new Map(open.map((jid) => [jid, inviteOf(invites[jid], jid)]));
  return groupSort([...entries.values()].map(({ set }) => set)).map(({ jid }) => entries.get(jid)!);
});

type Facts = {
  groups: SetMap;
  rows: { set: SetRecord; child: boolean }[];
  below: Record<string, SetRecord[] | undefined>;
  active: string;
  isNew: (set: SetRecord) => boolean;
  isNotified: (set: SetRecord) => boolean;
};

/** I work in the incident or in one of its groups. Only then its groups are shown. */
const isOpen = ({ groups, active }: Facts, incident?: string) => incident === active || groups[active]?.incident === incident;

/** An incident speaks for the groups that are not shown. */
const hasHiddenNews = (facts: Facts, { jid }: SetRecord) => !isOpen(facts, jid) && !!facts.below[jid]?.some(facts.isNotified);
const hasNewGroup = ({ below, isNew }: Facts, { jid }: SetRecord) => !!below[jid]?.some(isNew);

const withMarks = ({ isNew, isNotified }: Facts, set: SetRecord, child: boolean) => entryOf(set, child, isNotified(set), isNew(set));

/** Invitations first, then what is new, then the rest. Groups follow their incident. */
const everything = (facts: Facts, invites: ListEntry[]) => {
  const { groups, rows, below, active, isNew, isNotified } = facts;
  const risen = new Set<string>();
  const fresh: ListEntry[] = [];
  const rest: ListEntry[] = [];
  for (const { set, child } of rows) {
    const { jid, incident = '' } = set;
    if (child) {
      if (isOpen(facts, incident)) (risen.has(incident) ? fresh : rest).push(withMarks(facts, set, true));
      continue;
    }
    const bringsGroup = hasNewGroup(facts, set);
    const rises = bringsGroup || isNew(set);
    if (rises) risen.add(jid);
    // A risen incident with groups only tells what is hidden below it.
    const highlight = hasHiddenNews(facts, set) || (isNotified(set) && !(rises && jid in below));
    const newGroup = bringsGroup ? groups[active]?.incident !== jid : isNew(set);
    (rises ? fresh : rest).push(entryOf(set, false, highlight, newGroup));
  }
  return [...invites, ...fresh, ...rest];
};

const found = (facts: Facts, text: string) =>
  facts.rows.filter(({ set }) => isFound(text, set.name)).map(({ set }) => withMarks(facts, set, false));

/** What is new elsewhere, then the incident with all its groups, or the group that belongs to none. */
const familyOf = (facts: Facts, invites: ListEntry[], filtered: string) => {
  const { groups, rows, below, isNew, isNotified } = facts;
  const row = rows.find(({ set }) => set.jid === filtered);
  const head = row?.child ? row.set.incident! : filtered;
  const invited = invites.filter(({ set }) => isNew(set));
  const news = rows.flatMap(({ set, child }) => {
    if (child || set.jid === head) return [];
    if (set.jid in below) return hasNewGroup(facts, set) ? entryOf(set, false, hasHiddenNews(facts, set), true) : [];
    return isNew(set) ? entryOf(set, false, isNotified(set), true) : [];
  });
  if (!row) return [...invited, ...news];
  return [...invited, ...news, withMarks(facts, groups[head], false), ...(below[head] ?? []).map((set) => withMarks(facts, set, true))];
};

/** The rows of the groups tab. */
export const listEntries = createSelector(
  [
    (state) => state.users[state.me],
    ordered,
    invitations,
    (state) => state.activeGroups[0],
    (state) => state.newGroups,
    (state) => state.newMessages,
    (state) => state.newFiles,
    (state) => state.groupTabFilters,
  ],
  (me, sets, invites, active, newGroups, newMessages, newFiles, { filterOnJid, groupFilterText }) => {
    const isNew = ({ jid }: SetRecord) => jid in newGroups;
    const isNotified = (set: SetRecord) => set.jid in newFiles || hasUnread({ newMessages }, set, sets.groups);
    const facts = { ...sets, active, isNew, isNotified };
    if (filterOnJid) return familyOf(facts, invites, filterOnJid);
    if (groupFilterText) return found(facts, groupFilterText);
    return [...(me ? [entryOf(me, false, isNotified(me), false)] : []), ...everything(facts, invites)];
  },
);
