import { openDB, type DBSchema } from 'idb';

interface Schema extends DBSchema {
  files: { key: string; value: Blob };
}

let opened: ReturnType<typeof open> | undefined;
const open = () => openDB<Schema>('quelmira-files', 1, { upgrade: (fresh) => void fresh.createObjectStore('files') });
const store = () => (opened ??= open());

/** The app's own files by their names, for whatever has to outlive a restart. */
export const Files = {
  /** Keeps a copy of the content, or of the file at the given address. */
  async put(name: string, source: Blob | string): Promise<void> {
    const content = typeof source === 'string' ? await (await fetch(source)).blob() : source;
    await (await store()).put('files', content, name);
  },
  get: async (name: string): Promise<Blob | undefined> => (await store()).get('files', name),
  delete: async (name: string): Promise<void> => (await store()).delete('files', name),
  list: async (): Promise<string[]> => (await store()).getAllKeys('files'),
};
