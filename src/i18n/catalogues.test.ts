/*
 * Holds every catalogue in this folder against the English one. Each JSON file is flattened into a
 * map from full key to text, and the rules are then run over all its entries. English goes through
 * the same tests, so its own texts have to keep the rules too.
 */
import fs from 'node:fs';
import path from 'node:path';

import { changeLanguage, i18n } from '.';
import english from './en.json';

type Texts = Map<string, unknown>;

/**
 * Goes down through plain objects and joins the names with ":", so that jid under labels under
 * common becomes "common:labels:jid". Anything else, an array or null included, counts as a text
 * and is left for the first rule to reject.
 */
const textsOf = (group: object, path = ''): [string, unknown][] =>
  Object.entries(group).flatMap(([name, value]) =>
    value?.constructor === Object ? textsOf(value, `${path}${name}:`) : [[path + name, value] as [string, unknown]],
  );

const en: Texts = new Map(textsOf(english));

// An opening tag counts only if it is closed further on.
const marks = (text: unknown) =>
  String(text)
    .match(/\{\{.+?\}\}|\$t\(.+?\)|<(\w+)>(?=.*<\/\1>)|<\/\w+>|<\w+ ?\/>|\n/gs)
    ?.map((mark) => mark.replace(/\s+(?=.)/g, ''))
    .sort()
    .join();

/**
 * Each function returns true when the entry keeps the rule, and its name completes the title of
 * the test.
 */
const rules: Record<string, (key: string, text: unknown, catalogue: Texts) => boolean> = {
  'is a text without blanks around it': (_key, text) => typeof text === 'string' && text !== '' && text === text.trim(),
  'is worded': (_key, text) => text !== 'TODO',
  'stands in English too': (key) => en.has(key),
  'keeps the placeholders, nestings, tags and line breaks of English': (key, text) => marks(text) === marks(en.get(key)),
  'has both forms of a plural pair': (key, _text, catalogue) =>
    catalogue.has(key.replace(/_other$/, '')) && (catalogue.has(`${key}_other`) || !en.has(`${key}_other`)),
  'has no other plural form': (key) => !/_(zero|one|two|few|many)$/.test(key),
  'calls a language what its speakers call it': (key, text) => !key.startsWith('lang:native:') || text === en.get(key),
};

/** The client certificate, of which these catalogues do not speak. */
const CERTIFICATE =
  'mobile:securityCertificate mobile:securityCertificateDescription mobile:noCertificate mobile:selectCertificate ' +
  'mobile:changeCertificate mobile:certSelectFailed mobile:expiringSoon mobile:expiresOn mobile:subject mobile:issuer ' +
  'mobile:expires mobile:fingerprint mobile:certificateRequired mobile:mtlsNotSupportedIOS common:actions:view ' +
  'common:labels:valid common:labels:invalid';
/**
 * The keys that may be missing, in the order of the English file. The comparison is exact, so a
 * key has to go from here once it is translated.
 */
const LEFT_TO_ENGLISH: Record<string, string> = { es: 'common:actions:removeFrom', hu: CERTIFICATE, uk: CERTIFICATE };

const languages = fs.readdirSync(__dirname).flatMap((file) => (file.endsWith('.json') ? path.parse(file).name : []));

describe.each(languages)('%s', (language) => {
  const catalogue: Texts = new Map(textsOf(JSON.parse(fs.readFileSync(path.join(__dirname, `${language}.json`), 'utf8'))));

  // Fails for a JSON file that has no loader among the translator's catalogues.
  test('is known to the translator', async () => {
    await changeLanguage(language);
    expect(i18n.hasResourceBundle(language, 'common')).toBe(true);
  });

  test('says all that English says', () =>
    expect([...en.keys()].filter((key) => !catalogue.has(key)).join(' ')).toBe(LEFT_TO_ENGLISH[language] ?? ''));

  // Compares the offenders with an empty list, so that a failure shows their keys and texts.
  test.each(Object.entries(rules))('each text %s', (_rule, keeps) =>
    expect([...catalogue].filter(([key, text]) => !keeps(key, text, catalogue))).toEqual([]),
  );
});
