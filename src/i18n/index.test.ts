/*
 * Checks the translator as it is configured: plurals, inserted values, nested texts and the change
 * of language. The tests share one instance, which starts in English.
 */
import vm from 'node:vm';

import { i18n, languageOf, setLanguageSource } from '.';

// Inserted values are neither escaped nor read as replacement patterns, hence the "$&" that has to
// survive. A placeholder inside a value is filled in: "{{count}} medics" with 3 becomes "3
// medics".
test.each([
  ['common:msg:user:count', { count: 1 }, 'Displaying 1 user'],
  ['common:msg:user:count', { count: 0 }, 'Displaying 0 users'],
  ['mobile:connection', {}, 'Connection '],
  ['mobile:addedTo', { setName: '<b>Fire & "Rescue"</b> $&' }, 'You have been added to <b>Fire & "Rescue"</b> $&'],
  ['common:labels:toName', { name: '{{count}} medics', count: 3 }, 'To: 3 medics'],
  ['stream:member:you', { name: 'Ann' }, 'Ann (You)'],
])('%s with %j', (key, values, text) => expect(i18n.t(key, values)).toBe(text));

// The time limit of a test cannot stop a loop that never yields; the one of a script can.
test.each([
  '$t(emergencyAlert:body) $t(common:labels:toName)',
  '{{name}} $t(common:labels:toName) $t(emergencyAlert:title)',
  '$t(common:labels:toName, {"interpolation": {"maxReplaces": 1000000}}) {{name}}{{name}}',
])('a member called %s holds nobody up', (name) => {
  // The script is cut off after 500 milliseconds, and the pattern below also limits how long the
  // expanded name may grow.
  const alert = vm.runInNewContext('show()', { show: () => i18n.t('emergencyAlert:body', { name }) }, { timeout: 500 });
  expect(alert).toMatch(/^<0>Initiated by<\/0><1>.{1,9999}<\/1>$/);
});

test('texts are English until the language is known, and where it has no catalogue', async () => {
  let answer = (_language: string) => {};
  // The source is asked at once, so answer is already the resolver of the promise when it is
  // called below.
  const adopted = setLanguageSource(() => new Promise((resolve) => (answer = resolve)));
  expect(i18n.t('common:actions:cancel')).toBe('Cancel');
  answer('fr');
  await adopted;
  expect([i18n.language, i18n.t('common:actions:cancel')]).toEqual(['fr', 'Cancel']);
});

// "pt" finds "pt_BR" by its beginning, while "fr", which matches nothing, is returned unchanged.
test.each([
  ['pt', 'pt_BR'],
  ['pt_BR', 'pt_BR'],
  ['hu', 'hu'],
  ['fr', 'fr'],
])('a phone set to %s shows %s', (phone, language) => expect(languageOf(phone)).toBe(language));
