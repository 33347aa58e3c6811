import { getLocales } from 'expo-localization';

/** The device's language, such as "en-GB". */
export const deviceLocale = (): string => getLocales()[0]?.languageTag || 'en';
