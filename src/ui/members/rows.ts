import { weakMapMemoize } from 'reselect';
import type { Presence } from '../../data/sets/presence';
import type { SetRecord } from '../../data/sets/types';

export type RosterRow = SetRecord & { presence: Presence; affiliation?: string; deptName?: string };

/** It stays the same object while nothing in it has changed, so that only changed rows are drawn again. */
export const rowOf = weakMapMemoize(
  (user: SetRecord, presence: Presence = 'Offline', affiliation?: string, deptName?: string): RosterRow => ({
    ...user,
    presence,
    affiliation,
    deptName,
  }),
);
