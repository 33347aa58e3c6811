/*
 * Pins guessType to the parsed address: case is ignored in the host but counts in the path, and
 * document parts count only in the query.
 */
import { guessType } from './linkKinds';

test.each([
  ['https://docs.google.com/spreadsheets/d/1', 'google_sheets'],
  ['HTTPS://Docs.Google.com/document/d/1', 'google_docs'],
  ['https://docs.google.com/Document/d/1', 'bookmark'],
  ['https://meet.google.com', 'google_meets'],
  ['https://files.test/?to=https://1drv.ms/x/s', 'ms_excel'],
  ['https://files.test/1drv.ms/x/s', 'bookmark'],
  ['no address', 'bookmark'],
])('%s is a %s', (address, kind) => expect(guessType(address)).toBe(kind));
