import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import memoize from 'lodash/memoize';

type Texts = { [name: string]: string | Texts };

const textsOf = (group: Texts, path = ''): [string, string][] =>
  Object.entries(group).flatMap(([name, text]) =>
    typeof text === 'string' ? [[path + name, text] as [string, string]] : textsOf(text, `${path}${name}:`),
  );

const catalogue = memoize(
  (language: string) => new Map(textsOf(JSON.parse(readFileSync(join(__dirname, `../../src/i18n/${language}.json`), 'utf8')))),
);

const PLACE = /\{\{\s*\w+\s*\}\}/g;
/** How a text with places for names reads once they are filled in. */
const patternOf = memoize(
  (text: string) =>
    new RegExp(
      `^${text
        .split(PLACE)
        .map((part) => part.replace(/[.*+?^${}()|[\]\\]/g, '\\$&'))
        .join('(.+?)')}$`,
    ),
);
const hasPlaces = (text: string) => text.search(PLACE) >= 0 && /[a-z]{3}/i.test(text.replace(PLACE, ''));

/** All that an English name of a control may be called in another language. What no catalogue knows is a name from the sample town. */
export const translations = memoize(
  (name: string, language: string): string[] => {
    if (language === 'en') return [name];
    const parts = name.split(', ');
    if (parts.length > 1) {
      const [first, ...rest] = parts;
      return translations(first, language).flatMap((start) => translations(rest.join(', '), language).map((end) => `${start}, ${end}`));
    }
    const [english, other] = [catalogue('en'), catalogue(language)];
    const found = new Set<string>();
    const bare = (text: string) => text.replace(PLACE, '').trim();
    for (const [key, text] of english) {
      const translated = other.get(key) ?? text;
      if (bare(text) === name) found.add(bare(translated));
      const filled = hasPlaces(text) && patternOf(text).exec(name)?.slice(1);
      if (!filled) continue;
      const places = text.match(PLACE)!.map((place) => place.replace(/\W/g, ''));
      // Two texts that are the same in English may be two in another language.
      const inserted = filled.map((word) => translations(word, language));
      for (let choice = 0; choice < Math.max(...inserted.map(({ length }) => length)); choice++)
        found.add(
          translated.replace(PLACE, (place) => {
            const words = inserted[places.indexOf(place.replace(/\W/g, ''))];
            return words[choice % words.length];
          }),
        );
    }
    return found.size ? [...found] : [name];
  },
  (name, language) => `${language} ${name}`,
);
