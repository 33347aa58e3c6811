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

/**
 * Keeps one index of all objects and brings it up to date by what has changed: building it anew takes a tenth of a second
 * in a large organisation, and files arrive one by one. An index once given out stays as it was.
 */
export const createObjectIndexer = () => {
  let objects: ObjectMap = {};
  let roots: Roots = {};
  let index: ObjectIndex = { nodeId: {}, parentNodeId: {}, rootNodeId: {} };
  /** The order in which the objects came into the store. */
  const ranks = new Map<string, number>();
  let nextRank = 0;

  const findChanges = (nextObjects: ObjectMap, nextRoots: Roots) => {
    const changed = new Set<string>();
    let count = 0;
    for (const jid in nextObjects) {
      count += 1;
      if (nextObjects[jid] !== objects[jid]) changed.add(jid);
      if (!ranks.has(jid)) ranks.set(jid, nextRank++);
    }
    if (ranks.size > count) {
      for (const jid of ranks.keys()) {
        if (jid in nextObjects) continue;
        ranks.delete(jid);
        changed.add(jid);
      }
    }
    if (nextRoots !== roots) {
      for (const id in { ...roots, ...nextRoots }) {
        if (roots[id] !== nextRoots[id]) index.rootNodeId[id]?.forEach(({ jid }) => changed.add(jid));
      }
    }
    return changed;
  };

  /** Takes the changed objects out of the lists that held them and puts their new entries in, in order. */
  const updateLists = (
    lists: Record<NodeId, ObjectEntry[]>,
    changed: Set<string>,
    keys: Set<NodeId>,
    added: Map<NodeId, ObjectEntry[]>,
  ) => {
    const next = { ...lists };
    for (const key of keys) {
      const list = (lists[key] ?? []).filter(({ jid }) => !changed.has(jid)).concat(added.get(key) ?? []);
      if (list.length > 0) next[key] = list.sort((a, b) => ranks.get(a.jid)! - ranks.get(b.jid)!);
      else delete next[key];
    }
    return next;
  };

  return (nextObjects: ObjectMap, nextRoots: Roots): ObjectIndex => {
    const changed = findChanges(nextObjects, nextRoots);
    if (changed.size > 0) {
      const nodeId = { ...index.nodeId };
      const [parents, rootIds] = [new Set<NodeId>(), new Set<NodeId>()];
      const [byParent, byRoot] = [new Map<NodeId, ObjectEntry[]>(), new Map<NodeId, ObjectEntry[]>()];
      const add = (map: Map<NodeId, ObjectEntry[]>, key: NodeId, entry: ObjectEntry) => {
        const list = map.get(key);
        if (list) list.push(entry);
        else map.set(key, [entry]);
      };
      for (const jid of changed) {
        for (const node of objects[jid]?.nodes ?? []) {
          delete nodeId[node.nodeId];
          parents.add(node.parentNodeId);
          rootIds.add(rootOf(node));
        }
      }
      for (const jid of changed) {
        const object = nextObjects[jid];
        for (const node of object?.nodes ?? []) {
          const root = rootOf(node);
          const entry: ObjectEntry = { ...object, ...node, rootNodeJid: nextRoots[root] };
          nodeId[node.nodeId] = entry;
          parents.add(node.parentNodeId);
          rootIds.add(root);
          add(byParent, node.parentNodeId, entry);
          add(byRoot, root, entry);
        }
      }
      index = {
        nodeId,
        parentNodeId: updateLists(index.parentNodeId, changed, parents, byParent),
        rootNodeId: updateLists(index.rootNodeId, changed, rootIds, byRoot),
      };
    }
    [objects, roots] = [nextObjects, nextRoots];
    return index;
  };
};
