/*
 * Checks `examineFile` on browser files: which endings pass for a map layer, how a nameless file
 * is named, and that an unreadable address ends in an error instead of an exception.
 */
import { CAPABILITIES } from '../data/account/capabilities';
import { getAllowedFileTypesForQmObject } from '../data/files/fileNames';
import { FEATURE_LAYER } from '../data/files/objectTypes';
import { pickedAddress } from '../platform/browserFiles';
import { AppStore } from '../root/store';
import { examineFile } from './examineFile';

const pick = (name: string) => ({ uri: pickedAddress(new File(['x'], name)), name });
const layers = getAllowedFileTypesForQmObject(FEATURE_LAYER, CAPABILITIES);

test.each([
  ['track.kml', true],
  // Only these very letters are known.
  ['TRACK.KML', false],
  ['track', false],
  ['track.pdf', false],
])('a map layer can be made of %s: %s', async (name, yes) => {
  // The content "x" is one byte, hence size 1. A refusal must also list the endings that would do.
  expect(await examineFile(pick(name), layers)).toMatchObject(
    yes ? { file: { name, size: 1 } } : { error: true, allowed: expect.stringContaining('.kml') },
  );
});

test('a file without a name gets one of its own, and one that cannot be read is refused', async () => {
  AppStore.dispatch({ type: 'SET_FILE_NAME_COUNT', fileNameCount: 7 });
  // The 7 is the count set above, and the ending comes out in small letters.
  expect(await examineFile({ uri: pick('scan.PDF').uri })).toMatchObject({ file: { name: '-7.pdf' } });
  expect(await examineFile({ uri: 'content://picked/gone', name: 'a.pdf' })).toEqual({ error: true });
});
