/**
 * A browser's layout grows with the square of how often a text changes its direction: one long message could hold up everybody who sees
 * it. So much is laid out at once.
 */
const LONGEST = 10_000;

/** What of somebody's text is shown where it is only read. */
export const readable = (text: string) => (text.length > LONGEST ? `${text.slice(0, LONGEST)}…` : text);

/** No line shows more of a name. Many differ only at their end. */
const LINE = 250;
export const inOneLine = (name: string) => (name.length > 2 * LINE ? `${name.slice(0, LINE)}…${name.slice(-LINE)}` : name);
