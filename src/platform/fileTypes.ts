/** Why a file cannot be read or kept; every other failure is an accident. */
export class FileError extends Error {
  constructor(
    readonly reason: 'missing' | 'full',
    cause?: unknown,
  ) {
    super(reason === 'full' ? 'There is no room left on this device' : 'There is no such file', { cause });
    this.name = 'FileError';
  }
}

export type FolderEntry = { path: string; isFile: boolean };

/** A file that is sent in pieces. It is looked up once, however many there are, and never read whole. */
export type FilePieces = { size: number; read: (start: number, end: number) => Promise<Blob | Uint8Array<ArrayBuffer>> };
