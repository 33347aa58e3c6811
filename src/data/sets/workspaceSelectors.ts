import type { State } from '../../store/access';
import { createSelector } from '../../store/createSelector';
import { myPrimaryResource } from '../positions/selectors';
import { myGroups, setByJid } from './selectors';

const NONE: string[] = [];

export const activeGroupSelector = (state: State): string | undefined => state.activeGroups[0];

/** The record of the group, incident or user that I work in. */
export const activeWorkspace = ({ activeGroups: [jid], groups, users, incidents }: State) => groups[jid] ?? users[jid] ?? incidents[jid];

/** My set that is active, else my own record. */
export const selectSet = (state: State) => myGroups(state)[state.activeGroups[0]] ?? state.users[state.me];

export const activeGroupFilters = (state: State) => state.groupFilters[state.activeGroups[0]] ?? NONE;

/** The incident whose messages reach the active workspace too. */
export const activeGroupBroadcast = createSelector([activeWorkspace], (workspace) => (workspace?.incident ? [workspace.incident] : NONE));

/** Nothing older than the oldest of the sets shown together is of interest; in my own workspace everything is. */
export const oldestSetDate = (state: State): string | undefined => {
  const filter = activeGroupFilters(state);
  if (filter.includes(state.me)) return undefined;
  return filter.flatMap((jid) => setByJid(state, jid)?.created || []).sort()[0];
};

type Place = { lat: number; lon: number };

/** Where I am; a coordinate of exactly 0 is none. */
export const myLocation = createSelector([myPrimaryResource], (resource): Place | undefined => {
  const [lat, lon] = [Number(resource?.lat), Number(resource?.lon)];
  return lat && lon ? { lat, lon } : undefined;
});

/** Where a map opens: at my position, else at the workspace's, else at the department's. */
export const defaultLocation = createSelector(
  [myLocation, activeWorkspace, (state) => state.depts[state.defaultDept], (state) => state.me],
  (mine, workspace, dept, me): Place => {
    if (mine) return mine;
    const set = [workspace?.jid === me ? undefined : workspace, dept].find((place) => place?.latitude && place.longitude);
    return { lat: Number(set?.latitude ?? 0), lon: Number(set?.longitude ?? 0) };
  },
);
