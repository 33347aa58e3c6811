import type { PublishRecord } from '../files/requests';

/** How a file goes to the server. */
export const Type = {
  /** In one request. */
  LEGACY: 0,
  /** In pieces, and on from the last one after a lost connection. */
  RESUMABLE: 1,
} as const;

export const State = {
  ERROR: 1,
  IN_PROGRESS: 2,
  PAUSED: 3,
  COMPLETED: 4,
  /** It has begun, or is about to end, and nobody knows how far it is. */
  PROCESSING: 5,
} as const;

/** The conversation, and the file's place in what is being written there. */
type MessageLink = { to: string; attachmentId: string };

/** The object that the file becomes. */
export type UploadProps = PublishRecord & { message?: MessageLink; isTempFile?: boolean };

/** A file on its way to the server, as it is kept until it is there. */
export type UploadBundle = {
  /** Names the upload everywhere: its card, its rows, the object that stands in for it, and the message that waits for it. */
  id: string;
  file: { name: string; uri: string; size: number; type: string };
  /** What is deleted in the end. */
  copies: string[];
  publish: boolean;
  attach: boolean;
  uploadType?: number;
  props: UploadProps;
  /** Where the server takes the next piece, once it has said so, and which address was asked for that. */
  url?: string;
  endpoint?: string;
};
