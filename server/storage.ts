import { randomUUID } from 'node:crypto';
import { existsSync, linkSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/** The files of the sample world. */
const SAMPLE = join(__dirname, 'files');

let folder: string | undefined;

/** What has been stored since the start; it goes with the server. */
export const storage = () => {
  if (folder) return folder;
  const made = (folder = mkdtempSync(join(tmpdir(), 'quelmira-')));
  mkdirSync(join(made, 'u'));
  process.on('exit', () => rmSync(made, { recursive: true, force: true }));
  return made;
};

const FOLDERS = () => [SAMPLE, storage()];

/** Takes a file in, from its place or by its content, and gives the address under which clients fetch it. */
export const keep = (source: { path: string } | Uint8Array | string, name: string) => {
  // What follows the last dot of a name may be any text.
  const [ending = ''] = /\.[\w-]+$/.exec(name) ?? [];
  const uri = `u/${randomUUID()}${ending.toLowerCase()}`;
  const target = join(storage(), uri);
  if (typeof source === 'object' && 'path' in source) linkSync(source.path, target);
  else writeFileSync(target, source);
  return uri;
};

/** Where a stored file lies on this machine. Addresses come from clients: none leads out of the folders. */
export const pathOf = (uri?: string | null) => {
  const isPlain = uri && /^[\w-][\w.-]*(\/[\w-][\w.-]*)*$/.test(uri);
  return isPlain ? FOLDERS().flatMap((one) => (existsSync(join(one, uri)) ? [join(one, uri)] : []))[0] : undefined;
};
