/** The device's language, such as "en-GB". */
export const deviceLocale = (): string => globalThis.navigator?.language || 'en';

/** Tells the browser in which language the texts are, so that they are read out in it and nobody is offered a translation. */
export const nameLanguage = (language: string): void => void (document.documentElement.lang = language.replace('_', '-'));
