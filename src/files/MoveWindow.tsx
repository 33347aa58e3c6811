/*
 * Lets the user pick a folder from the roots that rootsFor gives, narrowed by isTarget, and
 * dispatches the move there.
 */
import { useState } from 'react';
import type { NodeId } from '../data/files/types';
import { dispatch } from '../store/access';
import { FilePicker } from './FilePicker';
import type { Row } from './folder';
import { isTarget, moveTo, rootsFor } from './moving';

/** Asks where a file or folder is to go. */
export const MoveWindow = ({ file, rootNodeId, onClose }: { file: Row; rootNodeId: NodeId; onClose: () => void }) => {
  // Worked out once, so the picker keeps the same roots while it is open.
  const [roots] = useState(() => rootsFor(file));
  return (
    <FilePicker
      foldersOnly
      rootNodes={roots}
      nodeId={rootNodeId}
      filter={(folder) => isTarget(file, folder)}
      onFolderSelect={(_, nodeId) => void dispatch(moveTo(file, nodeId))}
      onRequestClose={onClose}
    />
  );
};
