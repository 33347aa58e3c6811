/*
 * Pins down how checkedSet mends or refuses a single record and how checkedSets gathers many. A
 * row pairs a server's value with the set expected from it; undefined means that the record is
 * refused.
 */
import { checkedSet, checkedSets } from './checked';

test.each([
  [
    { jid: 'g1@group.h', name: null },
    { jid: 'g1@group.h', name: '' },
  ],
  [
    { jid: 'g1@group.h', name: 7, rootNodeId: 3 },
    { jid: 'g1@group.h', name: '', rootNodeId: 3 },
  ],
  [
    { jid: 'ann@h', status: { value: null } },
    { jid: 'ann@h', status: null },
  ],
  [
    { jid: 'ann@h', status: { value: 'Busy' } },
    { jid: 'ann@h', status: { value: 'Busy' } },
  ],
  [
    { jid: 'g1@group.h', incident: '__proto__' },
    { jid: 'g1@group.h', incident: '' },
  ],
  [
    { jid: 'g1@group.h', latitude: '52.4', longitude: 4.9, resolution: '' },
    { jid: 'g1@group.h', latitude: 52.4, longitude: 4.9, resolution: null },
  ],
  [{ jid: null, name: 'Alpha' }, undefined],
  [{ jid: '__proto__' }, undefined],
  [null, undefined],
])('%j is taken as %j', (given, set) => expect(checkedSet(given)).toEqual(set));

test('one odd record does not cost the others', () => {
  // The null yields no set and is skipped; the other is filed under its own jid.
  expect(checkedSets({ a: null, 'b@h': { jid: 'b@h', alias: 'B' } })).toEqual({ 'b@h': { jid: 'b@h', alias: 'B' } });
});
