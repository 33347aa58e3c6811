/*
 * Checks the text and number helpers with worked values, and in passing the rules they share, such
 * as how halves are rounded. The sorting test sets the language on the shared i18n object, since
 * naturalSort reads it from there at each call.
 */
import { i18n } from '../i18n';
import { formatLatLon, formatNumber, getAlphabetLetter, isFound, minify, naturalSort, round, uuid } from './utils';

// There is no zero among the letters, so 0 has none and 27 starts again with two. 702 is 26 × 26 +
// 26, the last pair.
test.each([
  [0, undefined],
  [1, 'A'],
  [26, 'Z'],
  [27, 'AA'],
  [702, 'ZZ'],
  [703, 'AAA'],
])('column %s is %s', (n, letters) => expect(getAlphabetLetter(n)).toBe(letters));

// Six significant digits are kept, not a fixed number of decimals: 4.895168 keeps five of them and
// 151.2093 three.
test.each([
  [52.370216, 4.895168, '52.3702° N, 4.89517° E'],
  [-33.8688, 151.2093, '33.8688° S, 151.209° E'],
  [0, 0, '0° N, 0° E'],
  [-0.5, -179.99999, '0.5° S, 180° W'],
])('%s, %s reads %s', (lat, lon, text) => expect(formatLatLon(lat, lon)).toBe(text));

test('halves go up, also where a double falls short of one', () => {
  expect([round(1.005, 2), round(52.37025, 4), round(5e-8, 4), round(2.5, 0), round(-2.5, 0)]).toEqual([1.01, 52.3703, 0, 3, -2]);
  expect(formatNumber(12.25, 'm', 1)).toBe('12.3m');
});

// Intl does not take a tag with an underscore, so pt_BR fails here if naturalSort stops replacing
// it.
test.each(['en', 'pt_BR'])('names sort naturally in %s', async (language) => {
  await i18n.changeLanguage(language);
  expect(['file10', 'file2', 'File1'].sort(naturalSort)).toEqual(['File1', 'file2', 'file10']);
});

test.each([
  ['HAR', ['Quay', 'Harbour'], true],
  ['har', ['Quay', undefined], false],
  ['', [undefined], true],
])('"%s" is looked for in %j: %s', (typed, texts, found) => expect(isFound(typed, ...texts)).toBe(found));

test('identifiers are version 4 UUIDs', () => expect(uuid()).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/));

test('a template over several lines becomes one line', () => {
  expect(minify`<a b="1"
      c='2'>
      <d>${'x\n   y'}</d>
    </a>`).toBe(`<a b="1" c='2'><d>xy</d></a>`);
});
