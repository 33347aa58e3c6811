import { createInstance } from 'i18next';
import { initReactI18next } from 'react-i18next';

import en from './en.json';

/** In the order of the list. Beside English only the language in use is loaded. What a catalogue lacks shows in English. */
const CATALOGUES: Record<string, (() => Promise<{ default: object }>) | undefined> = {
  ar: () => import('./ar.json'),
  de: () => import('./de.json'),
  el: () => import('./el.json'),
  en: async () => ({ default: en }),
  es: () => import('./es.json'),
  hu: () => import('./hu.json'),
  nl: () => import('./nl.json'),
  pt_BR: () => import('./pt_BR.json'),
  ru: () => import('./ru.json'),
  uk: () => import('./uk.json'),
};

/** The languages a person can choose. */
export const LANGUAGES = Object.keys(CATALOGUES);

/** Phones name a language without its country: "pt" is the Portuguese that there is. */
export const languageOf = (code: string) => (code in CATALOGUES ? code : (LANGUAGES.find((known) => known.startsWith(`${code}_`)) ?? code));

export const i18n = createInstance();

/** The mark at the beginning of a text that runs from right to left, whatever its first letter is. */
const FROM_RIGHT = '\u200f';
/** What stands before the first tag would be a text of its own. */
const BEGINNING = /^(<\d+>)*/;
const BEGINS_OTHERWISE = /^[^\u0590-\u08ff]+[\u0590-\u08ff]/;

// A line takes its direction from its first letter, and in an Arabic one that may belong to a name.
i18n.use({
  type: 'postProcessor',
  name: 'fromRight',
  process: (text: string) => (BEGINS_OTHERWISE.test(text) && i18n.dir() === 'rtl' ? text.replace(BEGINNING, `$&${FROM_RIGHT}`) : text),
});

// The separators stay as they are: the first ":" ends the namespace, and each further one separates two steps of the path.
i18n.use(initReactI18next).init({
  resources: { en },
  lng: 'en',
  fallbackLng: 'en',
  ns: ['common'],
  defaultNS: 'common',
  interpolation: { escapeValue: false, skipOnVariables: false, maxReplaces: 20 },
  react: { useSuspense: false },
  postProcess: ['fromRight'],
});

// What looks like a placeholder or a nesting in an inserted name or message is expanded too. A name that asks for itself again and again
// would keep every phone that shows it busy for ever: so a text nests only a few others, and these nest none.
const MOST_NESTINGS = 10;

i18n.services.interpolator.nest = (text: string, lookUp: (key: string, values: object) => string | null, values: object) => {
  let left = MOST_NESTINGS;
  return text.replace(/\$t\(([\w:.-]+)\)/g, (nesting, key) => (left-- > 0 && lookUp(key, { ...values, nest: false })) || nesting);
};

/** Texts of a language without a catalogue are English, and run from left to right. */
export const runsFromRight = (code: string) => !!CATALOGUES[code] && i18n.dir(code) === 'rtl';

export const changeLanguage = async (code: string) => {
  const catalogue = i18n.hasResourceBundle(code, 'common') ? undefined : await CATALOGUES[code]?.();
  for (const [namespace, texts] of Object.entries(catalogue?.default ?? {})) i18n.addResourceBundle(code, namespace, texts);
  await i18n.changeLanguage(code);
};

/** Asks for the person's language and changes to it. Until the answer is there, texts are English. */
export const setLanguageSource = async (getLanguage: () => Promise<string>) => changeLanguage(await getLanguage());
