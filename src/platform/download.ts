import { fetch } from 'expo/fetch';
import { File, FileMode, Paths } from 'expo-file-system';
import { createDownload, LostAnswer, type Sink } from './downloadTypes';
import { FileError, Files, withReasons } from './files';

export { LostAnswer } from './downloadTypes';

let count = 0;

const open = (address: string, size: number): Sink => {
  if (size > Paths.availableDiskSpace) throw new FileError('full');
  // What an ended app leaves behind is overwritten, or cleaned up by the system.
  const part = `${Files.caches}/downloads/${++count}`;
  const file = new File(part);
  file.create({ intermediates: true, overwrite: true });
  const handle = file.open(FileMode.WriteOnly);
  return {
    write: (piece) => handle.writeBytes(piece),
    finish() {
      // A reply that breaks off right behind its headers is handed over as if it were whole.
      if (size && handle.size !== size) throw new LostAnswer();
      handle.close();
      return Files.move(part, address);
    },
    discard() {
      handle.close();
      file.delete();
    },
  };
};

const fetchFile = createDownload(fetch, open);

export const download: typeof fetchFile = (...request) => withReasons(() => fetchFile(...request));
