/** What Lato draws. Of the Greek letters it has only one, which would stand out in the middle of words. */
export const LATO_LETTERS = 'U+0-36F, U+1E00-10FFFF';
