import { unzipSync } from 'fflate';
import { uuid } from '../../core/utils';
import { Files, type FolderEntry } from '../../platform/files';
import { caches } from './folders';

/** A small archive can hold far more than a phone has room for. */
const MOST_UNPACKED = 50_000_000;

/** A name that is no path cannot lead out of the folder either. */
const isPlain = (name: string) => !/[\\/]/.test(name) && name !== '' && name !== '.' && name !== '..';

/** Unpacks what lies at the top of an archive into a folder of its own, and gives its entries; nothing when it is no archive. */
export const unZip = async (address: string): Promise<FolderEntry[] | undefined> => {
  try {
    const archive = await Files.read(address, 0, await Files.size(address));
    let size = 0;
    const filter = ({ name, originalSize }: { name: string; originalSize: number }) =>
      isPlain(name) && (size += originalSize) <= MOST_UNPACKED;
    const contents = unzipSync(archive, { filter });
    const folder = `${caches()}/unpacked/${uuid()}`;
    for (const [name, content] of Object.entries(contents)) {
      await Files.write(`${folder}/${encodeURIComponent(name)}`, new Uint8Array(content));
    }
    return await Files.list(folder);
  } catch {
    return undefined;
  }
};
