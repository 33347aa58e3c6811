import { CameraResolution } from '../data/camera/enums';

/** What a camera offers, in pixels. */
export type CameraFormat = { photoWidth: number; photoHeight: number; videoWidth: number; videoHeight: number };
export type FormatKind = 'photo' | 'video';
type Resolution = (typeof CameraResolution)[keyof typeof CameraResolution];

const sizeOf = (format: CameraFormat, kind: FormatKind) =>
  kind === 'photo' ? { width: format.photoWidth, height: format.photoHeight } : { width: format.videoWidth, height: format.videoHeight };

/** The format nearest to a height, a larger one before a smaller; among equals the one whose shape fits best. */
export const chooseFormat = <F extends CameraFormat>(formats: readonly F[], target: number, ratio: number, kind: FormatKind) => {
  const choices = formats.map((format) => {
    const { width, height } = sizeOf(format, kind);
    return { format, tooSmall: height < target, distance: Math.abs(height - target), misfit: Math.abs(width / height - ratio) };
  });
  choices.sort((a, b) => Number(a.tooSmall) - Number(b.tooSmall) || a.distance - b.distance);
  const end = choices.findIndex(({ distance }) => distance !== choices[0].distance);
  const nearest = end < 0 ? choices : choices.slice(0, end);
  return nearest.reduce((best, choice) => (choice.misfit < best.misfit ? choice : best), nearest[0])?.format;
};

const RESOLUTIONS: { key: Resolution; from: number; below: number }[] = [
  { key: CameraResolution.P480, from: 480, below: 720 },
  { key: CameraResolution.P720, from: 720, below: 1080 },
  { key: CameraResolution.P1080, from: 1080, below: 2160 },
  { key: CameraResolution.P2160, from: 2160, below: 4320 },
];

/** The resolutions that a device offers, with the format for each. */
export const chooseFormats = <F extends CameraFormat>(device: { formats: readonly F[] } | undefined, ratio: number, kind: FormatKind) => {
  const chosen: Partial<Record<Resolution, F>> = {};
  for (const { key, from, below } of RESOLUTIONS) {
    const format = chooseFormat(device?.formats ?? [], from, ratio, kind);
    const height = format && sizeOf(format, kind).height;
    if (height !== undefined && from <= height && height < below) chosen[key] = format;
  }
  return chosen;
};

/** The wanted resolution, or the highest where the device does not offer it. */
export const pickFormat = <F>(wanted: Resolution, formats: Partial<Record<Resolution, F>>) => {
  const resolution = formats[wanted] ? wanted : RESOLUTIONS.findLast(({ key }) => formats[key])?.key;
  return { format: resolution && formats[resolution], resolution };
};
