/*
 * Gathers the icons for files and for what is done with them in FileIcons: the document icons are
 * spread in, and folders, media, copying, moving and swiping are added. Shapes that several icons
 * share, such as the closed folder and the pair of copied sheets, are built once as SVG text
 * without colour, and each icon fills or strokes them in its own. trashIcon is taken ready-made
 * from the first page's module, so both places show the same drawing.
 */
import { BLACK, QM_GREEN } from '../core/colors';
import { trashIcon } from './firstPage';
import { documentIcons } from './documents';
import * as glyphs from './glyphs';
import { letters } from './letters';
import { block, disc, fold, folder, frame, person, pin, sheet } from './shapes';
import {
  box,
  fill,
  flagged,
  icon,
  indentedMarkup,
  markup,
  mirror,
  move,
  paint,
  path,
  place,
  single,
  size,
  solid,
  stroke,
  uri,
  uriOwnLine,
} from './svg';

const PAPER = '#fcdfb1';

/**
 * The folder's outline has one fixed size, so this box belongs to it and serves all four folder
 * icons. Whatever is placed on a folder is measured in these units, not in the 28 by 24 pixels
 * that some of them are shown at.
 */
const folderBox = box(44.91, 33.55);
const closedFolder = path(folder);

// A globe whose middle is a band with "www" cut out
const world = path(
  'M2.9 17A23.5 23.5 0 0 1 47.1 17M2.9 33A23.5 23.5 0 0 0 47.1 33M25 1.5V17M25 33v15.5M14.7 17C15.5 8 19.5 1.5 25 1.5S34.5 8 35.3 17M14.7 33C15.5 42 19.5 48.5 25 48.5S34.5 42 35.3 33',
);
/**
 * Band and letters have to stay in one path: as separate shapes in the same colour the letters
 * would vanish into the band. Each letter is 13.6 wide, so they cover 3 to 16.6, 18.2 to 31.8 and
 * 33.4 to 47, leaving 3 free at both ends. The capital H is an absolute position and therefore
 * needs x added. The globe's lines stop at 17 and 33, one unit inside the band, so no gap shows.
 */
const www = path(
  block(0, 16, 50, 18, 3) +
    [3, 18.2, 33.4]
      .map((x) => `M${x} 20.3h2.7l1.5 5.4 1.7-5.4h1.8l1.7 5.4 1.5-5.4h2.7l-2.9 9.5h-2.5l-1.4-4.8-1.4 4.8H${x + 2.9}z`)
      .join(''),
);

// An outlined sheet in front of another one, which shows at its lower left: 39.31 by 43.09
const front = move('translate(11 0)', path(sheet(28.3, 33.5, 1.4)), path(fold(28.3, 1.4)));
/**
 * The outline is left open where the front sheet lies. These icons are only stroked, so a closed
 * one would show through the front sheet. It breaks off at x = 6.5 above and at y = 37.6 on the
 * right, short of the front sheet, which starts at x = 11 and ends at y = 33.5.
 */
const back = path('M6.5 9H4a2.6 2.6 0 0 0-2.6 2.6v27.5A2.6 2.6 0 0 0 4 41.7h20a2.6 2.6 0 0 0 2.6-2.6v-1.5');
const copies = front + back;
/**
 * The drawing fills this box only with a stroke of 2.8: the back sheet's lowest line is at 41.7,
 * and half the stroke brings it to 43.1. copyLocation shrinks all of it by .483, which gives 18.99
 * by 20.81 for its box of 19 by 21.
 */
const copyBox = box(39.31, 43.09);
/**
 * Dashes from x = 5.5 to 8, in the strip of the back sheet that the front one leaves free.
 */
const rows = path([14, 19, 24, 29, 34].map((y) => `M5.5 ${y}h2.5`).join(''));

const arrowLeft = path('M1.5 8.5l6.2-6.2 1.4 1.4-3.8 3.8H17v2H5.3l3.8 3.8-1.4 1.4z');
/**
 * 52.54 is the width of the canvas in swiping, so the right arrow keeps the same distance from its
 * side as the left one. A change of that width has to be made in both places.
 */
const arrows = arrowLeft + mirror(52.54, arrowLeft);

/**
 * The colours are the hand's inside, its edge and the arrows, in that order. The arrows end at y =
 * 14.7 and the hand starts at 16, so neither covers the other.
 */
const swiping = icon(
  indentedMarkup,
  box(52.54, 66.71),
  ['', '', ''],
  (inside, edge, arrow) => paint(arrow, arrow, 1, arrows) + paint(inside, edge, 0.4, place(glyphs.cursorPointer, 42, 50, 5, 16)),
);

/**
 * The spread comes first, so an entry below with the same name as a document icon would replace it
 * silently. The names video and videos are different icons.
 */
