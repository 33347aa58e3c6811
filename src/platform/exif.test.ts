/*
 * Describes a redrawn picture from an original whose Exif piece is nearly full, then reads the
 * result back twice: as a picture, and through readPosition.
 */
import piexif from 'piexifjs';
import { createPicture, readPicture } from '../../scripts/testing/pictures';
import { describePicture, readPosition } from './exif';
import { Files } from './files';

const [original, redrawn] = [`${Files.caches}/original.jpg`, `${Files.caches}/redrawn.jpg`];
const write = (address: string, picture: Buffer) => Files.write(address, new Uint8Array(picture));

// The camera leaves no room for the place, or has written so much elsewhere that leaving its note out makes none.
test.each([
  ['note of its maker', piexif.ExifIFD.MakerNote, 'Camera'],
  ['comment', piexif.ExifIFD.UserComment, undefined],
])('a photo stays whole when a long %s fills what its camera has written', async (_, tag, camera) => {
  const picture = createPicture('RG/BW', 60, 40, 6).toString('binary');
  // Of the 65,533 bytes that a piece can hold, this text leaves 153 for all other tags, too few
  // once sizes and position are added.
  const described = { ...piexif.load(picture), Exif: { [tag]: 'x'.repeat(65_380) } };
  await write(original, Buffer.from(piexif.insert(piexif.dump(described), piexif.remove(picture)), 'binary'));
  await write(redrawn, Buffer.from(piexif.remove(createPicture('GB/RW', 40, 60).toString('binary')), 'binary'));

  await describePicture(redrawn, { width: 40, height: 60 }, original, { latitude: 53.5, longitude: 10.25 });
  const content = Buffer.from(await Files.read(redrawn, 0, await Files.size(redrawn)));
  // Without the maker's note the rest fits, so the camera's name stays. A long comment is still
  // too long then, and everything from the camera goes.
  expect(readPicture(content)).toMatchObject({ quarters: 'GB/RW', width: 40, height: 60, orientation: 1, camera });
  expect(await readPosition(redrawn)).toEqual({ latitude: 53.5, longitude: 10.25 });
});
