/*
 * Checks how preparedRows turns nested data into flat rows and separate descriptions. A table of
 * cases compares rows as short tuples, and a last test covers markup in descriptions.
 */
import type { InformationRow } from '../../ui/InformationBlock';
import { preparedRows } from './preparedRows';

// The stub wraps text in a list, so in the expected rows ['Pump'] marks a text that went through
// urlify, and a bare '7' one that did not.
jest.mock('../../ui/urlify', () => ({ urlify: (text: string) => [text] }));

const read = ({ label, value, level, root }: InformationRow) => [label, value, level, root];

test.each([
  ['how it is drawn is hidden at the top only', { Name: 'Pump', fill: 'red', a: { fill: 'red', feed_ids: 1 } }, [
    ['Name', ['Pump'], 1, ''],
    ['a', '', 1, 'a'],
    ['fill', ['red'], 2, 'a'],
  ]],
  ['an id is short at the top only', { id: '7@quelm.test', a: { id: '7@quelm.test' } }, [
    ['id', '7', 1, ''],
    ['a', '', 1, 'a'],
    ['id', ['7@quelm.test'], 2, 'a'],
  ]],
  ['an id after its feed', { id: '4_17' }, [['id', '17', 1, '']]],
  ['groups of a list count from 1, its texts from 0', { items: [{ a: 1 }, 'b'] }, [
    ['items', '', 1, 'items'],
    ['1', '', 2, 'items'],
    ['a', 1, 3, 'items'],
    ['1', ['b'], 2, 'items'],
  ]],
  ['keys are made readable', { createdAt: null, stroke_width: 2, ID: false }, [
    ['created At', null, 1, ''],
    ['stroke width', 2, 1, ''],
    ['ID', false, 1, ''],
  ]],
])('%s', (_, data, expected) => expect(preparedRows(data).rows.map(read)).toEqual(expected)); // prettier-ignore

test('a description keeps its markup, but nothing that runs', () => {
  // The empty nested description yields no markup and stays an ordinary row. With the row for its
  // group "a" that makes two.
  const { rows, descriptions } = preparedRows({ Description: ' <b onclick="x()">Hot</b><script>x()</script> ', a: { description: '' } });
  expect(descriptions).toEqual([{ value: '<b>Hot</b>', level: 1, root: '', isDescription: true }]);
  expect(rows).toHaveLength(2);
});
