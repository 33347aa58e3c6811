import { weakMapMemoize } from 'reselect';
import { getAlias, type Named } from '../../core/alias';
import { naturalSort } from '../../core/utils';
import type { Presence } from '../../data/sets/presence';
import type { SetRecord } from '../../data/sets/types';

export type RosterRow = SetRecord & {
  /** Not every list tells who is there. */
  presence?: Presence;
  affiliation?: string;
  deptName?: string;
  /** Somebody of whom I may know no more than a name: nothing can be done with the row. */
  isWithheld?: boolean;
};

/** It stays the same object while nothing in it has changed, so that only changed rows are drawn again. */
export const rowOf = weakMapMemoize(
  (user: SetRecord, presence: Presence = 'Offline', affiliation?: string, deptName?: string): RosterRow => ({
    ...user,
    presence,
    affiliation,
    deptName,
  }),
);

export const byName = <Person extends Named>(people: readonly Person[]) => {
  const named = people.map((user) => ({ user, name: getAlias(user).toLowerCase() }));
  return named.sort((a, b) => naturalSort(a.name, b.name)).map(({ user }) => user);
};

const BEST_FIRST: Presence[] = ['Available', 'Online', 'Unavailable', 'Offline'];
export const presenceOrder = ({ presence = 'Offline' }: RosterRow) => BEST_FIRST.indexOf(presence);
