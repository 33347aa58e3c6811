/*
 * Checks who may send whom out of a call: equals may, prefixed roles count like plain ones, and
 * somebody without an affiliation may not.
 */
import { AffiliationHierarchy } from './affiliations';

test.each([
  ['manager', 'manager', true],
  ['incident-manager', 'manager', true],
  ['manager-assistant', 'member', true],
  ['manager-assistant', 'group-manager', false],
  ['member', 'manager-assistant', false],
  ['member', undefined, true],
  [undefined, 'none', false],
])('%s may send %s out of a call: %s', (mine, theirs, may) => expect(AffiliationHierarchy.compare(mine, theirs) >= 0).toBe(may));
