import type { State } from '../../store/access';
import type { ObjectIndex } from './objectIndex';
import { indexedObjects } from './selectors';
import type { NodeId, ObjectRecord } from './types';

/** Whether one of the folders on the way to a place is a bin. */
export const leadsToBin = (path: NodeId[], { nodeId: places }: ObjectIndex) => path.some((node) => places.get(node)?.is_recycle_bin);

/** Deleted, an object is still there for whoever looks into the bin. */
export const liesInBin = ({ nodes = [] }: Pick<ObjectRecord, 'nodes'>, index: ObjectIndex) =>
  nodes.length > 0 && nodes.every(({ tree_path }) => leadsToBin(tree_path, index));
export const isInBin = (state: State, jid: string) => liesInBin(state.objects.get(jid) ?? {}, indexedObjects(state));
