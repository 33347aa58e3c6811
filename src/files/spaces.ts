import { getDisplayName } from '../core/jid';
import type { NodeId } from '../data/files/types';
import { holds } from '../data/rights/mayDo';
import { myGroups, setByNodeId } from '../data/sets/selectors';
import groupSort from '../data/sets/sort';
import type { SetRecord } from '../data/sets/types';
import { i18n } from '../i18n';
import type { State } from '../store/access';
import { siteName } from './folder';

/** A container in which one can look for files. */
export type Space = { nodeId: NodeId; set: SetRecord; name: string; isArchive: boolean; child?: boolean };

const spaceAt = (state: State, nodeId: NodeId | undefined, child?: boolean): Space[] => {
  const set = setByNodeId(state, nodeId);
  if (!set || nodeId === undefined) return [];
  const isArchive = String(nodeId) === String(set.archiveNodeId);
  const mine = isArchive ? 'common:labels:myResources' : 'common:labels:myWorkspace';
  return [{ nodeId, set, isArchive, child, name: set.jid === state.me ? i18n.t(mine) : siteName(getDisplayName(set)) }];
};

/** All that I can reach: what is mine, the archives of my department and my site, and my groups and incidents. */
const reachable = (state: State): Space[] => {
  const { users, me, depts, defaultDept, sites, defaultSite } = state;
  const archives = [depts[defaultDept], sites[defaultSite]].filter(
    (set) => set && holds(state, set.jid, 'archive', 'objects.view_container'),
  );
  return [
    ...spaceAt(state, users[me]?.rootNodeId),
    ...spaceAt(state, users[me]?.archiveNodeId),
    ...archives.flatMap((set) => spaceAt(state, set.archiveNodeId)),
    ...groupSort(myGroups(state)).flatMap((set) => spaceAt(state, set.rootNodeId, set.child)),
  ];
};

/** The given containers alone, in the order in which all are listed; what is none of mine comes last. */
export const spacesOf = (state: State, rootNodes?: NodeId[]): Space[] => {
  const all = reachable(state);
  if (!rootNodes) return all;
  const wanted = new Set(rootNodes.map(String));
  const known = all.filter(({ nodeId }) => wanted.delete(String(nodeId)));
  return [...known, ...[...wanted].flatMap((nodeId) => spaceAt(state, Number(nodeId)))];
};
