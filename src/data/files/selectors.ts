import type { State } from '../../store/access';
import { createSelector } from '../../store/createSelector';
import { rootJids } from '../sets/selectors';
import { activeWorkspace, selectSet } from '../sets/workspaceSelectors';
import { readRoute } from '../view/route';
import { createObjectIndexer, type ObjectEntry, type ObjectIndex } from './objectIndex';
import { FOLDER } from './objectTypes';
import type { NodeId } from './types';

/** Every place of every object, found by its node, by its folder and by the root of its container. */
export const indexedObjects = createSelector([(state) => state.objects, rootJids], createObjectIndexer());

/** The files below a folder, by JID, without what is deleted and without the set's own map. */
export const getFiles = (nodeId: NodeId | undefined, byParent: ObjectIndex['parentNodeId']): Record<string, ObjectEntry> => {
  const files: Record<string, ObjectEntry> = {};
  for (const entry of byParent.get(nodeId) ?? []) {
    if (entry.type !== FOLDER && entry.name !== 'DefaultMap') files[entry.jid] = entry;
    if (entry.type === FOLDER && entry.name !== 'Recycle Bin') Object.assign(files, getFiles(entry.nodeId, byParent));
  }
  return files;
};

/** The files of the active workspace, with those of its incident. */
export const groupFiles = createSelector(
  [activeWorkspace, indexedObjects, (state) => state.incidents],
  (workspace, { parentNodeId }, incidents): Record<string, ObjectEntry> => ({
    ...getFiles(workspace?.rootNodeId, parentNodeId),
    ...getFiles(incidents[workspace?.incident ?? '']?.rootNodeId, parentNodeId),
  }),
);

/** The folder that the route names. */
export const selectNodeId = ({ route }: State) => readRoute(route).segments[0];

export const selectFilesNodeId = (state: State): NodeId | undefined => selectNodeId(state) ?? selectSet(state)?.rootNodeId;

/** The folder of shared incident files in the tree that is open. */
export const activeIncidentResourcesNode = (state: State): ObjectEntry | undefined => {
  const { nodeId, parentNodeId } = indexedObjects(state);
  const current = selectFilesNodeId(state) ?? '';
  const root = nodeId.get(current)?.tree_path.at(-1) ?? current;
  return parentNodeId.get(root)?.find((entry) => entry.is_incident_shared_files);
};

export const selectSortType = (state: State) => state.fileSortType;
export const selectCarousel = (state: State) => state.carousel;
