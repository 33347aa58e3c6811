import { openDB, type DBSchema } from 'idb';
import { isPicked, isSaved, pickedFile, savedAddress, saveContent } from './browserFiles';
import { FileError, type FilePieces, type FolderEntry } from './fileTypes';
import { withRoom } from './room';

export { FileError, type FilePieces, type FolderEntry } from './fileTypes';

interface Schema extends DBSchema {
  files: { key: string; value: Blob };
}

let opened: ReturnType<typeof open> | undefined;
const open = () => openDB<Schema>('quelmira-files', 1, { upgrade: (fresh) => void fresh.createObjectStore('files') });
const store = () => (opened ??= open());

const REASONS: Record<string, 'missing' | 'full'> = { QuotaExceededError: 'full', NotFoundError: 'missing', NotReadableError: 'missing' };

/** A browser names its failures; those that a person can do something about get a reason. */
export const withReasons = <T>(work: () => Promise<T> | T): Promise<T> =>
  withRoom(async () => {
    try {
      return await work();
    } catch (error) {
      const reason = REASONS[(error as Error).name];
      throw reason ? new FileError(reason, error) : error;
    }
  });

const find = async (address: string): Promise<Blob | undefined> => {
  if (address.startsWith('file://')) return (await store()).get('files', address);
  if (isPicked(address)) return pickedFile(address);
  return (await fetch(address)).blob();
};

const contentOf = async (address: string) => {
  const content = await find(address);
  if (!content) throw new FileError('missing');
  return content;
};

/** Everything below a folder: "0" follows "/". */
const below = (folder: string) => IDBKeyRange.bound(`${folder}/`, `${folder}0`, false, true);

/** The app's own files by their addresses. They are still there after a reload. */
export const Files = {
  documents: 'file:///documents',
  /** The system may empty this folder. */
  caches: 'file:///caches',

  exists: async (address: string): Promise<boolean> => !!(await find(address)),
  size: async (address: string): Promise<number> => (await contentOf(address)).size,
  text: async (address: string): Promise<string> => withReasons(async () => (await contentOf(address)).text()),
  read: async (address: string, start: number, end: number): Promise<Uint8Array<ArrayBuffer>> =>
    withReasons(async () => new Uint8Array(await (await contentOf(address)).slice(start, end).arrayBuffer())),
  toPieces: async (address: string): Promise<FilePieces> => {
    const content = await contentOf(address);
    return { size: content.size, read: async (start, end) => content.slice(start, end) };
  },

  write: async (address: string, content: Blob | Uint8Array<ArrayBuffer>): Promise<void> =>
    withReasons(async () => {
      await (await store()).put('files', content instanceof Blob ? content : new Blob([content]), address);
    }),

  /** Puts bytes into a file; what follows them moves on. */
  async insert(address: string, at: number, bytes: Uint8Array<ArrayBuffer>): Promise<void> {
    const content = await contentOf(address);
    await Files.write(address, new Blob([content.slice(0, at), bytes, content.slice(at)]));
  },

  /** Replaces what is there. */
  async copy(from: string, to: string): Promise<void> {
    const content = await contentOf(from);
    if (isSaved(to)) saveContent(content, to);
    else await Files.write(to, content);
  },
  async move(from: string, to: string): Promise<void> {
    await Files.copy(from, to);
    await Files.delete(from);
  },

  /** A file, or a folder with all that is in it. */
  async delete(address: string): Promise<void> {
    const files = await store();
    await Promise.all([files.delete('files', address), files.delete('files', below(address))]);
  },

  /** What lies directly in a folder. */
  async list(folder: string): Promise<FolderEntry[]> {
    const entries = new Map<string, boolean>();
    for (const address of await (await store()).getAllKeys('files', below(folder))) {
      const [name, ...rest] = address.slice(folder.length + 1).split('/');
      entries.set(`${folder}/${name}`, rest.length === 0);
    }
    return Array.from(entries, ([path, isFile]) => ({ path, isFile }));
  },

  /** For a form that sends the file itself: its content is read as it goes. */
  toFormPart: async (address: string, name: string, type: string): Promise<Blob> => new File([await contentOf(address)], name, { type }),

  /** Hands the file to whatever the device opens its kind with. */
  // In a page of its own somebody else's document would have the rights of the app.
  open: async (address: string, { name, type = '*/*' }: { name: string; type?: string }): Promise<void> =>
    saveContent(await contentOf(address), savedAddress(name, type)),

  /** The address under which pictures, players and pages find the file; `releaseUrl` ends it. */
  toUrl: async (address: string): Promise<string> => URL.createObjectURL(await contentOf(address)),
  releaseUrl: (url: string) => URL.revokeObjectURL(url),
};
