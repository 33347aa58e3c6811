import { getLocales } from 'expo-localization';

/** The device's language, such as "en-GB". */
export const deviceLocale = (): string => getLocales()[0]?.languageTag || 'en';

/** The system reads texts out in the phone's own language. */
export const nameLanguage = (_language: string): void => {};
