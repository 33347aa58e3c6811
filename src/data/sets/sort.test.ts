import type { SetMap } from './types';
import groupSort from './sort';

const sets = Object.fromEntries(
  [
    { jid: 'g1', name: 'Team 10' },
    { jid: 'g2', name: 'Team 2' },
    { jid: 'i2', name: 'Wharf Fire', type: 'incident' },
    { jid: 'a10', name: 'Pumps 10', incident: 'i1' },
    { jid: 'a2', name: 'Pumps 2', incident: 'i1' },
    { jid: 'imt', name: 'Zulu Command', incident: 'i1', is_imt: true },
    { jid: 'lone', name: 'Zero', incident: 'elsewhere' },
    { jid: 'i1', name: 'Harbour Fire', type: 'incident' },
  ].map((set) => [set.jid, set]),
) as SetMap;

test.each([
  ['a map', sets, ['i1', 'imt*', 'a2*', 'a10*', 'i2', 'lone', 'g2', 'g1']],
  ['a list', Object.values(sets), ['i1', 'i2', 'imt', 'a2', 'a10', 'lone', 'g2', 'g1']],
  ['nothing', {}, []],
])('%s in the order of every list', (_, given, expected) =>
  expect(groupSort(given).map(({ jid, child }) => (child ? `${jid}*` : jid))).toEqual(expected),
);
