/** The device's language, such as "en-GB". */
export const deviceLocale = (): string => globalThis.navigator?.language || 'en';
