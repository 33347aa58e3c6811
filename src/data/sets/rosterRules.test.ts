/*
 * Pins down how a tap moves a roster row to its next affiliation, how one choice is applied to all
 * rows, and how a roster is split into lists for sending. The table feeds each result back in as
 * the next input, so an entry reads as a chain of five taps.
 */
import { nextForAll, rosterLists, rosterRule, type RosterKind } from './rosterRules';

const both = { invitable: true, draftable: true };

/** What a row becomes by one tap after the other. */
const taps = (kind: RosterKind, stored: string, flags: object, count = 5) => {
  // Made once from the stored affiliation, while the row moves on. That is how "declined" can come
  // round again after "none", though the row itself no longer says so.
  const rule = rosterRule(kind, { a: stored });
  const row = { jid: 'a', affiliation: stored, ...flags };
  // The assignment also yields the new value, so the array collects each step.
  return Array.from({ length: count }, () => (row.affiliation = rule(row)));
};

test.each<[RosterKind, string, object, string[]]>([
  ['group', 'none', both, ['invited', 'member', 'manager-assistant', 'none', 'invited']],
  ['incident', 'none', both, ['invited', 'manager-assistant', 'none', 'invited', 'manager-assistant']],
  ['group', 'none', { invitable: true }, ['invited', 'none', 'invited', 'none', 'invited']],
  ['group', 'none', { draftable: true }, ['member', 'manager-assistant', 'none', 'member', 'manager-assistant']],
  ['group', 'declined', both, ['invited', 'member', 'manager-assistant', 'none', 'declined']],
  ['incident', 'invited', { draftable: true }, ['manager-assistant', 'none', 'invited', 'manager-assistant', 'none']],
  ['group', 'group-manager', both, ['member', 'manager-assistant', 'group-manager', 'member', 'manager-assistant']],
  ['incident', 'member', both, ['none', 'manager-assistant', 'none', 'manager-assistant', 'none']],
  ['group', 'member', {}, ['member', 'member', 'member', 'member', 'member']],
  ['group', 'manager', both, ['manager', 'manager', 'manager', 'manager', 'manager']],
  ['group', 'incident-manager-assistant', both, Array(5).fill('incident-manager-assistant')],
])('in a %s somebody who is "%s" and %j is tapped through %j', (kind, stored, flags, expected) => {
  expect(taps(kind, stored, flags)).toEqual(expected);
});

test('a change of all rows takes only those that may have it', () => {
  const incident = rosterRule('incident', { b: 'manager' });
  // An incident's cycle has no "member", so that wish ends at "none" here.
  expect(incident({ jid: 'a', ...both }, 'member')).toBe('none');
  expect(incident({ jid: 'a', ...both }, 'invited')).toBe('invited');
  // A stored "manager" stays, as it does under single taps.
  expect(incident({ jid: 'b', affiliation: 'manager', ...both }, 'invited')).toBe('manager');
  const cycle = ['none', 'invited', 'manager-assistant'].map((wanted) => nextForAll('incident', wanted));
  expect(cycle).toEqual(['invited', 'manager-assistant', 'none']);
});

test('a roster is sent whole, without what is inherited or declined', () => {
  const roster = { a: 'manager', b: 'member', c: 'none', d: 'declined', e: 'incident-manager', f: 'member' };
  // "d" and "e" appear in no list, "none" is sent like the others, and an affiliation that nobody
  // has still gets its empty list.
  expect(rosterLists('g', roster).map(({ affiliation, members }) => [affiliation, members])).toEqual([
    ['manager', ['a']],
    ['manager-assistant', []],
    ['member', ['b', 'f']],
    ['invited', []],
    ['none', ['c']],
  ]);
});
