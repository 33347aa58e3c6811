import { Directory, File, Paths } from 'expo-file-system';

const folder = new Directory(Paths.document, 'files');
// Names may hold what a path may not, and "." and ".." are folders.
const fileOf = (name: string) => new File(folder, encodeURIComponent(name).replaceAll('.', '%2E'));

/** The app's own files by their names, for whatever has to outlive a restart. */
export const Files = {
  /** Keeps a copy of the content, or of the file at the given address. */
  async put(name: string, source: Blob | string): Promise<void> {
    folder.create({ intermediates: true, idempotent: true });
    const file = fileOf(name);
    if (file.exists) file.delete();
    if (typeof source === 'string') await new File(source).copy(file);
    else file.write(new Uint8Array(await new Response(source).arrayBuffer()));
  },
  async get(name: string): Promise<Blob | undefined> {
    const file = fileOf(name);
    return file.exists ? file : undefined;
  },
  async delete(name: string): Promise<void> {
    const file = fileOf(name);
    if (file.exists) file.delete();
  },
  list: async (): Promise<string[]> => (folder.exists ? folder.list().map(({ name }) => decodeURIComponent(name)) : []),
};
