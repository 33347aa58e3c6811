/*
 * Guesses a bookmark's kind from its address, first by how it starts and then by what its query
 * contains.
 */
import { BookmarkType } from '../data/files/objectTypes';

const SERVICES: [start: string, kind: string][] = [
  ['https://calendar.google.com/calendar/', BookmarkType.GOOGLE_CALENDAR],
  ['https://docs.google.com/document/', BookmarkType.GOOGLE_DOCS],
  ['https://docs.google.com/forms/', BookmarkType.GOOGLE_FORMS],
  ['https://docs.google.com/spreadsheets/', BookmarkType.GOOGLE_SHEETS],
  ['https://docs.google.com/presentation/', BookmarkType.GOOGLE_SLIDES],
  ['https://meet.google.com/', BookmarkType.GOOGLE_MEET],
];

const DOCUMENTS: [part: string, kind: string][] = [
  ['.ms/w/', BookmarkType.MS_WORD],
  ['.ms/x/', BookmarkType.MS_EXCEL],
  ['.ms/p/', BookmarkType.MS_PPT],
];

/** What kind of page an address leads to, as far as the address tells. */
export const guessType = (address: string): string => {
  try {
    // Parsing lowers the case of scheme and host and gives a bare host its closing slash, which
    // the starts in SERVICES need. Text that is no address throws and ends as DEFAULT.
    const { href, search } = new URL(address);
    const service = SERVICES.find(([start]) => href.startsWith(start)) ?? DOCUMENTS.find(([part]) => search.includes(part));
    return service?.[1] ?? BookmarkType.DEFAULT;
  } catch {
    return BookmarkType.DEFAULT;
  }
};
