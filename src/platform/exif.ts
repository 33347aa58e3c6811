import omit from 'lodash/omit';
import piexif, { type Exif } from 'piexifjs';
import { Files } from './files';
import type { Size } from './pictureTypes';

export type Position = { latitude: number; longitude: number };

/** What cameras write stands before the picture, in a piece of at most 64 KB, of which two bytes are its length. */
const MOST_READ = 200_000;
const LONGEST = 0xffff - 2;
const START_OF_FILE = 2;
const [EXIF_MARK, PICTURE_MARK] = [0xe1, 0xda];

const toText = (bytes: Uint8Array) => Array.from(bytes, (byte) => String.fromCharCode(byte)).join('');

const find = async (picture: string): Promise<Exif | undefined> => {
  const bytes = await Files.read(picture, 0, MOST_READ);
  const isJpeg = bytes[0] === 0xff && bytes[1] === 0xd8;
  for (let at = START_OF_FILE; isJpeg && bytes[at] === 0xff && bytes[at + 1] !== PICTURE_MARK;) {
    const end = at + 2 + bytes[at + 2] * 256 + bytes[at + 3];
    const content = bytes.subarray(at + 4, end);
    if (bytes[at + 1] === EXIF_MARK && toText(content.subarray(0, 4)) === 'Exif') return piexif.load(toText(content));
    at = end;
  }
  return undefined;
};

const { Orientation } = piexif.ImageIFD;
const { PixelXDimension, PixelYDimension, MakerNote } = piexif.ExifIFD;
const { GPSLatitude, GPSLatitudeRef, GPSLongitude, GPSLongitudeRef } = piexif.GPSIFD;
const { degToDmsRational, dmsRationalToDeg } = piexif.GPSHelper;

/** Where a picture was taken; nothing when it does not say so. */
export const readPosition = async (picture: string): Promise<Position | undefined> => {
  const { GPS: tags = {} } = (await find(picture)) ?? {};
  const degrees = (value: unknown, side: unknown) => (value ? dmsRationalToDeg(value as [number, number][], String(side)) : 0);
  const latitude = degrees(tags[GPSLatitude], tags[GPSLatitudeRef]);
  const longitude = degrees(tags[GPSLongitude], tags[GPSLongitudeRef]);
  return latitude && longitude ? { latitude, longitude } : undefined;
};

const positionTags = ({ latitude, longitude }: Position) => ({
  [GPSLatitudeRef]: latitude < 0 ? 'S' : 'N',
  [GPSLatitude]: degToDmsRational(latitude),
  [GPSLongitudeRef]: longitude < 0 ? 'W' : 'E',
  [GPSLongitude]: degToDmsRational(longitude),
});

/** Writes into a redrawn picture what the camera has said of the first one, and where it was taken. */
export const describePicture = async (redrawn: string, { width, height }: Size, original: string, position?: Position) => {
  // What a camera writes wrongly is left out.
  const known = await find(original).catch(() => undefined);
  const describe = (camera: Exif = {}) =>
    piexif.dump({
      '0th': { ...camera['0th'], [Orientation]: 1 },
      Exif: { ...camera.Exif, [PixelXDimension]: width, [PixelYDimension]: height },
      GPS: { ...camera.GPS, ...(position && positionTags(position)) },
      Interop: camera.Interop,
    });
  let tags = describe(known);
  // Only the maker's own programs read its note, and it may fill the piece by itself.
  if (tags.length > LONGEST) tags = describe({ ...known, Exif: omit(known?.Exif, MakerNote) });
  if (tags.length > LONGEST) tags = describe();
  const length = tags.length + 2;
  const bytes = Uint8Array.from([0xff, EXIF_MARK, length >> 8, length & 255, ...Array.from(tags, (sign) => sign.charCodeAt(0))]);
  await Files.insert(redrawn, START_OF_FILE, bytes);
};
