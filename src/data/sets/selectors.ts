import { mapValues, pickBy } from '../../core/utils';
import type { State } from '../../store/access';
import { createSelector, keepInner } from '../../store/createSelector';
import type { NodeId } from '../files/types';
import type { SetMap, SetRecord } from './types';

const users = (state: State) => state.users;
const depts = (state: State) => state.depts;
const groups = (state: State) => state.groups;
const incidents = (state: State) => state.incidents;
const sites = (state: State) => state.sites;

const merge = (...maps: SetMap[]): SetMap => Object.assign({}, ...maps);

/** Every set that the store knows. */
export const setsByJid = createSelector([users, depts, groups, incidents, sites], merge);

type Sets = Pick<State, 'sites' | 'incidents' | 'groups' | 'depts' | 'users'>;

/** One of them; cheaper than the map of all, which is made anew after every change. */
export const setByJid = ({ sites, incidents, groups, depts, users }: Sets, jid: string): SetRecord | undefined =>
  sites[jid] ?? incidents[jid] ?? groups[jid] ?? depts[jid] ?? users[jid];

export const myDepts = createSelector([depts], (all) => pickBy(all, ({ myAffiliation }) => myAffiliation !== 'none'));

/** The active groups and incidents that I belong to. */
export const myGroups = createSelector([groups, incidents, (state) => state.permissions], (allGroups, allIncidents, permissions) =>
  pickBy(merge(allGroups, allIncidents), ({ active }, jid) => active === true && jid in permissions),
);

const keepGroups = keepInner<SetMap>();

/** Incident → its groups. Those of no incident stand under the empty text. */
export const groupsByIncidentJid = createSelector([groups], (all) => {
  const byIncident: Record<string, SetMap> = {};
  for (const jid of Object.keys(all)) (byIncident[all[jid].incident ?? ''] ??= {})[jid] = all[jid];
  return keepGroups(byIncident);
});

type Container = 'rootNodeId' | 'archiveNodeId';

/** Root node → JID, of one kind of sets. A set that has only got a new name costs no new map. */
const rootsOf = (sets: (state: State) => SetMap, container: Container) =>
  createSelector([createSelector([sets], (all) => mapValues(all, (set) => set[container]))], (nodes) => {
    const jids: Record<string, string> = {};
    for (const jid of Object.keys(nodes)) if (nodes[jid]) jids[nodes[jid]] = jid;
    return jids;
  });

const mine = createSelector([(state) => state.users[state.me]], (user): SetMap => (user ? { [user.jid]: user } : {}));

/** Root node of a container → JID of the set whose files it holds. */
export const rootJids = createSelector(
  [
    rootsOf(depts, 'archiveNodeId'),
    rootsOf(groups, 'rootNodeId'),
    rootsOf(users, 'rootNodeId'),
    rootsOf(incidents, 'rootNodeId'),
    rootsOf(sites, 'archiveNodeId'),
    rootsOf(mine, 'archiveNodeId'),
  ],
  (...maps): Record<string, string> => Object.assign({}, ...maps),
);

/** The set in whose container all lies that has this root node. */
export const setByNodeId = (state: State, root?: NodeId) => setByJid(state, rootJids(state)[root ?? '']);
