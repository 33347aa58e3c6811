import { encode, fill, stroke } from './svg';

test('a crafted colour brings no element of its own', () => {
  const crafted = '"/><image href="https://tracker.test/"/><g a="';
  expect(fill(crafted, 'shape') + stroke(crafted, 1, 'shape')).not.toMatch(/<image|href="/);
});

test('encodes only when the flag says so', () => {
  expect(encode(true, 'rgb(1, 2, 3)')).toBe('rgb(1%2C%202%2C%203)');
  expect(encode('#fff', '#000')).toBe('#000');
});
