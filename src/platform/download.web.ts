import { createDownload, type Sink } from './downloadTypes';
import { FileError, Files } from './files';
import { withRoom } from './room';

export { LostAnswer } from './downloadTypes';

/** How much a browser surely holds in memory depends on how long it has been running: larger contents go to the disk as they come. */
const IN_MEMORY = 8_000_000;
const FOLDER = `${Files.caches}/downloads`;

/** A browser may take more than it can hold, and notice that only when somebody reads it. */
const keep = async (address: string, content: Blob) => {
  try {
    await Files.write(address, content);
    await Files.read(address, 0, 1);
  } catch (cause) {
    await Files.delete(address);
    throw new FileError('full', cause);
  }
};

/** An ended page may have left parts of a file. */
let cleaned: Promise<void> | undefined;

const open = async (address: string, size: number): Promise<Sink> => {
  const { quota = Infinity, usage = 0 } = (await globalThis.navigator?.storage?.estimate()) ?? {};
  if (size > quota - usage) throw new FileError('full');
  await (cleaned ??= Files.delete(FOLDER));

  const folder = `${FOLDER}/${crypto.randomUUID()}`;
  const parts: string[] = [];
  let pieces: Uint8Array<ArrayBuffer>[] = [];
  let waiting = 0;
  const handOver = async () => {
    const part = new Blob(pieces);
    pieces = [];
    waiting = 0;
    parts.push(`${folder}/${parts.length}`);
    await keep(parts.at(-1)!, part);
  };
  return {
    async write(piece) {
      pieces.push(piece);
      waiting += piece.length;
      if (waiting >= IN_MEMORY) await handOver();
    },
    async finish() {
      const stored = await Promise.all(parts.map((part) => Files.toFormPart(part, '', '')));
      await keep(address, new Blob([...stored, ...pieces]));
      await Files.delete(folder);
    },
    discard: () => Files.delete(folder),
  };
};

const fetchFile = createDownload((url, options) => fetch(url, options), open);

export const download: typeof fetchFile = (...request) => withRoom(() => fetchFile(...request));
