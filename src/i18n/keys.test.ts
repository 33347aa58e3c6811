/*
 * Searches the source files for string literals that are translation keys and reports those
 * without an English text. A literal counts as a key when it is passed to t or i18nKey, or when it
 * begins with a namespace of the English catalogue.
 */
import fs from 'node:fs';
import path from 'node:path';

import en from './en.json';

// Codes in replies of the server that only look like keys.
const SERVER_CODES = new Set([
  'annotationImport:error:annotations_creation_error',
  'annotationImport:error:service_internal',
  'geocoder:error:invalid_service_response',
  'geocoder:error:service_external',
  'geocoder:error:service_internal',
  'geocoder:no_results',
]);

const SOURCE = path.join(__dirname, '..');
const NAMESPACED = new RegExp(`^(${Object.keys(en).join('|')}):`);
/**
 * A literal ends at its own quote or at the first inserted value. From `common:nouns:${type}` the
 * key is "common:nouns:" and the end is "${", so a text that begins like it is enough.
 */
const LITERAL = /(?<asked>\bt\(\s*|\bi18nKey=\{?)?(?<quote>['"`])(?<key>[^\s'"`$]+)(?<end>\k<quote>|\$\{)/g;

const keysOf = (group: object): string[] =>
  Object.entries(group).flatMap(([name, value]) => (typeof value === 'string' ? name : keysOf(value).map((key) => `${name}:${key}`)));

const KEYS = keysOf(en);

/** Where a value completes the key, some text has to begin like it. */
const isKnown = (key: string, open: boolean) => KEYS.some((known) => (open ? known.startsWith(key) : known === key));

test('every key in the source code has a text', () => {
  const unknown: string[] = [];
  for (const file of fs.readdirSync(SOURCE, { recursive: true, encoding: 'utf8' })) {
    // Tests are left out, since they may use keys that are made up.
    if (!/(?<!\.test)\.tsx?$/.test(file)) continue;
    for (const { groups } of fs.readFileSync(path.join(SOURCE, file), 'utf8').matchAll(LITERAL)) {
      const { asked, key, end } = groups!;
      const isKey = (asked || NAMESPACED.test(key)) && !SERVER_CODES.has(key);
      if (isKey && !isKnown(key, end === '${' || key.endsWith(':'))) unknown.push(`${file}: ${key}`);
    }
  }
  expect(unknown).toEqual([]);
});
