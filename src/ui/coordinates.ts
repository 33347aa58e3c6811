type Coordinate = { latitude: number; longitude: number };

const DEGREES_MINUTES_SECONDS = /^(\d[\d.:°'′"″\s]*)([NS]),?\s*(\d[\d.:°'′"″\s]*)([EW])/;
const DECIMAL_PAIR = /^(-?\d+\.?\d*)(?:\s*,\s*|\s+)(-?\d+\.?\d*)$/;
const DECIMAL_WITH_LETTERS = /^([-\d.]+)\s*[:°]?\s*([NS])\s*,?\s*([-\d.]+)\s?[:°]?\s*([EW])$/;

/** Reads the degrees, minutes and seconds before a letter; only the last of them may have a fraction. */
const angle = (widthOfDegrees: number) => {
  // Written without marks they must all have their full width, or a number would fall apart where nobody meant it to.
  const together = new RegExp(`^(\\d{${widthOfDegrees}})(\\d\\d)(\\d\\d)?(?!\\d)`);
  const separate = new RegExp(
    `^(\\d{1,${widthOfDegrees}})(?:[:°\\s](\\d{1,2})(?:[:'′\\s](\\d{1,2}(?:\\.\\d+)?)|(\\.\\d+)?[:'′\\s]?)|[:°\\s]?[:'′\\s]?)["″\\s]?$`,
  );
  return (text: string) => {
    const marked = text.replace(together, (_, ...groups) => groups.slice(0, 3).filter(Boolean).join(':'));
    const match = separate.exec(marked);
    if (!match) return NaN;
    const [, degrees, minutes = '0', seconds = '0', fractionOfMinutes = ''] = match;
    return Number(degrees) + Number(minutes + fractionOfMinutes) / 60 + Number(seconds) / 3600;
  };
};
const latitudeOf = angle(2);
const longitudeOf = angle(3);

const signed = (value: number, letter: string) => (letter === 'S' || letter === 'W' ? -value : value);

/** What people type for a place on the map, as decimals or as degrees, minutes and seconds. True for an empty text, false for anything else. */
export const stringToLonLat = (typed: string): Coordinate | boolean => {
  const text = typed.trim();
  if (!text) return true;

  const parts = DEGREES_MINUTES_SECONDS.exec(text);
  if (parts) {
    const latitude = signed(latitudeOf(parts[1]), parts[2]);
    const longitude = signed(longitudeOf(parts[3]), parts[4]);
    if (!isNaN(latitude + longitude)) return { latitude, longitude };
  }
  const pair = DECIMAL_PAIR.exec(text);
  if (pair) return { latitude: Number(pair[1]), longitude: Number(pair[2]) };

  const lettered = DECIMAL_WITH_LETTERS.exec(text);
  if (lettered) return { latitude: signed(Number(lettered[1]), lettered[2]), longitude: signed(Number(lettered[3]), lettered[4]) };
  return false;
};
