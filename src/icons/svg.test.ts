/*
 * Checks that colours reach the icons' markup escaped or encoded as asked, and that a line ending
 * gets a canvas of the right size.
 */
import { FileIcons } from './files';
import { lineSamples } from './lineSamples';
import { encode, fill, stroke } from './svg';

test('a crafted colour brings no element of its own', () => {
  // The quote would end the attribute; escaped, it leaves neither a tag nor href=" in the text.
  const crafted = '"/><image href="https://tracker.test/"/><g a="';
  expect(fill(crafted, 'shape') + stroke(crafted, 1, 'shape')).not.toMatch(/<image|href="/);
});

test('encodes only when the flag says so', () => {
  expect(encode(true, 'rgb(1, 2, 3)')).toBe('rgb(1%2C%202%2C%203)');
  // A colour in the flag's place is not true, so the value passes unchanged.
  expect(encode('#fff', '#000')).toBe('#000');
  expect(FileIcons.video('#123456', true)).not.toContain('#');
  expect(FileIcons.video('#123456')).toContain('fill="#123456"');
});

test('an arrow is as large as its line needs it, and its tip touches nothing', () => {
  const arrow = lineSamples.lineEndingArrow('#fff', 12, 50, 180);
  for (const part of ['viewBox="0 0 65 30"', 'rotate(180 32.5 15)', 'M8.01 15L33.99 0L33.99 30z']) expect(arrow).toContain(part);
});
