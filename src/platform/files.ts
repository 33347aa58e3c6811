import { startActivityAsync } from 'expo-intent-launcher';
import { Directory, File, FileMode, Paths, type FileHandle } from 'expo-file-system';
import { FileError, type FilePieces, type FolderEntry } from './fileTypes';
import { withRoom } from './room';

export { FileError, type FilePieces, type FolderEntry } from './fileTypes';

const PIECE = 1_000_000;
const LARGE_PIECE = 16_000_000;
/** FLAG_GRANT_READ_URI_PERMISSION */
const GRANT_READ = 1;
/** FLAG_ACTIVITY_NEW_TASK */
const OWN_TASK = 0x10000000;

const existing = (address: string) => {
  const file = new File(address);
  if (!file.exists) throw new FileError('missing');
  return file;
};

/** The system tells of a full disk only in words. */
export const withReasons = <T>(work: () => Promise<T> | T): Promise<T> =>
  withRoom(async () => {
    try {
      return await work();
    } catch (error) {
      throw /ENOSPC|no space left|disk is full/i.test(String(error)) ? new FileError('full', error) : error;
    }
  });

const prepare = (address: string) => {
  const file = new File(address);
  file.parentDirectory.create({ intermediates: true, idempotent: true });
  return file;
};

/** Everything else has its turn between two pieces. */
const pour = async (from: FileHandle, size: number, write: (piece: Uint8Array<ArrayBuffer>) => void) => {
  for (let piece = from.readBytes(size); piece.length > 0; piece = from.readBytes(size)) {
    write(piece);
    await new Promise((resolve) => setTimeout(resolve));
  }
};

const insertInto = async (from: File, to: File, at: number, bytes: Uint8Array<ArrayBuffer>) => {
  const [source, target] = [from.open(FileMode.ReadOnly), to.open(FileMode.Truncate)];
  try {
    target.writeBytes(source.readBytes(at));
    target.writeBytes(bytes);
    await pour(source, PIECE, (piece) => target.writeBytes(piece));
  } finally {
    source.close();
    target.close();
  }
};

/**
 * Files that other apps keep can be written, but not replaced. Each piece opens the file anew: one that is held open is closed as soon as
 * the system clears its memory. Not every app lets a file grow, so few have to.
 */
const handOver = async (from: File, to: File) => {
  // A shorter file would leave the end of the old one in place.
  to.open(FileMode.Truncate).close();
  const source = from.open(FileMode.ReadOnly);
  let append = false;
  try {
    await pour(source, LARGE_PIECE, (piece) => {
      to.write(piece, { append });
      append = true;
    });
  } finally {
    source.close();
  }
};

/** An app that streams what it keeps says that it has no size. The system copies just as much; read as a whole it comes. */
const takeOver = async (from: File, to: File) => {
  await from.copy(to, { overwrite: true });
  if (from.uri.startsWith('content:') && !to.size) to.write(await from.bytes());
};

const withoutSlash = (address: string) => address.replace(/\/$/, '');

/** The app's own files by their addresses. */
export const Files = {
  documents: withoutSlash(Paths.document.uri),
  /** The system may empty this folder. */
  caches: withoutSlash(Paths.cache.uri),

  exists: async (address: string): Promise<boolean> => new File(address).exists,
  size: async (address: string): Promise<number> => existing(address).size,
  text: async (address: string): Promise<string> => existing(address).text(),
  async read(address: string, start: number, end: number): Promise<Uint8Array<ArrayBuffer>> {
    const handle = existing(address).open(FileMode.ReadOnly);
    try {
      handle.offset = start;
      return handle.readBytes(Math.max(end - start, 0));
    } finally {
      handle.close();
    }
  },
  toPieces: async (address: string): Promise<FilePieces> => {
    const { size } = existing(address);
    return { size, read: (start, end) => Files.read(address, start, Math.min(end, size)) };
  },

  write: async (address: string, content: Blob | Uint8Array<ArrayBuffer>): Promise<void> =>
    withReasons(async () =>
      prepare(address).write(content instanceof Uint8Array ? content : new Uint8Array(await new Response(content).arrayBuffer())),
    ),

  /** Puts bytes into a file; what follows them moves on. */
  insert: async (address: string, at: number, bytes: Uint8Array<ArrayBuffer>): Promise<void> =>
    withReasons(async () => {
      const longer = prepare(`${address}.part`);
      longer.create({ overwrite: true });
      await insertInto(existing(address), longer, at, bytes);
      await longer.move(new File(address), { overwrite: true });
    }),

  /** Replaces what is there. */
  copy: async (from: string, to: string): Promise<void> =>
    withReasons(() => (to.startsWith('content:') ? handOver(existing(from), new File(to)) : takeOver(existing(from), prepare(to)))),
  move: async (from: string, to: string): Promise<void> => withReasons(() => existing(from).move(prepare(to), { overwrite: true })),

  /** A file, or a folder with all that is in it. */
  async delete(address: string): Promise<void> {
    const entries = [new File(address), new Directory(address)];
    entries.find((entry) => entry.exists)?.delete();
  },

  /** What lies directly in a folder. */
  async list(folder: string): Promise<FolderEntry[]> {
    const directory = new Directory(folder);
    if (!directory.exists) return [];
    return directory.list().map((entry) => ({ path: withoutSlash(entry.uri), isFile: entry instanceof File }));
  },

  /** For a form that sends the file itself: its content is read as it goes. */
  toFormPart: async (address: string, name: string, type: string): Promise<Blob> => {
    const part = { uri: existing(address).uri, name, type };
    return part as unknown as Blob;
  },

  /**
   * Hands the file to whatever the device opens its kind with, in a task of its own. An answer that is waited for never comes when this app
   * is swiped away meanwhile, and until then the system opens nothing else for it. That can still happen to those who need their answer:
   * the dialogs for a new file, for a picked one and for the battery.
   */
  async open(address: string, object: { name: string; type?: string }): Promise<void> {
    const { contentUri, type } = existing(address);
    await startActivityAsync('android.intent.action.VIEW', { data: contentUri, type, flags: GRANT_READ | OWN_TASK });
  },

  /** The address under which pictures, players and pages find the file; `releaseUrl` ends it. */
  toUrl: async (address: string): Promise<string> => address,
  releaseUrl: (url: string) => {},
};
