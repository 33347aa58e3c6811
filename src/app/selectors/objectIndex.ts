import type { NodeId, ObjectMap, ObjectNode, ObjectRecord } from '../objects/types';

/** One place of an object: the object's fields with the place's laid over them, and the set in whose container it lies. */
export type ObjectEntry = ObjectRecord & ObjectNode & { rootNodeJid?: string };

export type ObjectIndex = {
  nodeId: Record<NodeId, ObjectEntry>;
  /** Folder → what lies directly in it, in the order of the objects. */
  parentNodeId: Record<NodeId, ObjectEntry[]>;
  /** Root of a container → everything below it. */
  rootNodeId: Record<NodeId, ObjectEntry[]>;
};

/** Root node → JID of the set. */
type Roots = Record<NodeId, string>;

const rootOf = ({ tree_path }: ObjectNode) => tree_path[tree_path.length - 1];

type Lists = Map<NodeId, ObjectEntry[]>;

const add = (lists: Lists, key: NodeId, entry: ObjectEntry) => {
  const list = lists.get(key);
  if (list) list.push(entry);
  else lists.set(key, [entry]);
};

const NOTHING: ObjectIndex = { nodeId: {}, parentNodeId: {}, rootNodeId: {} };

/** The objects that are new, changed or gone, or lie in a container whose set has changed, in the order of the store. */
const findChanges = (old: ObjectMap, oldSize: number, next: ObjectMap, moved: Set<string>) => {
  const changed = new Set<string>();
  let [size, stayed] = [0, 0];
  for (const jid in next) {
    const before = old[jid];
    size += 1;
    if (before) stayed += 1;
    if (next[jid] !== before || moved.has(jid)) changed.add(jid);
  }
  if (stayed < oldSize) for (const jid in old) if (!(jid in next)) changed.add(jid);
  return { changed, size };
};

/** Puts the new entries of changed objects into the lists, in the order of the store. */
const updateLists = (
  old: Record<NodeId, ObjectEntry[]>,
  changed: Set<string>,
  left: Set<NodeId>,
  added: Lists,
  isNew: (entry: ObjectEntry) => boolean,
  order: () => Map<string, number>,
) => {
  const next = { ...old };
  for (const key of left) {
    const kept = old[key].filter(({ jid }) => !changed.has(jid));
    if (kept.length > 0) next[key] = kept;
    else delete next[key];
  }
  for (const [key, entries] of added) {
    const kept = next[key];
    next[key] = kept ? [...kept, ...entries] : entries;
    // New objects are the last ones of the store anyway.
    if (kept && !entries.every(isNew)) next[key].sort((a, b) => order().get(a.jid)! - order().get(b.jid)!);
  }
  return next;
};

/**
 * Keeps one index of all objects and brings it up to date by what has changed: building it anew takes long in a large
 * organisation, and files arrive one by one. An index once given out stays as it was.
 */
export const createObjectIndexer = () => {
  let objects: ObjectMap = {};
  let size = 0;
  let roots: Roots = {};
  let index = NOTHING;

  const updated = (nextObjects: ObjectMap, nextRoots: Roots, changed: Set<string>): ObjectIndex => {
    const nodeId = { ...index.nodeId };
    const [gone, oldParents, oldRoots] = [new Set<NodeId>(), new Set<NodeId>(), new Set<NodeId>()];
    const [byParent, byRoot]: Lists[] = [new Map(), new Map()];
    for (const jid of changed) {
      for (const node of objects[jid]?.nodes ?? []) {
        gone.add(node.nodeId);
        oldParents.add(node.parentNodeId);
        oldRoots.add(rootOf(node));
      }
    }
    for (const jid of changed) {
      const object = nextObjects[jid];
      for (const node of object?.nodes ?? []) {
        const root = rootOf(node);
        const entry: ObjectEntry = { ...object, ...node, rootNodeJid: nextRoots[root] };
        nodeId[node.nodeId] = entry;
        gone.delete(node.nodeId);
        add(byParent, node.parentNodeId, entry);
        add(byRoot, root, entry);
      }
    }
    // Only for those: a map from which something has been deleted is slow.
    for (const id of gone) delete nodeId[id];
    let order: Map<string, number> | undefined;
    const ordered = () => (order ??= new Map(Object.keys(nextObjects).map((jid, place) => [jid, place])));
    const isNew = ({ jid }: ObjectEntry) => !objects[jid];
    return {
      nodeId,
      parentNodeId: updateLists(index.parentNodeId, changed, oldParents, byParent, isNew, ordered),
      rootNodeId: updateLists(index.rootNodeId, changed, oldRoots, byRoot, isNew, ordered),
    };
  };

  return (nextObjects: ObjectMap, nextRoots: Roots): ObjectIndex => {
    const moved = new Set<string>();
    if (nextRoots !== roots) {
      for (const id in { ...roots, ...nextRoots }) {
        if (roots[id] !== nextRoots[id]) index.rootNodeId[id]?.forEach(({ jid }) => moved.add(jid));
      }
    }
    const { changed, size: nextSize } = findChanges(objects, size, nextObjects, moved);
    if (nextSize === 0) index = NOTHING;
    else if (changed.size > 0) index = updated(nextObjects, nextRoots, changed);
    [objects, size, roots] = [nextObjects, nextSize, nextRoots];
    return index;
  };
};
