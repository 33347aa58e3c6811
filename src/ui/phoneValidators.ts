// A file of its own: the numbers of all countries weigh as much as everything else of the first page.
import { isValidPhoneNumber, type CountryCode } from 'libphonenumber-js/max';
import { rule } from './validators';

export const isMobileValid = (country: string = 'US') =>
  rule((text) => text.trim() === '' || isValidPhoneNumber(text, country as CountryCode), 'validators:mobile_invalid');

/** Without a country only the international form is a number. */
export const validateMobileNumber = rule((text) => isValidPhoneNumber(text), 'validators:mobile_invalid');
