import { incrFileNameCount } from '../data/files/actions';
import { getExtention, prepareFileForUpload, type LocalFile } from '../data/files/fileUtils';
import { readPosition } from '../platform/exif';
import type { PickedFile } from '../platform/picker';
import { pictureSize } from '../platform/pictures';
import { dispatch, state } from '../store/access';
import { defaultName, endingOf } from './names';
import type { ImageData } from './UploadImage';

export type Examined =
  /** With the endings that a file may have, when it has another one. */
  { error: true; allowed?: string } | { image: ImageData; fileName?: string } | { file: PickedFile & { fileExtension: string } };

const IMAGE_TYPES = new Set<string | undefined>(['image/jpeg', 'image/jpg', 'image/png']);

const createName = (uri: string) => {
  const name = defaultName(state(), getExtention(uri));
  dispatch(incrFileNameCount());
  return name;
};

/** Whether a new file can be uploaded, and whether it is a picture that can be turned and cut before. */
export const examineFile = async (given: PickedFile & LocalFile, allowed?: Set<string> | null): Promise<Examined> => {
  const file = { ...given };
  await prepareFileForUpload(file, createName);
  const { uri, name, type, size } = file;
  const [ending] = /\.[^.]*$/.exec(name ?? '') ?? [''];
  if (allowed && !allowed.has(ending)) return { error: true, allowed: [...allowed].join('  ') };
  if (uri && IMAGE_TYPES.has(type)) {
    const position = await readPosition(uri).catch(() => undefined);
    return { image: { uri, ...(await pictureSize(uri)), ...position }, fileName: name };
  }
  return uri && size !== undefined ? { file: { ...file, fileExtension: endingOf(uri, name) } } : { error: true };
};
