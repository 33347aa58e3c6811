import type { ObjectRecord } from '../data/files/types';
import type { Sitrep } from '../data/reports/slices';
import { CLOSED, follow, type FormState, type Known } from './rules';

const JID = '7@object.localhost';
const wanted = { jid: JID, sitrepType: 'r1', sitrepName: 'Smoke' };
/**
 * The latitude of 0 is deliberate input for the place: a falsy coordinate becomes null, so opening
 * this report gives { latitude: null, longitude: 4 }.
 */
const report = (version: number, text = 'Smoke'): Sitrep => ({ jid: JID, version, data: { text }, latitude: 0, longitude: 4 });
/**
 * With both flags false, a newer copy met while editing raises the question; two rows below turn
 * on one flag at a time to silence it.
 */
const known: Known = {
  report: report(1),
  object: { jid: JID } as ObjectRecord,
  template: '<html>',
  type: { jid: 'r1' },
  comparesVersions: false,
  isMine: false,
};

const opened = follow(CLOSED, wanted, known).form;
/**
 * The second pass finds version 1 against 1, so it only notes the report as `pendingSitrep`; the
 * page stays at round 1.
 */
const reading = follow(opened, wanted, known).form;
const editing: FormState = { ...reading, mode: 'edit' };
/**
 * Saved under its own name, but its opener still asks for no JID.
 */
const written: FormState = { ...editing, wanted: { ...wanted, jid: undefined }, created: 'local' };
const newer = { ...known, report: report(2, 'Fire') };

test.each<[string, FormState, Partial<typeof wanted>, Partial<Known>, 'load' | 'close' | undefined, object]>([
  ['a report that has been deleted closes', reading, {}, { object: undefined }, 'close', {}],
  ['but not over what somebody is writing', editing, {}, { object: undefined }, undefined, { mode: 'edit' }],
  [
    'one that was deleted under its first name does not',
    { ...editing, adopted: JID },
    {},
    { object: undefined },
    undefined,
    { mode: 'edit' },
  ],
  ['a report that is there is read', CLOSED, {}, {}, undefined, { loaded: true, mode: 'view', location: { latitude: null, longitude: 4 } }],
  ['a new one is written', CLOSED, { jid: undefined }, {}, undefined, { loaded: true, mode: 'edit', sitrep: { name: 'Smoke', data: {} } }],
  ['what is not there is loaded', CLOSED, {}, { report: undefined }, 'load', { loading: true }],
  ['and only once', { ...CLOSED, wanted, loading: true }, {}, { report: undefined }, undefined, { loading: true }],
  ['another report is loaded', reading, { jid: '8@object.localhost' }, { report: undefined }, 'load', { loaded: false }],
  ['the first autosave of a new one loads it anew', written, { jid: 'local' }, {}, 'load', { mode: 'view' }],
  ['its first save does not', { ...written, mode: 'view' }, { jid: 'local' }, {}, undefined, { loaded: true }],
  ['a newer copy is read at once', reading, {}, newer, undefined, { sitrep: newer.report, page: { round: 2 } }],
  ['an older one is not', reading, {}, { report: report(0, 'Old') }, undefined, { sitrep: report(1) }],
  ['who is writing is asked', editing, {}, newer, undefined, { asksToOverwrite: true, sitrep: report(1), page: { round: 1 } }],
  ['but not where the server compares', editing, {}, { ...newer, comparesVersions: true }, undefined, { asksToOverwrite: false }],
  ['nor about what they have saved themselves', editing, {}, { ...newer, isMine: true }, undefined, { asksToOverwrite: false }],
])('%s', (_, form, otherWish, otherwise, todo, expected) => {
  // An explicit undefined in a row overrides the default, which is how a JID, object or report is
  // taken away.
  const next = follow(form, { ...wanted, ...otherWish }, { ...known, ...otherwise });
  expect(next.form).toMatchObject(expected);
  expect(next.todo).toBe(todo);
});
