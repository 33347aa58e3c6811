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
const findChanges = (old: ObjectMap, next: ObjectMap, moved: Set<string>) => {
  const changed = new Set<string>();
  for (const jid in next) if (next[jid] !== old[jid] || moved.has(jid)) changed.add(jid);
  for (const jid in old) if (!(jid in next)) changed.add(jid);
  return changed;
};

/** Takes the changed objects out of the lists that held them and puts their new entries in, in the order of the store. */
const updateLists = (
  old: Record<NodeId, ObjectEntry[]>,
  changed: Set<string>,
  left: Set<NodeId>,
  added: Lists,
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
    next[key] = kept ? [...kept, ...entries].sort((a, b) => order().get(a.jid)! - order().get(b.jid)!) : entries;
  }
  return next;
};

/**
 * Keeps one index of all objects and brings it up to date by what has changed: building it anew takes long in a large
 * organisation, and files arrive one by one. An index once given out stays as it was.
 */
export const createObjectIndexer = () => {
  let objects: ObjectMap = {};
  let roots: Roots = {};
  let index = NOTHING;

  const updated = (nextObjects: ObjectMap, nextRoots: Roots, changed: Set<string>): ObjectIndex => {
    if (Object.keys(nextObjects).length === 0) return NOTHING;
    const nodeId = { ...index.nodeId };
    const [oldParents, oldRoots] = [new Set<NodeId>(), new Set<NodeId>()];
    const [byParent, byRoot]: Lists[] = [new Map(), new Map()];
    for (const jid of changed) {
      for (const node of objects[jid]?.nodes ?? []) {
        delete nodeId[node.nodeId];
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
        add(byParent, node.parentNodeId, entry);
        add(byRoot, root, entry);
      }
    }
    let order: Map<string, number> | undefined;
    const ordered = () => (order ??= new Map(Object.keys(nextObjects).map((jid, place) => [jid, place])));
    return {
      nodeId,
      parentNodeId: updateLists(index.parentNodeId, changed, oldParents, byParent, ordered),
      rootNodeId: updateLists(index.rootNodeId, changed, oldRoots, byRoot, ordered),
    };
  };

  return (nextObjects: ObjectMap, nextRoots: Roots): ObjectIndex => {
    const moved = new Set<string>();
    if (nextRoots !== roots) {
      for (const id in { ...roots, ...nextRoots }) {
        if (roots[id] !== nextRoots[id]) index.rootNodeId[id]?.forEach(({ jid }) => moved.add(jid));
      }
    }
    const changed = findChanges(objects, nextObjects, moved);
    if (changed.size > 0) index = updated(nextObjects, nextRoots, changed);
    [objects, roots] = [nextObjects, nextRoots];
    return index;
  };
};
