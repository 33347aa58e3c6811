import { uuid } from '../core/utils';
import { caches } from '../data/files/folders';
import { CrashReporter } from '../platform/crash';
import { describePicture, type Position } from '../platform/exif';
import { redrawPicture, type Redrawing } from '../platform/pictures';

export const newPictureAddress = () => `${caches()}/pictures/${uuid()}.jpg`;

/** A changed copy of a picture that still tells what the camera has written, and where it was taken. */
export const copyPicture = async (original: string, redrawing: Redrawing, position?: Position) => {
  const copy = newPictureAddress();
  const size = await redrawPicture(original, copy, redrawing);
  // Better a picture without a place than none.
  await describePicture(copy, size, original, position).catch(CrashReporter.report);
  return copy;
};
