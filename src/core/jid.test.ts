import { getDisplayName, getSetType, isDeptJid, isGroupJid, isIncidentJid, isSet, isUserJid, senderOf } from './jid';

test.each([
  ['ann@quelm.test', 'user'],
  ['ann@quelm.test/hh.1', 'user'],
  ['s1@site.quelm.test', 'user'],
  ['7@group.quelm.test', 'group'],
  ['7@group.quelm.test/hh.1', 'group'],
  ['7@incident.quelm.test', 'incident'],
  ['7@agency.quelm.test', 'dept'],
  ['7@object.quelm.test', undefined],
  ['7@srtype.quelm.test', undefined],
  ['ann', undefined],
  [undefined, undefined],
  [{ jid: 'ann@quelm.test' }, undefined],
])('%j is a %s', (jid, kind) => {
  const tests = { user: isUserJid, group: isGroupJid, incident: isIncidentJid, dept: isDeptJid };
  expect(Object.entries(tests).flatMap(([name, test]) => (test(jid) ? name : []))).toEqual(kind ? [kind] : []);
});

test('a record tells its kind and the name to show', () => {
  expect(getDisplayName({ name: '', alias: 'Ann' })).toBe('Ann');
  expect(getDisplayName({ name: 'Alpha', alias: 'A' })).toBe('Alpha');
  // Its layout would hold up everybody who sees it.
  for (const field of ['name', 'alias']) expect(getDisplayName({ [field]: 'aא'.repeat(100_000) }).length).toBeLessThan(1000);
  expect(getSetType({ jid: '1@agency.quelm.test' })).toBe('department');
  expect(getSetType({ jid: 'ann@quelm.test' })).toBeUndefined();
  expect(getSetType({ jid: 'ann@quelm.test', alias: '' })).toBe('user');
  expect(isSet(undefined)).toBe(false);
});

test.each([
  ['7@group.quelm.test/ann@quelm.test/hh.1', 'ann@quelm.test/hh.1'],
  ['ann@quelm.test/hh.1', 'ann@quelm.test/hh.1'],
  // He has named his device after her.
  ['7@group.quelm.test/bob@quelm.test/ann@quelm.test/hh.1', 'bob@quelm.test/ann@quelm.test/hh.1'],
  ['bob@quelm.test/7@group.quelm.test/ann@quelm.test/hh.1', 'bob@quelm.test/7@group.quelm.test/ann@quelm.test/hh.1'],
])('what comes from %s was written by %s', (from, sender) => expect(senderOf(from)).toBe(sender));
