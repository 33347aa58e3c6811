import type { NodeId, ObjectRecord } from './types';

/** Questions for files that are on their way, with what has been pushed since: it is newer than the answer. */
const readings = new Set<{ changed: Set<string>; gone: Set<NodeId> }>();

export const noteChanged = (objects: ObjectRecord[]) => {
  for (const { changed, gone } of readings) {
    for (const { jid, nodes = [] } of objects) {
      changed.add(jid);
      nodes.forEach(({ nodeId }) => gone.delete(nodeId));
    }
  }
};

export const noteGone = (nodeIds: NodeId[]) => readings.forEach(({ gone }) => nodeIds.forEach((nodeId) => gone.add(nodeId)));

/** Waits for an answer that names files. `current` gives those of them that nobody has changed or deleted since the question. */
export const readFiles = async <A>(request: Promise<A>) => {
  const [changed, gone] = [new Set<string>(), new Set<NodeId>()];
  const reading = { changed, gone };
  readings.add(reading);
  const withoutGone = (object: ObjectRecord) => {
    const nodes = object.nodes?.filter(({ tree_path: path }) => !path.some((nodeId) => gone.has(nodeId)));
    return nodes?.length === object.nodes?.length ? object : nodes?.length ? { ...object, nodes } : [];
  };
  const current = (objects: ObjectRecord[]) =>
    changed.size + gone.size === 0 ? objects : objects.filter(({ jid }) => !changed.has(jid)).flatMap(withoutGone);
  try {
    return { answer: await request, current };
  } finally {
    readings.delete(reading);
  }
};
