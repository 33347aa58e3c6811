// The web pages use these too, so nothing here leads to the rest of the app.

/** 1 is A, 26 is Z, 27 is AA, as the columns of a table are counted. */
export const getAlphabetLetter = (n: number) => {
  let letters = '';
  for (; n > 0; n = Math.floor((n - 1) / 26)) letters = String.fromCharCode(65 + ((n - 1) % 26)) + letters;
  return letters || undefined;
};

/** By the digits that people read: a double that falls just short of a half counts as one. */
export const round = (value: number, decimals: number) => {
  const factor = 10 ** decimals;
  return Math.round(Number((value * factor).toPrecision(15))) / factor;
};

/** Before the next try: twice as long each time, up to so many seconds. */
export const pauseAfter = (tries: number, longest = 30) => 1000 * Math.min(longest, 2 ** (tries - 1));

/** Servers write numbers as texts, too. Null for what is none. */
export const numberFrom = (value: unknown) => {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : null;
};
