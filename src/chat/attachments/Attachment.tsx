import { memo, useEffect, useState } from 'react';
import { MediaMimeTypes } from '../../data/files/mediaTypes';
import { isAwaited, syncObjects } from '../../data/files/lookup';
import { QM_WHITEBOARD } from '../../data/files/objectTypes';
import type { ObjectRecord } from '../../data/files/types';
import { dispatch } from '../../store/access';
import { AudioAttachment } from './AudioAttachment';
import { FileAttachment, UnavailableAttachment } from './FileAttachment';
import { ImageAttachment } from './ImageAttachment';
import { VideoAttachment } from './VideoAttachment';

export type AttachmentProperties = {
  /** Of the message. */
  id: string;
  jid: string;
  /** What the message says of a picture's size. */
  attachment: { width?: number; height?: number };
  file?: ObjectRecord;
  sent: boolean;
  hidden?: boolean;
  onPress: () => void;
  onLongPress: () => void;
};

const viewOf = (file?: ObjectRecord) => {
  if (file?.type === QM_WHITEBOARD) return ImageAttachment;
  if (MediaMimeTypes.VIDEO.has(file?.type)) return VideoAttachment;
  if (MediaMimeTypes.AUDIO.has(file?.type)) return AudioAttachment;
  return file?.retracted ? UnavailableAttachment : FileAttachment;
};

/** Of a file that somebody has deleted, the server tells nothing. One that is new may come after its message. */
const LOST_MS = 10_000;

/** What is attached to a message. */
export const Attachment = memo((properties: AttachmentProperties) => {
  const { jid, file } = properties;
  const isKnown = !!file;
  useEffect(() => {
    if (!isKnown) dispatch(syncObjects([jid]));
  }, [jid, isKnown]);
  const [isLost, setLost] = useState(false);
  useEffect(() => {
    if (isKnown) return;
    const timer = setInterval(() => setLost(!isAwaited(jid)), LOST_MS);
    return () => clearInterval(timer);
  }, [jid, isKnown]);

  const View = isKnown || !isLost ? viewOf(file) : UnavailableAttachment;
  return <View {...properties} />;
});
Attachment.displayName = 'Attachment';