export const FileIcons = {
  ...documentIcons,

  folder: flagged(solid(uri, `${folderBox} ${size('28px', '24px')}`, closedFolder, '#fad27d')),
  inbox: flagged(single(uri, 44.99, 33.76, glyphs.inboxArrowDown, QM_GREEN)),
  recycleBin: flagged(single(uri, 35.63, 33.71, glyphs.recycle, QM_GREEN)),
  gmsFolder: icon(
    markup,
    folderBox,
    ['#fad27d', '#fff'],
    (colour, inner) =>
      fill(colour, closedFolder) + fill('#000', path(block(5.5, 10.5, 34, 17, 3.5))) + stroke(inner, 2.6, letters('GMS', 9, 14, 10)),
  ),
  snapshotsFolder: icon(
    markup,
    folderBox,
    ['#fad27d', '#000'],
    (colour, inner) => fill(colour, closedFolder) + fill(inner, place(glyphs.camera, 25, 21, 10, 8.5)),
  ),
  sharedFolder: icon(
    indentedMarkup,
    `${folderBox} ${size('28px', '24px')}`,
    ['#00cfff'],
    (colour) => fill(colour, closedFolder) + fill('#fff', place(glyphs.shareVariant, 21, 21, 12, 8.5)),
  ),
  filesIcon: icon(uri, box(32.64, 40.09), [PAPER], (colour) =>
    stroke(
      colour,
      2.4,
      move(
        'translate(0 7.5)',
        path(sheet(24.5, 32.5, 1.2)),
        path(fold(24.5, 1.2)),
        path('M5.5 12.5h6M5.5 16.5h13M5.5 20.5h13M5.5 24.5h13M5.5 28h13'),
      ),
      path('M8 4.5V3.7a2.5 2.5 0 0 1 2.5-2.5h13.5l7.4 7.6v21.2a2.5 2.5 0 0 1-2.5 2.5h-1'),
    ),
  ),

  webcam: flagged(
    icon(uri, `${box(32, 32)} ${size(32, 32)}`, [QM_GREEN, BLACK], (colour, edge) =>
      paint(colour, edge, 0.5, place(glyphs.cctv, 30, 30, 1, 1)),
    ),
  ),
  webpage: flagged(
    icon(uri, `${box(50, 50)} ${size('36px', '36px')}`, ['#1a8fdd'], (colour) => stroke(colour, 3, world) + fill(colour, www)),
  ),

  photos: solid(
    uri,
    size(31, 25),
    path(frame(0, 0, 31, 25, 2.4, 3)) + path(disc(15.5, 8, 2.5)) + path('M3.5 21.5l6.5-10 5 7 5.5-8.5 7 11.5z'),
    '#fff',
  ),
  videos: solid(
    indentedMarkup,
    size(31, 22),
    path(
      block(0, 0, 31, 22, 2.5) +
        [3, 8.4, 13.8, 19.2, 24.6].map((x) => block(x, 1.8, 3.4, 3) + block(x, 17.2, 3.4, 3)).join('') +
        'M12 6.5l8.5 4.5-8.5 4.5z',
    ),
    '#fff',
  ),

  edit: solid(markup, `${box(16, 16)} ${size('16px', '16px')}`, place(glyphs.pencil, 16, 16), '#1a8fdd'),
  copyIcon: icon(indentedMarkup, copyBox, [PAPER], (colour) => stroke(colour, 2.8, copies)),
  copyLocation: icon(indentedMarkup, box(19, 21), [], () =>
    move('scale(.483)', stroke(PAPER, 2.8, copies), fill('#fa9f1b', path(pin(24.5, 10.5, 1.2)))),
  ),
  copyToGroupIcon: icon(
    uri,
    copyBox,
    [PAPER],
    (colour) => stroke(colour, 2.8, copies, rows) + fill(colour, place(glyphs.accountMultiple, 19, 18, 15.5, 12)),
  ),
  copyToUserIcon: icon(
    uri,
    copyBox,
    [PAPER, 'none'],
    (colour, inside) => stroke(colour, 2.8, copies) + paint(inside, PAPER, 2.8, rows) + fill(colour, path(person(25, 12.5, 1))),
  ),
  moveFileIcon: icon(uri, box(40.59, 40.73), [PAPER], (colour) =>
    stroke(
      colour,
      2.8,
      path('M1.5 6V3a1.5 1.5 0 0 1 1.5-1.5h2M10 1.5h4M19 1.5h2.5M1.5 11v4M1.5 20v4M1.5 29v2a1.5 1.5 0 0 0 1.5 1.5h2M10 32.5h3M22 6.5v1'),
      path('M17 18.5V14a2 2 0 0 1 2-2h10.5l9.6 9.6v15.6a2 2 0 0 1-2 2H19a2 2 0 0 1-2-2v-2M29.5 12v9.6h9.6'),
      path('M8 10.5c0 10 5 16.5 20 16.5M22.5 21l6 6-6 6'),
    ),
  ),
  recycleIcon: single(uriOwnLine, 35.63, 33.71, glyphs.recycle, '#ffffff'),
  trashIcon,
  downloadIcon: single(indentedMarkup, 38.88, 37.68, glyphs.trayArrowDown, '#00ff67'),
  popupIcon: icon(indentedMarkup, `${box(25, 45)} width="14" fill="none"`, [''], (colour) =>
    paint(
      'none',
      colour,
      3,
      path('M11 10H4.5A2.5 2.5 0 0 0 2 12.5v28A2.5 2.5 0 0 0 4.5 43h14a2.5 2.5 0 0 0 2.5-2.5V24M10 22L22.5 9.5M13.5 8.5h10v10'),
    ),
  ),

  // Calling it without an argument gives the active state, with a green hand and arrows. The
  // inactive hand has no fill, so the background shows through its grey outline.
  swipeFinger: (active: boolean = true) => (active ? swiping('#4bff00', '#000', '#4bff00') : swiping('none', '#b9b9b9', '#b9b9b9')),
};
