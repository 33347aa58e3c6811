import type { Validator } from '../data/view/modalMetadata';
import { i18n } from '../i18n';
import { stringToLonLat } from './coordinates';

export type { Validator };

const isBlank = (text: string) => text.trim() === '';

/** The reason is translated when it is read, so it follows the language. */
export const rule = (condition: Validator['condition'], key: string, values?: object): Validator => ({
  condition,
  get reason() {
    return i18n.t(key, { ...values });
  },
});

export const isInteger = rule((text) => Number.isInteger(Number(text)), 'validators:mustBeInt');
export const isNotEmpty = rule((text) => !isBlank(text), 'validators:cantBeEmpty');
export const isCoordinate = rule(stringToLonLat, 'validators:invalidCoord');

const MAX_CHARACTERS = 30;
export const maxCharacters = rule((text) => text.length <= MAX_CHARACTERS, 'validators:cantExceedNumChars', { maxLength: MAX_CHARACTERS });

export const withinRange = (start: number, end: number) =>
  rule((text) => start <= Number(text) && Number(text) <= end, 'validators:withinRange', { start, end });

const EMAIL = /^(?:[^<>()[\]\\.,;:@"\s]+(?:\.[^<>()[\]\\.,;:@"\s]+)*|".+")@(?:\[\d{1,3}(?:\.\d{1,3}){3}\]|(?:[a-z\d-]+\.)+[a-z]{2,})$/i;
export const isEmailValid = rule((text) => isBlank(text) || EMAIL.test(text), 'validators:email_invalid');

// The callers of these translate the reason themselves.
export const isNumber: Validator = { condition: (text) => Number.isFinite(Number(text)), reason: 'mustBeNumeric' };
export const isValidUrl: Validator = { condition: (text) => /https?:\/\/\S/.test(text), reason: 'invalidUrl' };

const URI = /^\s*[a-zA-Z][a-zA-Z\d+.-]*:(?:\/\/[^/?#]*)?[^?#]*(?:\?[^#]*)?(?:#\S*)?\s*$/;
export const isValidUri: Validator = { condition: (text) => URI.test(text), reason: 'invalidUri' };

const DISPLAYABLE_URI = /^\s*(?:tel:|mailto:|[a-zA-Z][a-zA-Z\d+.-]*:\/\/)[^?#]+(?:\?[^#]*)?(?:#[^?\s]*)?\s*$/;
export const isDisplayableUri: Validator = { condition: (text) => DISPLAYABLE_URI.test(text), reason: 'invalidUri' };

const WWW_URL = /^[wW]{3}.[^?#]+(?:\?[^#]*)?(?:#[^?\s]*)?\s*$/;
/** Links without a scheme, which are opened as "http://". */
export const isWwwUrl: Validator = { condition: (text) => WWW_URL.test(text), reason: 'invalidUrl' };

/**
 * Finds the links in a text; search with `matchAll`.
 * The bound on the scheme keeps long texts without a blank from stopping the phone.
 */
export const wwwUrlRegEx = /(?:tel:|mailto:|[a-zA-Z][a-zA-Z\d+.-]{0,39}:\/\/|[wW]{3}.)[^?#\s]+(?:\?[^#\s"']*)?(?:#[^?\s"']*)?/g;

/** The key and values of a text that names the first character that no user name can have. */
export const validateUsername = (text: string): ['invalidUser', { character: string }] | undefined => {
  const [character] = /[^a-zA-Z\d._-]/u.exec(text) ?? [];
  return character === undefined ? undefined : ['invalidUser', { character }];
};
