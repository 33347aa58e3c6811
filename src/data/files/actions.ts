import { Events } from '../../platform/events';
import type { Thunk } from '../../store/access';
import { createNotification, NOTIFICATION_NEW_FILE } from '../alerts/notifications';
import { dropPlaces, updateRightsBelow } from './objects';
import { noteGone } from './questions';
import { indexedObjects } from './selectors';
import { setFileNameCount, untrackNewNodes } from './slices';
import type { NodeId, ObjectRecord, RetractedNode } from './types';

export const incrFileNameCount = (): Thunk => (dispatch, getState) => void dispatch(setFileNameCount(getState().fileNameCount + 1));

/** Somebody else has put a file there. */
export const trackNewNode =
  (nodeId: NodeId): Thunk =>
  (dispatch, getState) => {
    const owner = indexedObjects(getState()).nodeId.get(nodeId)?.owner;
    if (!owner) return;
    dispatch({ type: 'TRACK_NEW_NODE', data: { owner, nodeId } });
    dispatch(createNotification(NOTIFICATION_NEW_FILE, { recipient: owner }));
  };

/** Somebody has opened a file at one of its places, and has seen it at all of them. */
export const handleViewFile =
  (owner: string, nodeId: NodeId): Thunk =>
  (dispatch, getState) => {
    const { objects, newFiles } = getState();
    const { nodes = [{ owner, nodeId }] } = objects.get(indexedObjects(getState()).nodeId.get(nodeId)?.jid ?? '') ?? {};
    const marked = nodes.filter((node) => newFiles[node.owner]?.includes(node.nodeId));
    if (marked.length > 0) dispatch(untrackNewNodes(marked.map((node) => [node.nodeId, [undefined, node.owner]])));
  };

/** Somebody has opened or played a file that has been found elsewhere than in a folder. */
export const noteOpened =
  ({ nodes: [node] = [] }: ObjectRecord): Thunk =>
  (dispatch) => {
    if (node) dispatch(handleViewFile(node.owner, node.nodeId));
  };

/** Takes places out of the store, with all that lies below them. Hand in all that came together: it is one change. */
export const retractNodes =
  (nodeIds: NodeId[]): Thunk =>
  (dispatch, getState) => {
    noteGone(nodeIds);
    const { nodeId: places, parentNodeId: folders } = indexedObjects(getState());
    const found = new Set(nodeIds);
    // A set also visits what is added on the way.
    for (const nodeId of found) folders.get(nodeId)?.forEach((entry) => found.add(entry.nodeId));
    const nodes = [...found].map((nodeId): RetractedNode => [nodeId, [places.get(nodeId)?.jid, places.get(nodeId)?.owner]]);
    dispatch(dropPlaces(nodes));
    // What still lies elsewhere may have had rights from here.
    dispatch(updateRightsBelow(nodes.flatMap(([, [jid]]) => jid ?? [])));
  };

/** What stands in a folder for a file on its way goes when the file itself is there, or will not come. */
export const removePlaceholder = (id: string) => ({
  type: 'RETRACT_NODES' as const,
  payload: { nodes: [[id, [id, undefined]]] satisfies RetractedNode[] },
});

/**
 * A report that was written on this device has got its JID from the server: its placeholder goes, and an open form follows it.
 * Who sent it knows which one it is. By names and authors two reports of one day are easily taken for each other.
 */
export const removePendingFile =
  (oldJid: string, published: ObjectRecord): Thunk =>
  (dispatch, getState) => {
    const { objects, sitreps } = getState();
    const placeholder = objects.get(oldJid);
    if (!placeholder) return;
    const file = { ...published, pending: false };
    Events.emit('sitrepSync', { oldJid, file });
    dispatch({ type: 'SET_SITREP', sitrep: { ...file, data: placeholder.data, pendingSubmit: sitreps[oldJid]?.pendingSubmit } });
    dispatch(retractNodes([oldJid]));
  };
