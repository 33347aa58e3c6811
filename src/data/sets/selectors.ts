import { mapValues, pickBy } from '../../core/utils';
import type { State } from '../../store/access';
import { createSelector, keepInner } from '../../store/createSelector';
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

const byNode = (node: 'rootNodeId' | 'archiveNodeId') => (all: SetMap) => {
  const byId: Record<string, SetRecord> = {};
  for (const set of Object.values(all)) {
    const id = set[node];
    if (id) byId[id] = set;
  }
  return byId;
};

export const deptsByNodeId = createSelector([depts], byNode('archiveNodeId'));
export const groupsByNodeId = createSelector([groups], byNode('rootNodeId'));
export const usersByNodeId = createSelector([users], byNode('rootNodeId'));
export const incidentsByNodeId = createSelector([incidents], byNode('rootNodeId'));
export const sitesByNodeId = createSelector([sites], byNode('archiveNodeId'));
const myArchive = createSelector([(state) => state.users[state.me]], (me) => byNode('archiveNodeId')(me ? { me } : {}));

const byContainer = [deptsByNodeId, groupsByNodeId, usersByNodeId, incidentsByNodeId, sitesByNodeId, myArchive];

/** Root node of a container → the set whose files it holds. */
export const setsByNodeId = createSelector(byContainer, merge);

/** Root node of a container → JID. Each kind apart: a new name in one of them must not cost a walk over all. */
export const rootJids = createSelector(
  byContainer.map((sets) => createSelector([sets], (all) => mapValues(all, ({ jid }) => jid))),
  (...maps): Record<string, string> => Object.assign({}, ...maps),
);
