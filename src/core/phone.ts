import { parsePhoneNumberFromString, type CountryCode, type PhoneNumber } from 'libphonenumber-js/max';

/** Nothing where the text is no phone number. */
export const parsePhone = (text = '', country?: string) => parsePhoneNumberFromString(text, country as CountryCode | undefined);

/** As people write it in the number's own country; a satellite phone has none. */
export const writePhone = (number: PhoneNumber) => (number.country ? number.formatNational() : number.formatInternational());

/** A stored number as people read it. */
export const formatPhone = (text: string) => {
  const number = parsePhone(text);
  return number ? writePhone(number) : text;
};
