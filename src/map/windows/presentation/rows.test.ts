/*
 * Checks what lies behind the presentation sliders: the conversion between stored settings, texts
 * and thumb positions, the limits of the scale, and the timing of the queue. The table test goes
 * from the built-in defaults to text and positions, and then from moved positions to the fields
 * that are written.
 */
import { PRESENTATION_DEFAULTS } from '../../../data/drawings/mapPresentation';
import { wait } from '../../../core/utils';
import type { Category } from './context';
import { changesOf, infoText, positionsOf, ROWS, valueText } from './rows';
import { fromMetersPerPixel, toMetersPerPixel } from './scale';
import { createQueue } from './useDebouncedQueue';

/**
 * The cast drops undefined and the kind 'choice', which has no positions. A mistyped label
 * therefore fails only inside the functions under test.
 */
const rowOf = (category: Category, label: string) => ROWS[category].find((row) => row.label === label) as Parameters<typeof changesOf>[0];

// On a scale, position 50 gives 20,000 × 0.5³ = 2500, and 13 gives 43.94, which the info text cuts
// to 43.
test.each([
  // The setting, how it stands, where the thumbs begin, what that says, and what is written when they move to the last places
  ['annotation', 'labels', '0mpp | 54mpp', [0, 14], /0mpp\.\n.*54mpp/, [0, 50], { labelDeclutterThreshold: 0, labelThreshold: 2500 }],
  ['file', 'labels', '0mpp | 54mpp', [0, 13], /43mpp/, [10, 13], { labelDeclutterThreshold: 20, labelThreshold: 43.94 }],
  ['annotation', 'opacity', '40%', [40], /^40%$/, [41], { opacity: 105 }],
  ['user', 'opacity', '50%', [50], /^50%$/, [50], { opacity: 128 }],
  ['user', 'iconSize', '26px', [26], /^26px$/, [30], { iconSize: 30 }],
  [
    'external',
    'adaptivePresentation',
    '67mpp | 786mpp',
    [15, 34],
    /67mpp\.\n.*786mpp/,
    [60, 50],
    { simplifiedThreshold: 4320, clusterThreshold: 2500 },
  ],
] as const)('%s: %s', (category, label, text, positions, info, moved, changes) => {
  const [row, config] = [rowOf(category, label), PRESENTATION_DEFAULTS[category]];
  expect([valueText(row, config), positionsOf(row, config)]).toEqual([text, positions]);
  expect(infoText(row, positions)).toMatch(info);
  // The closeTo matchers absorb floating-point error. They have to stand on the expected side, so
  // the table's changes take the other.
  const written = Object.entries(changesOf(row, moved)).map(([field, value]) => [field, expect.closeTo(Number(value), 5)]);
  expect(changes).toEqual(Object.fromEntries(written));
});

test('scales beyond both ends count as the ends', () => {
  expect([-1, 2].map(toMetersPerPixel)).toEqual([0, 20_000]);
  expect([-5, 30_000].map(fromMetersPerPixel)).toEqual([0, 1]);
});

test('the first change goes at once and the rest together, but not after the end', async () => {
  const sent: string[][] = [];
  const queue = createQueue<string>(30, (entries) => void sent.push(entries));
  queue.add('a');
  queue.add('b', 'c');
  queue.add('d');
  expect(sent).toEqual([['a']]);
  await wait(100);
  expect(sent).toEqual([['a'], ['b', 'c', 'd']]);
  // After the pause 'e' counts as a first entry again and goes at once, while 'f' waits and is
  // dropped.
  queue.add('e');
  queue.add('f');
  queue.cancel();
  await wait(100);
  expect(sent.slice(2)).toEqual([['e']]);
});
