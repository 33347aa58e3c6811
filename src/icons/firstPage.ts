// Drawings that the first page shows: it comes without all the others. The tables that they belong to take them from here.
import { QM_GREEN } from '../core/colors';
import * as glyphs from './firstGlyphs';
import { letters } from './letters';
import { cog, disc, frame, plus, star, wasteBin } from './shapes';
import { box, fill, icon, indentedMarkup, markup, paint, path, place, single, size, solid, stroke, uri, uriOwnLine } from './svg';

/**
 * Glyphs come from firstGlyphs here, because importing the larger set would load it with the first
 * page. files.ts imports from this module, so an import the other way would close a circle.
 */
export const backArrow = single(uriOwnLine, 26.41, 25.18, glyphs.arrowLeftThick, QM_GREEN);
export const cancelIcon = single(uri, 33.75, 33.75, glyphs.closeThick, '#ffffff');
export const clearTextIcon = single(uriOwnLine, 32.46, 17.75, glyphs.backspaceOutline, '#ff0019');
/**
 * The radius of 12.8 plus half the stroke of 2 makes 13.8, which just fits the 14 from centre to
 * side.
 */
export const cogIcon = icon(uri, box(28, 28), [''], (colour) => paint('#000', colour, 2, path(cog(14, 14, 12.8)), path(disc(14, 14, 4.2))));
export const confirmIcon = single(uri, 44.7, 33.75, glyphs.checkBold, '#ffffff');
export const filterIcon = single(uriOwnLine, 36, 30, glyphs.filter, QM_GREEN);
/**
 * Disc and plus are joined into one path; as two shapes in one colour the plus could not be seen.
 */
export const newIcon = solid(uri, box(36.17, 36.17), path(disc(18.085, 18.085, 18.085) + plus(18.085, 18.085, 21, 5)), '');
/**
 * The letter spans about 8.5 to 18.8, which leaves room for the cursor that starts at 27.
 */
export const notesIcon = icon(
  uriOwnLine,
  box(44.66, 37.1),
  [],
  () =>
    fill('#45ff00', path(frame(0.5, 3.5, 43.6, 30, 3, 3)), place(glyphs.cursorText, 12, 18, 27, 9.5)) +
    stroke('#ffffff', 3.2, letters('A', 8.5, 11, 15)),
);
export const properties = single(markup, 24, 24, glyphs.information, QM_GREEN);
/**
 * The glyph keeps its large units, and the canvas scales them down to 60 by 60.
 */
export const qrCodeIcon = solid(indentedMarkup, `${box(433.94, 411.92)} ${size(60, 60)}`, place(glyphs.qrcode, 433.94, 411.92), '#fff');
export const searchIcon = single(uri, 512, 512, glyphs.magnify, '#00cfff');
export const starIcon = solid(indentedMarkup, box(35, 34), path(star(17.5, 18.6, 18.2)), '#ffffff');
export const trashIcon = solid(uriOwnLine, box(25.14, 33.37), path(wasteBin), '#ff0019');
