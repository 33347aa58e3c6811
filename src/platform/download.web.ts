import { createDownload, type Sink } from './downloadTypes';
import { Files } from './files';

/** What has come is handed over to the browser now and then, which keeps large contents on disk. */
const IN_MEMORY = 8_000_000;

const open = (address: string): Sink => {
  const parts: Blob[] = [];
  let pieces: Uint8Array<ArrayBuffer>[] = [];
  let size = 0;
  const handOver = () => {
    parts.push(new Blob(pieces));
    pieces = [];
    size = 0;
  };
  return {
    write(piece) {
      pieces.push(piece);
      size += piece.length;
      if (size >= IN_MEMORY) handOver();
    },
    finish() {
      handOver();
      return Files.write(address, new Blob(parts));
    },
    discard() {},
  };
};

export const download = createDownload((url, options) => fetch(url, options), open);
