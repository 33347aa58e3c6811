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
