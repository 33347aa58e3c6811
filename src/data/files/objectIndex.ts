import { LargeMap } from '../../core/largeMap';
import type { NodeId, ObjectNode, ObjectRecord } from './types';

/** One place of an object: the object's fields with the place's laid over them, and the set in whose container it lies. */
export type ObjectEntry = ObjectRecord & ObjectNode & { rootNodeJid?: string };

export type ObjectIndex = {
  nodeId: LargeMap<ObjectEntry>;
  /** Folder → what lies directly in it, in the order in which it came there. */
  parentNodeId: LargeMap<ObjectEntry[]>;
  /** Root of a container → everything below it. */
  rootNodeId: LargeMap<ObjectEntry[]>;
};

/** Root node → JID of the set. */
type Roots = Record<NodeId, string>;

const rootOf = ({ tree_path }: ObjectNode) => tree_path[tree_path.length - 1];

/** The changed lists: list → node → what lies there now. */
type Lists = Map<NodeId, Map<NodeId, ObjectEntry>>;

const listAt = (lists: Lists, key: NodeId) => {
  let list = lists.get(key);
  if (!list) lists.set(key, (list = new Map()));
  return list;
};

const updateLists = (index: LargeMap<ObjectEntry[]>, lists: Lists, changed: Set<string>) =>
  index.update(lists.keys(), (key, old = []) => {
    const now = lists.get(key)!;
    const kept: ObjectEntry[] = [];
    for (const entry of old) {
      const next = changed.has(entry.jid) ? now.get(entry.nodeId) : entry;
      if (next) kept.push(next);
      now.delete(entry.nodeId);
    }
    const list = kept.concat([...now.values()]);
    return list.length > 0 ? list : undefined;
  });

/**
 * Keeps one index of all objects and brings it up to date by what has changed: building it anew takes long in a large
 * organisation, and files arrive one by one. An index once given out stays as it was.
 */
export const createObjectIndexer = () => {
  let objects = new LargeMap<ObjectRecord>();
  let roots: Roots = {};
  let index: ObjectIndex = { nodeId: new LargeMap(), parentNodeId: new LargeMap(), rootNodeId: new LargeMap() };

  const updated = (nextObjects: typeof objects, nextRoots: Roots, changed: Set<string>): ObjectIndex => {
    const entries = new Map<NodeId, ObjectEntry | undefined>();
    const [byParent, byRoot]: Lists[] = [new Map(), new Map()];
    for (const jid of changed) {
      for (const node of objects.get(jid)?.nodes ?? []) {
        entries.set(node.nodeId, undefined);
        listAt(byParent, node.parentNodeId);
        listAt(byRoot, rootOf(node));
      }
    }
    for (const jid of changed) {
      const object = nextObjects.get(jid);
      for (const node of object?.nodes ?? []) {
        const root = rootOf(node);
        const entry: ObjectEntry = { ...object!, ...node, rootNodeJid: nextRoots[root] };
        entries.set(node.nodeId, entry);
        listAt(byParent, node.parentNodeId).set(node.nodeId, entry);
        listAt(byRoot, root).set(node.nodeId, entry);
      }
    }
    return {
      nodeId: index.nodeId.update(entries.keys(), (nodeId) => entries.get(nodeId)),
      parentNodeId: updateLists(index.parentNodeId, byParent, changed),
      rootNodeId: updateLists(index.rootNodeId, byRoot, changed),
    };
  };

  return (nextObjects: typeof objects, nextRoots: Roots): ObjectIndex => {
    const changed = nextObjects.changesSince(objects);
    if (nextRoots !== roots) {
      for (const id in { ...roots, ...nextRoots }) {
        if (roots[id] !== nextRoots[id]) index.rootNodeId.get(id)?.forEach(({ jid }) => changed.add(jid));
      }
    }
    if (changed.size > 0) index = updated(nextObjects, nextRoots, changed);
    [objects, roots] = [nextObjects, nextRoots];
    return index;
  };
};
