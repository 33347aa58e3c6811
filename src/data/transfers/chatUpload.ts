import { queueNewFile, type NewFile } from './newFile';

type Attached = Pick<NewFile, 'file' | 'coords' | 'isTempFile'> & {
  recipient: string;
  /** The set that gets the file. */
  group: { jid: string; rootNodeId?: number };
};

/** Begins to upload a file that goes out with the next message to somebody. */
export const queueChatAttachmentUpload = ({ group, isTempFile = true, ...attached }: Attached) =>
  queueNewFile({ ...attached, isTempFile, setJid: group.jid, parentNode: group.rootNodeId ?? 0 });
