import { weakMapMemoize } from 'reselect';
import { getAlias } from '../../core/alias';
import { mapValues, sortBy } from '../../core/utils';
import { createSelector } from '../../store/createSelector';
import { resourcesByJid } from '../positions/selectors';
import { getUserPresence, isAtHand, type Presence } from './presence';
import type { AffiliateEntry, InviteRecord, SetRecord } from './types';

export type MyAffiliation = Pick<AffiliateEntry, 'affiliation' | 'invited'>;

const entryOf = weakMapMemoize((members: AffiliateEntry[], jid: string): MyAffiliation | undefined => {
  const entry = members.find(({ member }) => member === jid);
  return entry && { affiliation: entry.affiliation, invited: entry.invited };
});

/** Set → what I am there. */
export const myAffiliations = createSelector([(state) => state.affiliations, (state) => state.me], (affiliations, me) => {
  const mine: Record<string, MyAffiliation> = {};
  for (const jid of Object.keys(affiliations)) {
    const entry = entryOf(affiliations[jid], me);
    if (entry) mine[jid] = entry;
  }
  return mine;
});

/** Set → its invitation to me. */
export const myInvites = createSelector([(state) => state.invites, (state) => state.me], (invites, me) => {
  const mine: Record<string, InviteRecord> = {};
  for (const jid of Object.keys(invites)) if (invites[jid][me]) mine[jid] = invites[jid][me];
  return mine;
});

const rosterByAlias = createSelector(
  [(state) => state.users, (state) => state.affiliations[state.defaultDept]],
  (users, members = []): SetRecord[] => {
    const named = [...new Set(members.map(({ user }) => user))].flatMap((jid) => users[jid] ?? []);
    return sortBy(named, (user) => getAlias(user).toLowerCase());
  },
);

export type RosterUser = SetRecord & { presence: Presence };

const withPresence = weakMapMemoize((user: SetRecord, presence: Presence): RosterUser => ({ ...user, presence }));

/** User → presence, of those who have a device. A position changes nothing here. */
export const presences = createSelector([resourcesByJid], (resources) =>
  mapValues(resources, (_, jid): Presence => getUserPresence({ jid }, resources)),
);

/** The people of my department by name, those with a phone at hand first. */
export const rosterUsersSelector = createSelector([rosterByAlias, presences], (roster, known) => {
  const all = roster.map((user) => withPresence(user, known[user.jid] ?? 'Offline'));
  return [...all.filter(isAtHand), ...all.filter((user) => !isAtHand(user))];
});
