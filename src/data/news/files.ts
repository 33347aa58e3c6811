import { bareJid, isIncidentJid } from '../../core/jid';
import { splitContainer } from '../../net/xmpp/elements';
import { getServerTime } from '../../net/xmpp/time';
import { state, type State, type Thunk } from '../../store/access';
import { LOAD_COMPLETED } from '../files/objectSlices';
import type { ObjectIndex } from '../files/objectIndex';
import { indexedObjects } from '../files/selectors';
import { untrackNewNodes } from '../files/slices';
import type { NodeId, ObjectNode, ObjectRecord, RetractedNode } from '../files/types';
import type { FileListing } from '../sets/itemQuery';
import { setByJid } from '../sets/selectors';

/** An object as it stands now, and the `places` that it had when it was pushed: within a moment more can come. */
export type PushedFile = { node: string; object: ObjectRecord; places?: ObjectNode[] };
type Index = ObjectIndex['nodeId'];

/** Once a set has been listed, the store knows each place in it. */
const isListed = (state: State, jid: string) =>
  state.objectsLoading[jid] === LOAD_COMPLETED || (setByJid(state, jid)?.rootNodeId ?? '') in state.files;

/** Where nobody looks for news: in a recycle bin, and what an incident lends to its groups, in the incident itself. */
const createHidden = (objects: ObjectRecord[], known: Index) => {
  const given = new Map(objects.flatMap((object) => (object.nodes ?? []).map(({ nodeId }) => [nodeId, object])));
  return ({ owner, tree_path: path }: ObjectNode) =>
    path.some((folder) => {
      const { is_recycle_bin: isBin, is_incident_shared_files: isLent } = given.get(folder) ?? known.get(folder) ?? {};
      return isBin || (isLent && isIncidentJid(owner));
    });
};

/** What I put elsewhere myself → until when its new places are no news. They may be told after the answer. */
const placed = new Map<string, number>();
const TOLD_WITHIN = 10_000;

/** Moves or shares an object, with all that lies in it. What is pushed does not say who has done that. */
export const whilePlacing = async <T>(jid: string, place: () => Promise<T>) => {
  const { parentNodeId: folders } = indexedObjects(state());
  const { nodes: places = [] } = state().objects.get(jid) ?? {};
  const nodes = new Set(places.map(({ nodeId }) => nodeId));
  const jids = new Set([jid]);
  // A set also visits what is added on the way.
  for (const node of nodes)
    folders.get(node)?.forEach((entry) => {
      nodes.add(entry.nodeId);
      jids.add(entry.jid);
    });
  const note = (until: number) => jids.forEach((one) => placed.set(one, until));
  note(Infinity);
  try {
    return await place();
  } finally {
    note(performance.now() + TOLD_WITHIN);
  }
};

/**
 * Whether an old file has been shared with a set whose files nobody knows, or moved there from another one: it is pushed with several places
 * then, and the newest has the highest number. When somebody edits a shared file it looks the same.
 */
const hasJustCome = ({ nodeId }: ObjectNode, places: ObjectNode[], { modified }: ObjectRecord, seen: string) => {
  const isNewest = places.length > 1 && places.every((other) => Number(other.nodeId) <= Number(nodeId));
  const isEdited = !!modified && modified > seen && Date.parse(modified) > getServerTime() - TOLD_WITHIN;
  return isNewest && !isEdited;
};

