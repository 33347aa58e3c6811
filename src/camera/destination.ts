import { useState } from 'react';
import { flashMessage } from '../core/flashMessage';
import { FOLDER } from '../data/files/objectTypes';
import { indexedObjects } from '../data/files/selectors';
import type { NodeId } from '../data/files/types';
import { ownerOf, queueNewFile, type HandedFile, type NewFile } from '../data/transfers/newFile';
import type { TakeBack } from '../data/transfers/queueUpload';
import { setRoute } from '../data/view/navigation';
import { readRoute, ROUTES, routeTo } from '../data/view/route';
import { i18n } from '../i18n';
import { dispatch, state } from '../store/access';
import type { Geotag } from './geotag';

/** What a screen says that shows another one for its new file. */
export type Target = {
  nodeId?: NodeId;
  /** To whom the file goes with the next message, when it is attached to one. */
  recipient?: string;
  broadcast?: boolean;
  fromAttachment?: boolean;
  /** In a window that wants the file itself; a chat's window does not. */
  modal?: boolean;
  textTab?: boolean;
  handleFileSelect?: (file: HandedFile) => void;
  /** A picture is being made ready, which takes a while. Gives what is to be done when it does not go after all. */
  onSending?: () => () => void;
  /** The file is on its way, whichever that is. */
  onSent?: () => TakeBack;
};

/** Where a new file goes. What the screen around does not say stands in the route. */
export const useDestination = ({ nodeId, modal, textTab, handleFileSelect, onSent, ...target }: Target) => {
  // The route moves on before the upload begins.
  const [{ query }] = useState(() => readRoute(state().route));
  const { containerType } = query;
  const node = nodeId ?? query.nodeId;
  const isAttached = target.fromAttachment || query.from === 'textTab';
  const recipient = isAttached ? (target.recipient ?? query.recipient) : undefined;
  const broadcast = target.broadcast || !!query.broadcast;

  const handBack = (file: NewFile['file']) => {
    handleFileSelect?.({ ...file, mime_type: file.type, unpublished: true });
    onSent?.();
  };
  const queue = ({ coords, mappable }: Geotag, file: Pick<NewFile, 'file' | 'parentNode' | 'isTempFile'>) => {
    flashMessage(i18n.t('mobile:queuingUpload'));
    const place = coords ? { ...coords, mappable } : undefined;
    const takeBack = onSent?.();
    queueNewFile({ setJid: ownerOf(node), parentNode: node, containerType, recipient, coords: place, takeBack, ...file });
  };
  return { query, node, containerType, recipient, broadcast, queue, handBack: modal && !textTab ? handBack : undefined };
};

/** Back to the conversation, where the text for the file is written. */
export const toChat = (recipient: string, broadcast: boolean) =>
  void dispatch(setRoute(routeTo(ROUTES.chat, [], { recipient, broadcast: broadcast || undefined })));

/** What goes to everybody in an incident lies in its folder of shared files. */
export const broadcastFolder = (incident: string) =>
  indexedObjects(state())
    .nodeId.values()
    .find(({ owner, type, is_incident_shared_files }) => owner === incident && type === FOLDER && is_incident_shared_files)?.nodeId;
