/**
 * Copies a file to a "content:" address on a fake of the phone's file system, which keeps contents
 * in a map by address. It fails if the copy holds the target open from one piece to the next.
 */
type Options = { append?: boolean };

const contents = new Map<string, number[]>();

/** As the phone's files are. Of another app's file the system closes what is held open, sooner or later. */
class File {
  constructor(readonly uri: string) {}
  get exists() {
    return contents.has(this.uri);
  }
  write(bytes: Uint8Array, { append = false }: Options = {}) {
    contents.set(this.uri, [...(append ? contents.get(this.uri)! : []), ...bytes]);
  }
  open() {
    const isForeign = this.uri.startsWith('content:');
    let [offset, uses] = [0, 0];
    const touch = () => {
      // The first use of a handle works and the second throws, so each piece needs a new one.
      if (isForeign && ++uses > 1) throw new Error('EBADF');
    };
    return {
      readBytes: (length: number) => {
        touch();
        // At most three bytes come at once, whatever is asked for: eight arrive as 3, 3 and 2, and
        // an empty piece ends the loop.
        const piece = contents.get(this.uri)!.slice(offset, offset + Math.min(length, 3));
        offset += piece.length;
        return Uint8Array.from(piece);
      },
      writeBytes: (bytes: Uint8Array) => {
        touch();
        this.write(bytes, { append: true });
      },
      close: () => {},
    };
  }
}
jest.doMock('expo-file-system', () => ({ File, FileMode: {}, Paths: { document: { uri: 'file:///d/' }, cache: { uri: 'file:///c/' } } }));
jest.doMock('expo-intent-launcher', () => ({}));
/**
 * Loaded after the mocks are set, because the module reads Paths as soon as it is loaded.
 */
const { Files } = jest.requireActual<typeof import('./files')>('./files');

test('a large file is written whole into a file that another app keeps', async () => {
  const film = [1, 2, 3, 4, 5, 6, 7, 8];
  contents.set('file:///c/film', film);
  contents.set('content://downloads/7', []);
  await Files.copy('file:///c/film', 'content://downloads/7');
  expect(contents.get('content://downloads/7')).toEqual(film);
});
