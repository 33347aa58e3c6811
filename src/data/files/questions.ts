import { createQuestions } from '../../net/question';
import { state } from '../../store/access';
import { indexedObjects } from './selectors';
import type { NodeId, ObjectRecord } from './types';

/** Told of by the JIDs of objects that have changed, and the places that have gone. */
const files = createQuestions<string | NodeId>();

export const noteChanged = (objects: ObjectRecord[]) => files.tell(...objects.map(({ jid }) => jid));
export const noteGone = (nodeIds: NodeId[]) => files.tell(...nodeIds);

/** Waits for an answer that names files, and tells all `about` some of them. `current` gives those of them that nobody has changed or deleted since the question. */
export const askForFiles = async <A>(request: Promise<A>, ...about: (string | NodeId)[]) => {
  const { answer, newer } = await files.ask(request, () => about);
  const isGone = (nodeId: NodeId) => newer.has(nodeId) && !indexedObjects(state()).nodeId.get(nodeId);
  const withoutGone = (object: ObjectRecord) => {
    const nodes = object.nodes?.filter(({ tree_path: path }) => !path.some(isGone));
    return nodes?.length === object.nodes?.length ? object : nodes?.length ? { ...object, nodes } : [];
  };
  const current = (objects: ObjectRecord[]) =>
    newer.size === 0 ? objects : objects.filter(({ jid }) => !newer.has(jid)).flatMap(withoutGone);
  return { answer, current, newer };
};
