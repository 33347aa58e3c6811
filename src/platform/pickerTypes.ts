export type PickedFile = {
  uri: string;
  name?: string;
  /** Its MIME type. */
  type?: string;
  size?: number;
  /** A copy that nobody else needs. */
  isTempFile?: boolean;
};
