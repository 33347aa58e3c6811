import { weakMapMemoize } from 'reselect';
import type { AffiliateEntry } from '../data/sets/types';
import type { State } from '../store/access';

const NOBODY: AffiliateEntry[] = [];

const byUser = weakMapMemoize((entries: AffiliateEntry[]) => new Map(entries.map(({ user, affiliation }) => [user, affiliation])));

/** What somebody is in a set; nothing for who is in no list of it. */
export const affiliationIn = ({ affiliations }: State, set: string, user: string) => byUser(affiliations[set] ?? NOBODY).get(user);

/** A role that comes from another set counts like the set's own. */
const rank = (affiliation = '') => {
  if (affiliation.endsWith('manager')) return 3;
  if (affiliation.endsWith('manager-assistant')) return 2;
  return affiliation === 'member' ? 1 : 0;
};

export const AffiliationHierarchy = {
  /** From 0 on, the one may send the other out of a call. */
  compare: (mine: string | undefined, theirs: string | undefined) => (mine ? rank(mine) - rank(theirs) : -1),
};
