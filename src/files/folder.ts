import { weakMapMemoize } from 'reselect';
import { getDisplayName } from '../core/jid';
import { isFound } from '../core/utils';
import { getFileName } from '../data/files/fileNames';
import type { ObjectEntry } from '../data/files/objectIndex';
import { ARCHIVE_KEY, LOAD_COMPLETED, LOAD_ERROR, LOAD_REQUESTED } from '../data/files/objectSlices';
import { FOLDER } from '../data/files/objectTypes';
import { sortFiles } from '../data/files/ordering';
import { activeIncidentResourcesNode, indexedObjects, selectFilesNodeId } from '../data/files/selectors';
import type { NodeId } from '../data/files/types';
import { holds } from '../data/rights/mayDo';
import { rootJids, setByJid, setByNodeId } from '../data/sets/selectors';
import type { SetRecord } from '../data/sets/types';
import { selectSet } from '../data/sets/workspaceSelectors';
import { ROUTES } from '../data/view/route';
import { i18n } from '../i18n';
import type { State } from '../store/access';

/** An object at one of its places. The roots of archives stand among them too, but nothing can be done with those. */
export type Row = ObjectEntry & { hideOptions?: boolean };

/** Whether a file is found by what somebody types above a list. */
export const matches = (file: Row, search: string) => isFound(search, getFileName(file));

/** A site without a name has the key of one. */
export const siteName = (name = '') => (name.startsWith('common:') ? i18n.t(name) : name);

/** What a file tab shows. Its values stay the same objects until something in them changes. */
export type OpenFolder = {
  route: typeof ROUTES.files | typeof ROUTES.archive;
  container: 'share' | 'archive';
  /** A folder, a file in it, a container's root, or 0 for the list of archives. */
  nodeId: NodeId;
  /** What lies there; the root of a share container is no object. */
  node?: Row;
  rootNodeId: NodeId;
  /** Of an archive, what is shown for its root. */
  root?: Row;
  /** Somebody has deleted it, or it is no longer for me. */
  isGone: boolean;
  rows: Row[];
  /** Whose container it is. */
  set?: SetRecord;
  rootName: string;
  loading: boolean;
  hasFailed: boolean;
  mayChange: boolean;
  inRecycleBin: boolean;
  /** It holds what an incident shares with its groups. */
  isResources: boolean;
  /** The folder with that; it has a place of its own below the list. */
  resources?: Row;
};

const sorted = weakMapMemoize((entries: ObjectEntry[], sortType: string): Row[] =>
  sortFiles(entries, 0, sortType).filter((entry) => !entry.is_incident_shared_files),
);
const NOTHING: Row[] = [];

const contentOf = (state: State, folder?: NodeId) => {
  const entries = indexedObjects(state).parentNodeId.get(folder);
  return entries ? sorted(entries, state.fileSortType) : NOTHING;
};

/** Of a file the folder around it is listed. */
const listed = (nodeId: NodeId, node?: Row) => (!node || node.type === FOLDER ? nodeId : (node.parentNodeId ?? nodeId));

const lies = (state: State, node: Row | undefined, mark: 'is_recycle_bin' | 'is_incident_shared_files') =>
  !!node?.tree_path.some((place) => indexedObjects(state).nodeId.get(place)?.[mark]);

const mayFill = (state: State, node: Row | undefined, set: SetRecord | undefined, container: 'share' | 'archive') => {
  if (!node || node.hideOptions) return !!set && holds(state, set.jid, container, 'objects.change_container');
  return node.type !== FOLDER || 'objects.change_object' in (node.permissions ?? {});
};

export const shareFolder = (state: State): OpenFolder => {
  const set = selectSet(state);
  const nodeId = state.fileManagerNav[state.activeGroups[0]]?.[ROUTES.files] ?? selectFilesNodeId(state) ?? 0;
  const node = indexedObjects(state).nodeId.get(nodeId);
  const isRoot = String(nodeId) === String(set?.rootNodeId) || nodeId in rootJids(state);
  const progress = state.objectsLoading[set?.jid ?? ''];
  const isResources = set?.type === 'incident' || lies(state, node, 'is_incident_shared_files');
  return {
    route: ROUTES.files,
    container: 'share',
    nodeId,
    node,
    rootNodeId: node?.tree_path.at(-1) ?? (isRoot ? nodeId : (set?.rootNodeId ?? 0)),
    isGone: !isRoot && (!node || !!node.retracted),
    rows: contentOf(state, listed(nodeId, node)),
    set,
    rootName: !set || set.jid === state.me ? i18n.t('common:labels:myWorkspace') : getDisplayName(set),
    loading: progress !== LOAD_COMPLETED && progress !== LOAD_ERROR,
    hasFailed: progress === LOAD_ERROR,
    mayChange: mayFill(state, node, set, 'share'),
    inRecycleBin: lies(state, node, 'is_recycle_bin'),
    isResources,
    resources: isResources ? undefined : activeIncidentResourcesNode(state),
  };
};

const rootRow = weakMapMemoize(({ jid, archiveNodeId: nodeId = 0 }: SetRecord, name: string): Row => {
  return { jid, name, type: FOLDER, nodeId, parentNodeId: 0, owner: jid, tree_path: [nodeId], hideOptions: true };
});
const rootList = weakMapMemoize((...rows: Row[]) => rows);

/** My own archive, that of my department and that of my site, as far as I may look into them. */
const archiveRoots = (state: State) => {
  const roots = [state.me, state.defaultDept, state.defaultSite].flatMap((jid) => {
    const set = setByJid(state, jid);
    if (!set?.archiveNodeId || !holds(state, jid, 'archive', 'objects.view_container')) return [];
    return rootRow(set, jid === state.me ? i18n.t('common:labels:myResources') : set.alias || siteName(set.name));
  });
  return rootList(...roots);
};

export const archiveFolder = (state: State): OpenFolder => {
  const nodeId = state.fileManagerNav[state.me]?.[ROUTES.archive] ?? 0;
  const roots = archiveRoots(state);
  const node = indexedObjects(state).nodeId.get(nodeId) ?? roots.find((one) => one.nodeId === nodeId);
  const rootNodeId = node?.tree_path.at(-1) ?? 0;
  const set = setByNodeId(state, rootNodeId);
  const rows = nodeId === 0 ? roots : contentOf(state, listed(nodeId, node));
  const isLoading = (progress: number) =>
    Object.entries(state.objectsLoading).some(([key, at]) => key.endsWith(ARCHIVE_KEY) && at === progress);
  return {
    route: ROUTES.archive,
    container: 'archive',
    nodeId,
    node,
    rootNodeId,
    root: roots.find((one) => one.nodeId === rootNodeId),
    isGone: nodeId !== 0 && (!node || !!node.retracted),
    rows,
    set,
    rootName: i18n.t('common:labels:myResources'),
    // Each folder that is opened asks for the archives again; what is known stays in sight meanwhile.
    loading: nodeId !== 0 && rows.length === 0 && isLoading(LOAD_REQUESTED),
    hasFailed: nodeId !== 0 && rows.length === 0 && isLoading(LOAD_ERROR),
    mayChange: mayFill(state, node, set, 'archive'),
    inRecycleBin: lies(state, node, 'is_recycle_bin'),
    isResources: false,
  };
};
