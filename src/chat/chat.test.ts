/*
 * Checks the pure helpers of the chat: sizes of pictures and films, the date of a message, and the
 * range of rows that are drawn. The ranges are compared as start and end indexes, the end lying
 * behind the last row.
 */
import type { ShownMessage } from '../data/chat/selectors';
import { calculateImageThumbnailSize, videoSize } from './attachments/sizes';
import { formattedDate } from './formattedDate';
import { boundsOf, grow, rangeAround, type ShownRange } from './shownRows';

test.each([
  [1200, 800, 300, '300 × 200'],
  [1200, 800, 270, '270 × 180'],
  [200, 100, 300, '200 × 100'],
  [undefined, undefined, 300, '50 × 50'],
])('a picture of %s × %s is drawn as large as there is room', (width, height, room, expected) => {
  const size = calculateImageThumbnailSize({ width, height }, room);
  expect(`${size.width} × ${size.height}`).toBe(expected);
});

test('a film that was taken upright is wide enough for its buttons', () => {
  const { width, height } = videoSize({ width: 720, height: 1280 }, 300);
  // Fitting 1280 into 300 would leave a width of 168.75, so 200 is taken and the height follows:
  // 200 × 1280 / 720 is about 356.
  expect([width, Math.round(height)]).toEqual([200, 356]);
});

test('the day stands before the time unless it is today', () => {
  const today = new Date();
  today.setHours(9, 7);
  expect(formattedDate(today.toISOString())).toBe('09:07');
  expect(formattedDate('2020-09-05T14:05:00')).toBe('05-Sept 14:05');
});

test('of a long conversation only the rows around the reader are drawn, and the end grows by itself', () => {
  const messages = Array.from({ length: 1000 }, (_, index) => ({ id: `m${index}` }) as ShownMessage);
  const shown = (range: ShownRange, all = messages) => {
    const { start, end } = boundsOf(all, range);
    return [start, end];
  };
  expect(shown({})).toEqual([975, 1000]);
  let range = grow(messages, {}, 'up');
  const more = [...messages, { id: 'new' } as ShownMessage];
  // A range that reaches the end has no last id, so the new message falls into it.
  expect(shown(range, more)).toEqual([960, 1001]);
  for (let step = 0; step < 60; step++) range = grow(messages, range, 'up');
  // Sixty steps of 15 move the start from 960 to 60, and the limit of 300 rows pulls the end to
  // 360.
  expect(shown(range)).toEqual([60, 360]);
  for (let step = 0; step < 60; step++) range = grow(messages, range, 'down');
  // At the end the start settles at 1000 + 15 - 300 = 715.
  expect(shown(range, more)).toEqual([715, 1001]);
  expect(shown(rangeAround(messages, 'm500')!)).toEqual([485, 525]);
  expect(rangeAround(messages, 'gone')).toBeUndefined();
});
