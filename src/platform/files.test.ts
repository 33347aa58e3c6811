/*
 * Runs Files on the browser's database, where folders exist only as beginnings of keys, and on a
 * picked file, which is not stored there.
 */
import { pickedAddress } from './browserFiles';
import { FileError, Files } from './files';

const folder = `${Files.documents}/ann`;
const write = (address: string, text: string) => Files.write(address, new TextEncoder().encode(text));

test('files are found by their addresses, alone and by folder, until they or their folder are deleted', async () => {
  await write(`${folder}/a.txt`, 'first');
  await write(`${folder}/maps/b.kml`, 'second');
  // This key comes right after all that begin with "ann/", because "0" follows "/". A range that
  // included its upper end would list and delete it too.
  await write(`${folder}0`, 'a neighbour');
  expect(await Files.list(folder)).toEqual([
    { path: `${folder}/a.txt`, isFile: true },
    { path: `${folder}/maps`, isFile: false },
  ]);
  // The target exists already, so this also shows that a move replaces it.
  await Files.move(`${folder}/a.txt`, `${folder}/maps/b.kml`);
  expect([await Files.exists(`${folder}/a.txt`), await Files.text(`${folder}/maps/b.kml`)]).toEqual([false, 'first']);
  await Files.delete(folder);
  expect([await Files.list(folder), await Files.text(`${folder}0`)]).toEqual([[], 'a neighbour']);
});

test('a picked file is read in pieces, and is told by name and ending', async () => {
  const address = pickedAddress(new File(['0123456789'], 'Plan 1/2.PDF'));
  // The slash within the name is encoded; otherwise the last part of the address would be "2.PDF"
  // alone.
  expect(address.split('/').pop()).toBe('Plan%201%2F2.PDF');
  expect(await Files.size(address)).toBe(10);
  // An end beyond the ten bytes is cut off, which leaves bytes 8 and 9.
  expect(Buffer.from(await Files.read(address, 8, 99)).toString()).toBe('89');
});

test('what a person can do something about has a reason', async () => {
  await expect(Files.copy(`${folder}/gone`, `${folder}/copy`)).rejects.toMatchObject({ reason: 'missing' });
  const full = jest.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError');
  });
  await expect(write(`${folder}/a`, 'x')).rejects.toThrow(FileError);
  full.mockRestore();
});