/** Set → the places where somebody else has put a file that was not there before. `known` is the index from then. */
export const newAmongPushed = (pushed: PushedFile[], gone: Set<NodeId>, known: Index, state: State) => {
  const { me, permissions, containerState, groups } = state;
  const isHidden = createHidden(
    pushed.map(({ object }) => object),
    known,
  );
  // Until an incident has been listed nobody knows its folders, but what it lends lies in its groups, too.
  const isLent = ({ nodes = [] }: ObjectRecord, owner: string) =>
    !isListed(state, owner) && nodes.some((other) => groups[other.owner]?.incident === owner);
  const news: Record<string, NodeId[]> = {};
  for (const { node, object, places = object.nodes ?? [] } of pushed) {
    const { kind, setJid, container } = splitContainer(node);
    if (kind === 'dept' || container === 'archive' || bareJid(object.modified_by ?? '') === me) continue;
    if (performance.now() < (placed.get(object.jid) ?? 0)) continue;
    for (const place of object.nodes ?? []) {
      const { nodeId, owner } = place;
      const mayView = 'objects.view_container' in (permissions[owner]?.share ?? {});
      if (!mayView || known.get(nodeId) || gone.has(nodeId) || isHidden(place) || isLent(object, owner)) continue;
      // Until then an old file that changes is unknown, too.
      const seen = containerState[owner]?.objectNotifications ?? '';
      const isOld = !isListed(state, owner) && !!object.created && object.created < seen;
      if (isOld && !hasJustCome(place, places, object, seen)) continue;
      const nodes = (news[owner] ??= []);
      if (owner === setJid) nodes.push(nodeId);
    }
  }
  return news;
};

/**
 * Set → the places of files that others have put there or changed while nothing could be pushed. After a start the store knows none, and
 * only the changes tell: no place says since when it has been there.
 */
export const newInListing = ({ files }: FileListing, jids: string[], state: State) => {
  const { newFiles, containerState, me, incidents, groups } = state;
  const known = indexedObjects(state).nodeId;
  const objects = Object.values(files).flat();
  const isHidden = createHidden(objects, known);
  const isNew = ({ modified }: ObjectRecord, { nodeId, owner }: ObjectNode) => {
    const announced = containerState[owner]?.objectNotifications;
    const hasChanged = !!announced && !!modified && modified >= announced;
    const before = known.get(nodeId);
    return before ? hasChanged && before.modified !== modified : hasChanged || isListed(state, owner);
  };
  const news = new Map<string, NodeId[]>(jids.map((jid) => [jid, []]));
  for (const object of objects) {
    if (bareJid(object.modified_by ?? '') === me) continue;
    for (const place of object.nodes ?? []) {
      const { nodeId, owner } = place;
      const isMine = owner === me || owner in incidents || owner in groups;
      if (!isMine || isHidden(place) || !isNew(object, place)) continue;
      const places = news.get(owner);
      if (places) places.push(nodeId);
      else news.set(owner, [nodeId]);
    }
  }
  return Object.fromEntries([...news].map(([owner, places]) => [owner, [...new Set([...(newFiles[owner] ?? []), ...places])]]));
};

/** A new file that is thrown away takes its mark along. */
export const unmarkThrownAway =
  (objects: ObjectRecord[]): Thunk =>
  (dispatch, getState) => {
    const { newFiles } = getState();
    const marked = objects.flatMap(({ nodes = [] }) => nodes.filter(({ nodeId, owner }) => newFiles[owner]?.includes(nodeId)));
    const isHidden = createHidden(objects, indexedObjects(getState()).nodeId);
    const gone = marked.filter(isHidden).map(({ nodeId, owner }): RetractedNode => [nodeId, [undefined, owner]]);
    if (gone.length > 0) dispatch(untrackNewNodes(gone));
  };

/** What was new in these sets may have been deleted since, or thrown away. */
export const unmarkGone =
  (sets: string[]): Thunk =>
  (dispatch, getState) => {
    const { newFiles } = getState();
    const { nodeId: places } = indexedObjects(getState());
    const isHidden = createHidden([], places);
    const isGone = (node: NodeId) => {
      const place = places.get(node);
      return !place || isHidden(place);
    };
    const gone = sets.flatMap((owner) => (newFiles[owner] ?? []).filter(isGone).map((node): RetractedNode => [node, [undefined, owner]]));
    if (gone.length > 0) dispatch(untrackNewNodes(gone));
  };
