import { uuid } from '../../core/utils';
import { dispatch, state } from '../../store/access';
import { setPendingAttachment } from '../chat/actions';
import { updateObjects } from '../files/objects';
import { indexedObjects } from '../files/selectors';
import { updateFiles } from '../files/slices';
import type { NodeId } from '../files/types';
import { rootJids } from '../sets/selectors';
import { activeWorkspace } from '../sets/workspaceSelectors';
import { queueUpload, type TakeBack } from './queueUpload';
import { Type } from './uploadBundle';

export type NewFile = {
  file: { name: string; uri: string; size: number; type: string };
  setJid: string;
  containerType?: string;
  parentNode?: NodeId;
  /** Where it comes from, and whether the map shows it there. */
  coords?: { lon: number; lat: number; mappable: boolean };
  /** The file is of no use afterwards. */
  isTempFile?: boolean;
  /** With the next message to them. */
  recipient?: string;
  publish?: boolean;
  takeBack?: TakeBack;
};

/** A finished file that its user gets in place of an upload. */
export type HandedFile = NewFile['file'] & { mime_type: string; unpublished: true };

/** The set in whose container a folder lies. */
export const ownerOf = (node: NodeId | undefined) => {
  const current = state();
  const known = node && (indexedObjects(current).nodeId.get(node)?.rootNodeJid ?? rootJids(current)[node]);
  return known || (activeWorkspace(current)?.jid ?? current.me);
};

/** Begins to upload a file that was picked, captured or recorded. One number names the upload, the file and its chip in a chat. */
export const queueNewFile = ({
  file,
  setJid,
  containerType = 'share',
  parentNode,
  coords,
  isTempFile,
  recipient,
  publish = true,
  takeBack,
}: NewFile) => {
  const current = state();
  const { name, size, type } = file;
  const id = uuid();

  const creator = `${current.me}/${current.myResource}`;
  dispatch(updateObjects({ [id]: { jid: id, name, type, pending: true, creator, parentNodeId: parentNode } }));
  // A list says that the set has been listed, and whatever is found there from then on counts as new.
  if (parentNode !== undefined && parentNode in current.files) dispatch(updateFiles(parentNode, [id]));
  void queueUpload({
    id,
    file,
    publish,
    attach: !!recipient,
    type: current.capabilities.Objects?.Actions.ResumableUpload ? Type.RESUMABLE : Type.LEGACY,
    props: {
      name,
      size,
      type,
      uri: null,
      setJid,
      containerType,
      parentNode,
      isTempFile,
      ...(coords && { loc: { lon: coords.lon, lat: coords.lat, mappable: coords.mappable ? 'True' : 'False' } }),
    },
    ...(recipient && { message: { to: recipient, attachmentId: id } }),
    takeBack,
  });
  if (recipient) dispatch(setPendingAttachment(recipient, { ...file, uploadId: id, attachmentId: id }));
};
