import fs from 'node:fs';
import path from 'node:path';

import { i18n } from '.';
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
const LITERAL = /(\bt\(\s*|\bi18nKey=\{?)?(['"`])([^\s'"`$]+)(\2|\$\{)/g;

/** Whether the catalogue has the text, or, where a value completes the key, any text that begins like it. */
const isKnown = (key: string, whole: boolean) => {
  if (whole) return i18n.exists(key);
  const steps = key.split(':');
  const start = steps.pop()!;
  const group = steps.reduce<any>((parent, step) => parent?.[step], en);
  return Object.keys(group ?? {}).some((name) => name.startsWith(start));
};

test('every key in the source code has a text', () => {
  const unknown = fs
    .readdirSync(SOURCE, { recursive: true, encoding: 'utf8' })
    .filter((file) => /(?<!\.test)\.tsx?$/.test(file))
    .flatMap((file) =>
      [...fs.readFileSync(path.join(SOURCE, file), 'utf8').matchAll(LITERAL)]
        .filter(([, asked, , key]) => asked || (Object.hasOwn(en, key.split(':')[0]) && key.includes(':')))
        .filter(([, , , key, end]) => !SERVER_CODES.has(key) && !isKnown(key, end !== '${' && !key.endsWith(':')))
        .map(([, , , key]) => `${file}: ${key}`),
    );
  expect(unknown).toEqual([]);
});
