/*
 * Checks how camera formats are chosen by height and shape, which resolution replaces a missing
 * one, and that a loading bar's easing runs smoothly. The sample formats differ in photo size
 * alone, so the choices are made for 'photo'.
 */
import { chooseFormat, chooseFormats, pickFormat, type CameraFormat } from './cameraFormats';
import { mockLoadingEase } from './mockLoadingEase';

const WIDE = 16 / 9;
/**
 * Without a width the format is 16:9, so a height of 1080 gives 1920.
 */
const format = (height: number, width = Math.round(height * WIDE)): CameraFormat => ({
  photoHeight: height,
  photoWidth: width,
  videoHeight: 1,
  videoWidth: 1,
});
const heights = (...values: number[]) => ({ formats: values.map((height) => format(height)) });

// With 600 and 1080, the search for 720 finds 1080, which is outside 720 to 1079, so 720 is not
// offered. 4320 lies just past the last range.
test.each([
  [[480, 720, 1080], { 480: 480, 720: 720, 1080: 1080 }],
  [[600, 1080], { 480: 600, 1080: 1080 }],
  [[4320], {}],
  [[], {}],
])('a camera with the heights %j offers %j', (offered, resolutions) => {
  const chosen = chooseFormats(heights(...offered), WIDE, 'photo');
  expect(Object.fromEntries(Object.entries(chosen).map(([key, { photoHeight }]) => [key, photoHeight]))).toEqual(resolutions);
});

test('among equally near formats the shape decides', () => {
  const square = format(1080, 1440);
  expect(chooseFormat([square, format(1080)], 1080, WIDE, 'photo')).toEqual(format(1080));
  // Both are 40 away from 720, so being too small does not rule out 680, and its 16:9 shape wins
  // over the square.
  expect(chooseFormat([format(760, 760), format(680)], 720, WIDE, 'photo')).toEqual(format(680));
});

test('the highest resolution stands in for one that is not offered', () => {
  const offered = chooseFormats(heights(480, 1080), WIDE, 'photo');
  expect(pickFormat('2160', offered)).toEqual({ resolution: '1080', format: format(1080) });
  expect(pickFormat('480', offered).resolution).toBe('480');
  expect(pickFormat('480', {})).toEqual({ resolution: undefined, format: undefined });
});

test('the loading bar moves from its start to its end without a jump', () => {
  const points = Array.from({ length: 101 }, (_, n) => mockLoadingEase(n / 100));
  expect([points[0], points[100]]).toEqual([0, 1]);
  // `slice(1)` shifts the index by one, so `points[n]` is the predecessor of `point`. An even step
  // would be 0.01; up to twice that is tolerated.
  expect(Math.max(...points.slice(1).map((point, n) => Math.abs(point - points[n])))).toBeLessThan(0.02);
});
