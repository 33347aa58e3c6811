import { uuid } from '../../core/utils';
import { dispatch } from '../../store/access';
import type { CapabilityTree } from '../account/capabilities';
import { setPendingAttachment } from '../chat/actions';
import { updateObjects } from '../files/objects';
import { updateFiles } from '../files/slices';
import { queueUpload } from './queueUpload';
import { Type } from './uploadBundle';

type Attached = {
  file: { name: string; uri: string; size: number; type: string };
  recipient: string;
  /** The set that gets the file. */
  group: { jid: string; rootNodeId?: number };
  capabilities: Partial<CapabilityTree>;
  primaryResourceJid: string;
  coords?: { lon: number; lat: number; mappable: boolean };
  /** The file is of no use afterwards. */
  isTempFile?: boolean;
};

/** Begins to upload a file that goes out with the next message to somebody. One number names the upload, the file and its chip. */
export const queueChatAttachmentUpload = (attached: Attached) => {
  const { file, recipient, group, capabilities, primaryResourceJid, coords, isTempFile = true } = attached;
  const { name, size, type } = file;
  const { jid: setJid, rootNodeId: parentNode = 0 } = group;
  const loc = coords && { lon: coords.lon, lat: coords.lat, mappable: coords.mappable ? 'True' : 'False' };
  const id = uuid();

  dispatch(updateObjects({ [id]: { jid: id, name, type, pending: true, creator: primaryResourceJid, parentNodeId: parentNode } }));
  dispatch(updateFiles(parentNode, [id]));
  void queueUpload({
    id,
    file,
    publish: true,
    attach: true,
    type: capabilities.Objects?.Actions.ResumableUpload ? Type.RESUMABLE : Type.LEGACY,
    props: { name, size, type, uri: null, setJid, containerType: 'share', parentNode, isTempFile, ...(loc && { loc }) },
    message: { to: recipient, attachmentId: id },
  });
  dispatch(setPendingAttachment(recipient, { ...file, uploadId: id, attachmentId: id }));
};
