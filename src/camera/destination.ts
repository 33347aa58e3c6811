import { useState } from 'react';
import { FOLDER } from '../data/files/objectTypes';
import { indexedObjects } from '../data/files/selectors';
import type { NodeId } from '../data/files/types';
import { setRoute } from '../data/view/navigation';
import { readRoute, ROUTES, routeTo } from '../data/view/route';
import { dispatch, state } from '../store/access';

/** What a screen says that shows another one for its new file. */
export type Target = {
  nodeId?: NodeId;
  /** To whom the file goes with the next message, when it is attached to one. */
  recipient?: string;
  broadcast?: boolean;
  fromAttachment?: boolean;
};

/** Where a new file goes. What the screen around does not say stands in the route. */
export const useDestination = ({ nodeId, recipient, broadcast, fromAttachment }: Target) => {
  // The route moves on before the upload begins.
  const [{ query }] = useState(() => readRoute(state().route));
  const isAttached = fromAttachment || query.from === 'textTab';
  return {
    query,
    node: nodeId ?? query.nodeId,
    containerType: query.containerType,
    recipient: isAttached ? (recipient ?? query.recipient) : undefined,
    broadcast: broadcast || !!query.broadcast,
  };
};

/** Back to the conversation, where the text for the file is written. */
export const toChat = (recipient: string, broadcast: boolean) =>
  void dispatch(setRoute(routeTo(ROUTES.chat, [], { recipient, broadcast: broadcast || undefined })));

/** What goes to everybody in an incident lies in its folder of shared files. */
export const broadcastFolder = (incident: string) =>
  indexedObjects(state())
    .nodeId.values()
    .find(({ owner, type, is_incident_shared_files }) => owner === incident && type === FOLDER && is_incident_shared_files)?.nodeId;
