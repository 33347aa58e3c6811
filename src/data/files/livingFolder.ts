import { state } from '../../store/access';
import { setByJid } from '../sets/selectors';
import { isInBin } from './isInBin';
import { indexedObjects } from './selectors';
import type { NodeId } from './types';

const isInUse = (node: NodeId) => {
  const folder = indexedObjects(state()).nodeId.get(node);
  return !!folder && !isInBin(state(), folder.jid);
};

/** What was meant for a folder that somebody has deleted goes to the place where everybody begins to look. */
export const livingFolder = (setJid: string, container?: string, folder?: NodeId) => {
  const { archiveNodeId, rootNodeId } = setByJid(state(), setJid) ?? {};
  const root = container === 'archive' ? archiveNodeId : rootNodeId;
  return !root || !folder || isInUse(folder) ? folder : root;
};
