/*
 * Checks which problem, if any, is named for a set of password fields.
 */
import { problemOf } from './passwordRules';

// The order of the rules shows, too: `short` and `shirt` are also too short, yet the mismatch is
// named. `hose 12` has 7 characters and fails on length, `hydrants` has 8 but no digit.
test.each([
  ['', 'alice', 'x', 'mobile:allFieldsRequired'],
  ['old', 'ALICE', 'x', 'validators:passMustBeDiffUsername'],
  ['old', 'short', 'shirt', 'validators:passMustMatch'],
  ['old', 'hose 12', 'hose 12', 'validators:passAtLeast'],
  ['old', 'hydrants', 'hydrants', 'validators:passMustInclude'],
  ['old', 'пожарный 12', 'пожарный 12', 'validators:passMustInclude'],
  ['old', 'hydrant 12', 'hydrant 12', undefined],
])('%s → %s, %s: %s', (currentPass, newPass, reNewPass, problem) =>
  expect(problemOf({ currentPass, newPass, reNewPass }, 'alice')).toBe(problem),
);
