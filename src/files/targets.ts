import { getActions, type Action } from '../data/files/actionRules';
import { myGroups } from '../data/sets/selectors';
import type { SetRecord } from '../data/sets/types';
import { state } from '../store/access';
import type { Row } from './folder';

/** Whether the file can be brought to a set in one of these ways. */
export const canBring = (file: Row, { jid, rootNodeId }: SetRecord, ways: Action[]) =>
  !!rootNodeId && Object.keys(getActions(file, jid, rootNodeId, new Set(ways))).length > 0;

/** Whether there is any such set: my own workspace, or one of my groups and incidents. */
export const canBringAnywhere = (file: Row, ways: Action[]) => {
  const { users, me } = state();
  return [users[me], ...Object.values(myGroups(state()))].some((set) => set && canBring(file, set, ways));
};
