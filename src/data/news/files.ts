import { bareJid } from '../../core/jid';
import { splitContainer } from '../../net/xmpp/elements';
import type { State, Thunk } from '../../store/access';
import type { ObjectIndex } from '../files/objectIndex';
import { indexedObjects } from '../files/selectors';
import { untrackNewNodes } from '../files/slices';
import type { NodeId, ObjectRecord, RetractedNode } from '../files/types';
import type { FileListing } from '../sets/itemQuery';

export type PushedFile = { node: string; object: ObjectRecord };

/** Set → the places where somebody else has put a file that was not there before. `known` is the index from then. */
export const newAmongPushed = (pushed: PushedFile[], gone: Set<NodeId>, known: ObjectIndex['nodeId'], { me, permissions }: State) => {
  const given = new Map(pushed.flatMap(({ object }) => (object.nodes ?? []).map(({ nodeId }) => [nodeId, object])));
  const isBin = (folder: NodeId) => (given.get(folder) ?? known.get(folder))?.is_recycle_bin;
  const news: Record<string, NodeId[]> = {};
  for (const { node, object } of pushed) {
    const { kind, setJid, container } = splitContainer(node);
    if (kind === 'dept' || container === 'archive' || bareJid(object.modified_by ?? '') === me) continue;
    for (const { nodeId, owner, tree_path: path } of object.nodes ?? []) {
      const mayView = 'objects.view_container' in (permissions[owner]?.share ?? {});
      if (!mayView || known.get(nodeId) || gone.has(nodeId) || path.some(isBin)) continue;
      const nodes = (news[owner] ??= []);
      if (owner === setJid) nodes.push(nodeId);
    }
  }
  return news;
};

/** Set → the places of files that others have changed since its files were last announced. */
export const newInListing = ({ files }: FileListing, jids: string[], { newFiles, containerState, me, incidents, groups }: State) => {
  const news = new Map<string, NodeId[]>(jids.map((jid) => [jid, []]));
  for (const { modified, modified_by, nodes = [] } of Object.values(files).flat()) {
    if (bareJid(modified_by ?? '') === me) continue;
    for (const { nodeId, owner } of nodes) {
      const announced = containerState[owner]?.objectNotifications;
      const isMine = owner === me || owner in incidents || owner in groups;
      if (!isMine || !announced || !modified || modified < announced) continue;
      const places = news.get(owner);
      if (places) places.push(nodeId);
      else news.set(owner, [nodeId]);
    }
  }
  return Object.fromEntries([...news].map(([owner, places]) => [owner, [...new Set([...(newFiles[owner] ?? []), ...places])]]));
};

/** What was new when the app was closed may have been deleted since. */
export const unmarkDeleted =
  (sets: string[]): Thunk =>
  (dispatch, getState) => {
    const { newFiles } = getState();
    const { nodeId: places } = indexedObjects(getState());
    const deleted = sets.flatMap((owner) =>
      (newFiles[owner] ?? []).filter((node) => !places.get(node)).map((node): RetractedNode => [node, [undefined, owner]]),
    );
    if (deleted.length > 0) dispatch(untrackNewNodes(deleted));
  };
