/*
 * Memoised selectors that cut the tables of members, invitations and devices down to what concerns
 * the user or the default department.
 */
import { weakMapMemoize } from 'reselect';
import { mapValues } from '../../core/utils';
import { createSelector } from '../../store/createSelector';
import { resourcesByJid } from '../positions/selectors';
import { getUserPresence, type Presence } from './presence';
import type { AffiliateEntry, InviteRecord } from './types';

type MyAffiliation = Pick<AffiliateEntry, 'affiliation' | 'invited'>;

/**
 * The cache goes by the member array and the jid, so a set whose array has not changed gives the
 * very same object again when another set changes. Copying just two fields keeps the rest of the
 * entry out.
 */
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
  // A set is kept only if its invitations hold one under my own jid.
  for (const jid of Object.keys(invites)) if (invites[jid][me]) mine[jid] = invites[jid][me];
  return mine;
});

/** User → presence, of those who have a device. A position changes nothing here. */
export const presences = createSelector([resourcesByJid], (resources) =>
  mapValues(resources, (_, jid): Presence => getUserPresence({ jid }, resources)),
);

/** The people of my department. */
export const colleagues = createSelector([(state) => state.affiliations[state.defaultDept]], (members = []) => [
  ...new Set(members.map(({ user }) => user)),
]);
