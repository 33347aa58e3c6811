import type { State } from '../../store/access';
import { indexedObjects } from './selectors';

/** Deleted, an object is still there for whoever looks into the bin. */
export const isInBin = (state: State, jid: string) => {
  const { nodeId: places } = indexedObjects(state);
  const nodes = state.objects.get(jid)?.nodes ?? [];
  return nodes.length > 0 && nodes.every(({ tree_path }) => tree_path.some((node) => places.get(node)?.is_recycle_bin));
};
