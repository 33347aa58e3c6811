/*
 * Maps the app's file objects onto real files through Node's synchronous fs calls. An entry holds
 * only its address and works out the path at each use, either from a file URL or, for "content:",
 * from device.shared. Files and folders take copying, moving and deleting from Entry, while open
 * gives a handle with a descriptor and an offset of its own. Copying and writing content first ask
 * needRoom, which plays the full disk.
 */
import { createHash } from 'node:crypto';
import fs from 'node:fs';
import { basename, dirname, extname, join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import type { App } from '../app';
import type { StandIn } from '../expoBridge';

const TYPES: Record<string, string> = {
  '.txt': 'text/plain',
  '.pdf': 'application/pdf',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.mp4': 'video/mp4',
  '.m4a': 'audio/mp4',
  '.wav': 'audio/x-wav',
  '.webm': 'video/webm',
  '.kml': 'application/vnd.google-earth.kml+xml',
};

type Relocation = { overwrite?: boolean } | null;
type Creation = { intermediates?: boolean; overwrite?: boolean; idempotent?: boolean } | null;

/** Files in the phone's folder, and documents that other apps keep ("content:"). */
export const files = ({ device }: App): Record<string, StandIn> => {
  // A "content:" address must be known in device.shared, otherwise the lookup throws.
  const pathOf = (address: string) => (address.startsWith('content:') ? device.shared.get(address)!.path : fileURLToPath(address));
  // Copying passes the size of its source. Writing passes none, so with a limit of zero or more it
  // fails only on a full device, however much is written.
  const needRoom = (size = 0) => {
    if (device.isFull || size > device.largestFile) throw new Error('write failed: ENOSPC (No space left on device)');
  };

  abstract class Entry {
    constructor(protected address: string) {}
    abstract get exists(): boolean;
    get path() {
      return pathOf(this.address);
    }
    /**
     * A missing entry gives undefined instead of an error, so exists and size can answer for it.
     */
    get stats() {
      return fs.statSync(this.path ?? '', { throwIfNoEntry: false });
    }
    get isInApp() {
      return !this.address.startsWith('content:');
    }
    validatePath() {}
    delete() {
      // Without this check rmSync would throw Node's own error instead of this message.
      if (!fs.existsSync(this.path)) throw new Error(`Unable to delete file or directory: uri '${this.address}' does not exist`);
      fs.rmSync(this.path, { recursive: true });
    }
    /** Where this would lie: a folder takes what is copied to it, a file stands for its own place. */
    private prepare(to: Entry, overwrites = false) {
      const isFile = this instanceof FileSystemFile;
      if (!isFile && to instanceof FileSystemFile) throw new Error('Unable to copy or move a folder to a file');
      // A file goes into any directory given, and the next line refuses a missing one. A folder
      // goes into a directory that exists but takes the place of one that does not: 'a' copied to
      // an existing 'b' becomes 'b/a', and to a missing 'b' it becomes 'b', for which only the
      // parent must exist.
      const goesInto = to instanceof FileSystemDirectory && (isFile || to.exists);
      if (!fs.existsSync(goesInto ? to.path : dirname(to.path))) throw new Error('The destination path does not exist');
      const target = goesInto ? join(to.path, basename(this.path)) : to.path;
      if (fs.existsSync(target)) {
        if (!overwrites) throw new Error('Destination already exists');
        // The old target has to go completely: cpSync would merge a folder into it, and renameSync
        // cannot replace a folder that is not empty.
        fs.rmSync(target, { recursive: true });
      }
      return target;
    }
    copy(to: Entry, options: Relocation) {
      const target = this.prepare(to, options?.overwrite);
      needRoom(this.stats?.size);
      fs.cpSync(this.path, target, { recursive: true });
      // It copies as much as the other app says that there is.
      if (!this.isInApp) fs.truncateSync(target, device.shared.get(this.address)!.size);
    }
    move(to: Entry, options: Relocation) {
      const target = this.prepare(to, options?.overwrite);
      fs.renameSync(this.path, target);
      // The entry follows what it moved, so later calls on the same object reach the new place.
      // After copy it still stands for the source.
      this.address = pathToFileURL(target).href;
    }
  }

  class FileSystemFile extends Entry {
    get exists() {
      return Boolean(this.stats?.isFile());
    }
    get uri() {
      return this.address;
    }
    get contentUri() {
      return this.isInApp ? `content://app.quelmira.client.FileSystemFileProvider${this.path}` : this.address;
    }
    /**
     * For another app's document this is the size which that app states, and it can differ from
     * the length of the file behind it. A missing file of the app's own gives null.
     */
    get size() {
      return this.isInApp ? (this.stats?.size ?? null) : device.shared.get(this.address)!.size;
    }
    /**
     * Goes by the extension alone, in lower case: 'A.JPG' is 'image/jpeg'. An extension that is
     * not in TYPES gives null.
     */
    get type() {
      return TYPES[extname(this.path).toLowerCase()] ?? null;
    }
    get md5() {
      return this.exists ? createHash('md5').update(fs.readFileSync(this.path)).digest('hex') : null;
    }
    /**
     * With overwrite, writing an empty text cuts an existing file to nothing. Without
     * intermediates a missing parent folder makes writeFileSync throw.
     */
    create(options: Creation) {
      if (!this.isInApp) throw new Error('File.create function does not work with SAF content:// uris');
      if (this.exists && !options?.overwrite) throw new Error('Unable to create file or directory: it already exists');
      if (options?.intermediates) fs.mkdirSync(dirname(this.path), { recursive: true });
      fs.writeFileSync(this.path, '');
    }
    /**
     * In another app's document of 10 bytes, 4 new ones replace the first 4 and the last 6 stay,
     * as 'r+' writes from the start without cutting. It needs an existing file, so a missing one
     * is opened with 'w'.
     */
    write(content: string | Uint8Array, options: { append?: boolean; encoding?: 'utf8' | 'base64' } | null) {
      needRoom();
      // What other apps keep is not cut: a shorter text leaves the old end in place.
      const flag = options?.append ? 'a' : this.isInApp || !this.exists ? 'w' : 'r+';
      fs.writeFileSync(this.path, content, { flag, encoding: options?.encoding });
    }
    textSync() {
      return fs.readFileSync(this.path, 'utf8');
    }
    text() {
      return this.textSync();
    }
    base64() {
      return fs.readFileSync(this.path, 'base64');
    }
    bytesSync() {
      return new Uint8Array(fs.readFileSync(this.path));
    }
    bytes() {
      return this.bytesSync();
    }
    open(mode: string | null) {
      return new FileSystemFileHandle(this, mode ?? 'rw');
    }
  }

  // Passes its own offset to each read and write and moves it on by the number of bytes really
  // transferred, so two handles on one file keep separate places. The descriptor stays open until
  // close is called.
  class FileSystemFileHandle {
    private readonly file: number;
    private readonly canRead: boolean;
    offset = 0;
    /**
     * True for another app's document with a stated size of 0, even if the file behind it holds
     * bytes.
     */
    private readonly isEmpty: boolean;
    constructor(file: FileSystemFile, mode: string) {
      const path = pathOf(file.uri);
      // What is streamed has no end that could be read up to.
      this.isEmpty = !file.isInApp && file.size === 0;
      this.canRead = mode === 'r' || mode === 'rw';
      // The file must exist before it is opened, because 'r+' does not create one. Nor does 'r+'
      // cut it, so 'wt' does that in a step of its own.
      if (mode !== 'r' && !fs.existsSync(path)) fs.writeFileSync(path, '');
      this.file = fs.openSync(path, mode === 'r' ? 'r' : 'r+');
      if (mode === 'wt') fs.ftruncateSync(this.file);
      // Comes after openSync, since size asks the descriptor. 'wa' cannot read, so it gets the
      // true length here even if the document states 0.
      if (mode === 'wa') this.offset = this.size;
    }
    get size() {
      return this.isEmpty && this.canRead ? 0 : fs.fstatSync(this.file).size;
    }
    readBytes(length: number) {
      if (!this.canRead) throw new Error("Unable to read from a file handle: 'Cannot read. File opened in write-only mode.'");
      // Limited to what is left, and to zero when offset was set past the end. With a size of 10
      // and an offset of 8, asking for 5 gives 2 bytes; with an offset of 12 it gives none.
      const bytes = new Uint8Array(Math.max(Math.min(length, this.size - this.offset), 0));
      this.offset += fs.readSync(this.file, bytes, 0, bytes.length, this.offset);
      return bytes;
    }
    writeBytes(bytes: Uint8Array) {
      needRoom();
      this.offset += fs.writeSync(this.file, bytes, 0, bytes.length, this.offset);
    }
    close() {
      fs.closeSync(this.file);
    }
  }

  class FileSystemDirectory extends Entry {
    get exists() {
      return Boolean(this.stats?.isDirectory());
    }
    get uri() {
      return this.address.replace(/\/?$/, '/');
    }
    create(options: Creation) {
      // This has to come first, as the next line throws for any existing folder. A file of the
      // same name does not count for exists, but mkdirSync throws on it.
      if (this.exists && options?.idempotent) return;
      if (this.exists) throw new Error('Unable to create file or directory: it already exists');
      fs.mkdirSync(this.path, { recursive: options?.intermediates });
    }
    listAsRecords() {
      return fs.readdirSync(this.path, { withFileTypes: true }).map((entry) => {
        const uri = pathToFileURL(join(this.path, entry.name)).href;
        return { isDirectory: entry.isDirectory(), uri: entry.isDirectory() ? `${uri}/` : uri };
      });
    }
  }

  const folders = { documentDirectory: device.documents, cacheDirectory: device.caches, bundleDirectory: 'asset:///' };
  // Has to be the target of Object.assign below, not a source. A target keeps its getter, so
  // isFull is read at each question; from a source the value would be read once and copied.
  const disk = {
    get availableDiskSpace() {
      return device.isFull ? 0 : 10_000_000_000;
    },
  };
  return {
    FileSystem: Object.assign(disk, folders, { FileSystemFile, FileSystemFileHandle, FileSystemDirectory }),
    ExponentFileSystem: folders,
  };
};
