/*
 * Builds the icons for many kinds of file as SVG text and gathers them in documentIcons. Shared
 * outlines and letters are worked out once, when the module loads, and the entries lay colours and
 * small drawings over them. onSheet, service and office are the frames that a drawing is set into.
 * Entries that take colours and a flag call an icon built above them and hand its result to
 * encodeColours; drawings such as pdf, whose colours are settled here, go through fixed. Later
 * pieces cover earlier ones, so the order of the joined strings is part of each drawing.
 */
import * as glyphs from './glyphs';
import { letters } from './letters';
import { block, disc, fold, pin, polygon, sheet, solidPin } from './shapes';
import {
  box,
  DATA_URI,
  encodeColours,
  type EncodeFlag,
  fill,
  flagged,
  form,
  type Form,
  icon,
  markup,
  move,
  paint,
  path,
  place,
  size,
  stroke,
  uri,
  uriAtMargin,
  uriOwnLine,
  uriUnindented,
} from './svg';

/** An icon with colours of its own. */
const fixed = (wrap: Form, canvas: string, draw: () => string) => flagged(icon(wrap, canvas, [], draw));

const INK = '#333339';

// The sheet that most kinds of file are drawn on
const sheetBox = box(28.98, 38.07);
/**
 * The box is narrower in proportion than 35 by 40. By SVG's default fitting the height decides, 40
 * / 38.07 = 1.0507, so the sheet shows about 30.45 wide and the spare 4.55 is split between its
 * two sides. rapidSOS uses the same 1.0507 to bring the outline up to a box 40 high.
 */
const fileBox = `${sheetBox} ${size('35px', '40px')}`;
/**
 * The 0.8 is half of the 1.6 stroke that onSheet lays along this shape. SVG centres a stroke on
 * its path, so the two numbers have to change together; outline keeps the same pair as 1.1 and
 * 2.2.
 */
const face = path(sheet(28.98, 38.07, 0.8));
const edge = face + path(fold(28.98, 0.8));
/**
 * The paper is filled first and the edge stroked last, so a drawing covers the paper but stays
 * under the border and the fold line.
 */
const onSheet = (colour: string, ink: string, ...drawings: string[]) => fill(colour, face) + drawings.join('') + stroke(ink, 1.6, edge);
const outline = (colour: string) => stroke(colour, 2.2, path(sheet(28.98, 38.07, 1.1))) + fill(colour, path(fold(28.98)));

/**
 * At height 8 the letters are scaled by 8 / 14 and so step 13.5 * 0.571 = 7.7 to the right: G
 * starts at 4.3, M at 12.0 and S at 19.7, which ends near 24.8 on a sheet 28.98 wide. The colour
 * is left to the icons that stroke it.
 */
const gms = letters('GMS', 4.3, 19, 8);

// A pen that lies with its tip at the lower left
const tilted = (data: string) => move('translate(4.2 34.4) rotate(-33)', path(data));

/**
 * The short lines beside the large block and the three rows below it all end at x = 24.5 (17.5 + 7
 * and 9 + 15.5), which keeps the right margin straight. The last row ends at 32.1 + 2.6 = 34.7,
 * inside the sheet.
 */
const report = path(
  block(4.5, 5, 11.5, 2.4) +
    block(4.5, 11.5, 10, 8.5) +
    block(17.5, 13, 7, 2.6) +
    block(17.5, 17.4, 7, 2.6) +
    [23.5, 27.8, 32.1].map((y) => block(4.5, y, 2.6) + block(9, y, 15.5, 2.6)).join(''),
);

const playSign = polygon([[8.5, 14], [22, 22.5], [8.5, 31]], 1.5); // prettier-ignore

const loop = 'M0 0C-7-12 7-12 0 0z';
/**
 * SVG applies the rightmost transform first: each loop turns about its own starting point and is
 * then moved to (12.5, 17). With the two swapped, the loops would swing round the corner of the
 * canvas instead of meeting in one point.
 */
const ribbon = [0, 120, 240].map((angle) => move(`translate(12.5 17) rotate(${angle})`, path(loop))).join('');

/**
 * The three colours must come in the order sheet, corner, shadow, although the shadow is painted
 * before the corner. Their type is a plain string[], so the compiler checks neither the count nor
 * the order.
 */
const service = (width: number, height: number, [colour, corner, shadow]: string[], draw: () => string) => {
  // The shadow starts where the folded corner ends. For a width of 31.4 this gives x = 20.1 and y
  // = 11.3, and the triangle runs from there to (31.4, 11.3) and (31.4, 22.6). As 0.64 + 0.36 = 1,
  // its two straight sides are equally long and the slope is 45 degrees.
  const [x, y] = [width * 0.64, width * 0.36];
  const parts = [sheet(width, height), `M${x} ${y}H${width}V${2 * y}z`, fold(width)].map(path);
  return fixed(
    uriAtMargin,
    `${box(width, height)} ${size('35px', '40px')}`,
    () => fill(colour, parts[0]) + fill(shadow, parts[1]) + fill(corner, parts[2]) + stroke('#fff', 3, letters('G', 4.6, 4.6, 11)) + draw(),
  );
};

const officeSheet = path(sheet(31, 40));
/**
 * The tile goes over the drawing, which may reach under it: the upper cells of msExcel start at y
 * = 17, while the tile ends at 20. W starts further left because it is 13 units wide against 9 for
 * X; at 9 / 14 that is 8.4 against 5.8, so both sit near the tile's middle at x = 10.
 */
const office = (letter: string, tile: string, draw: () => string) =>
  fixed(
    uriOwnLine,
    `${box(31, 40)} ${size(31, 40)}`,
    () =>
      fill('#fff', officeSheet) +
      draw() +
      fill(tile, path(block(2, 4, 16, 16, 2.5))) +
      stroke('#FFF', 3.4, letters(letter, letter === 'W' ? 5.2 : 6.9, 7.5, 9)),
  );

/**
 * onSheet serves as the draw function itself and gets just the two colours, so no drawing comes
 * between paper and edge.
 */
const file = icon(uri, fileBox, ['#ffffff', INK], onSheet);
const sitrep = icon(uri, fileBox, ['#fff', INK], (colour, ink) => onSheet(colour, ink, fill(ink, report)));
/**
 * Only the paper can change its colour here; the edge stays INK and the sign red. audio works the
 * same way.
 */
const video = icon(uri, fileBox, ['#ffffff'], (colour) => onSheet(colour, INK, fill('#ff0000', path(playSign))));
const audio = icon(uri, fileBox, ['#ffffff'], (colour) => onSheet(colour, INK, fill('#ff0000', place(glyphs.volumeHigh, 19, 19, 5, 13.5))));
/**
 * One ink colours both the letters and the edge.
 */
const gmsFileMap = icon(uriUnindented, fileBox, ['#ffffff', INK], (colour, ink) => onSheet(colour, ink, stroke(ink, 2.6, gms)));

export const documentIcons = {
  // The flag stands second and the edge colour third, unlike in sitrep and gmsFileMap, where both
  // colours come before the flag. Swapping them at a call would mix up a colour and a flag.
  file: (colour?: string, flag?: EncodeFlag, inner?: string) => encodeColours(flag, file(colour, inner)),
  pendingFile: fixed(uri, fileBox, () => onSheet('rgba(255, 255, 255, 0.5)', INK)),
  image: fixed(
    uri,
    fileBox,
    () =>
      onSheet(
        '#ffffff',
        INK,
        stroke('#00bdff', 2, path('M16 21c.5-6-2.5-10.5-9.5-11.5M10.5 5.8L6.3 9.4l3.7 4.2')),
        stroke('#ff20ff', 2, path('M19.8 13l4.6 4.6M24.4 13l-4.6 4.6')),
      ) +
      fill(INK, tilted('M0 0l5.5-3.5H23v7H5.5z')) +
      fill('#fac802', tilted('M6.5-2h15v4h-15z')),
  ),
  sitrep: (colour?: string, ink?: string, flag?: EncodeFlag) => encodeColours(flag, sitrep(colour, ink)),
  video: (colour?: string, flag?: EncodeFlag) => encodeColours(flag, video(colour)),
  audio: (colour?: string, flag?: EncodeFlag) => encodeColours(flag, audio(colour)),
  teamList: fixed(uriOwnLine, `${box(285.66, 375)} ${size('35px', '40px')}`, () =>
    move('scale(9.85)', outline('lime'), fill('lime', place(glyphs.accountGroup, 21, 14, 4, 17))),
  ),
  pdf: fixed(
    uriOwnLine,
    fileBox,
    () =>
      fill('#fff', face) + stroke('#f42402', 1.8, ribbon) + stroke('#f42402', 3, letters('PDF', 5, 25.5, 7)) + stroke('#f42402', 1.6, edge),
  ),
  rapidSOS: icon(uriOwnLine, `${box(30.47, 40)} ${size(35, 40)}`, [], () =>
    move(
      'scale(1.0507)',
      outline('#fff'),
      fill('#29a8df', path(solidPin(13.5, 12.5, 1.25))),
      fill('#ea2427', path(disc(13.5, 18.75, 2.8))),
    ),
  ),
  msExcel: office(
    'X',
    '#047c10',
    () =>
      fill('#185C37', path(block(4, 17, 11.3, 6))) +
      fill('#21A366', path(block(4, 23.7, 11.3, 6))) +
      fill('#33C481', path(block(16, 17, 11.3, 6))) +
      fill('#107C41', path(block(16, 23.7, 11.3, 6))) +
      fill('#21a366', path(block(4, 30.4, 23.3, 6))),
  ),
  msPpt: office(
    'P',
    '#B62F14',
    () =>
      fill('#ED6C47', path('M16.5 25.5V15a10.5 10.5 0 0 0-10.5 10.5z')) +
      fill('#FF8F6B', path('M16.5 25.5V15A10.5 10.5 0 0 1 27 25.5z')) +
      fill('#D35230', path('M6 25.5h21a10.5 10.5 0 0 1-21 0z')),
  ),
  msWord: office('W', '#185ABD', () =>
    ['#41A5EE', '#2B7CD3', '#185ABD', '#103F91'].map((colour, n) => fill(colour, path(block(4, 16.5 + 5 * n, 23, 5)))).join(''),
  ),
  gmsFile: icon(
    markup,
    sheetBox,
    ['#fff'],
    (colour) =>
      fill(
        colour,
        path('M2.5 0h14.3v12.2h12.18v23.37a2.5 2.5 0 0 1-2.5 2.5H2.5a2.5 2.5 0 0 1-2.5-2.5V2.5A2.5 2.5 0 0 1 2.5 0z'),
        path(fold(28.98)),
      ) +
      fill('#000', path(block(1.8, 16, 25.4, 14, 3))) +
      stroke(colour, 2.6, gms),
  ),
  gmsFileAlt: icon(markup, sheetBox, ['#fff'], (colour) => outline(colour) + stroke(colour, 2.6, gms)),
  gmsFileMap: (colour?: string, ink?: string, flag?: EncodeFlag) => encodeColours(flag, gmsFileMap(colour, ink)),
  featureLayer: fixed(
    form(`\n${DATA_URI}`, ''),
    `${box(30, 40)} ${size(30, 40)}`,
    () =>
      paint('#312f3c', '#f6d571', 1.6, path(sheet(30, 40, 0.8))) +
      stroke('#f6d571', 1.6, path(fold(30, 0.8))) +
      stroke('lime', 1.8, path(disc(21.5, 17, 3.4))) +
      stroke('#f0f', 1.8, path('M5.5 21l5.5 5.5M11 21l-5.5 5.5')) +
      stroke('#14c2ff', 1.8, path('M4.5 35c1-4.5 4-4.5 5 -1.5s3.5 3 5-1.5')) +
      paint('#14c2ff', '#14c2ff', 0.5, path('M12.5 31.8l3.4-3.2 1 4.4z')) +
      fill('#fa9f1b', path(pin(9, 5, 0.85)), path(pin(22, 24, 0.85))),
  ),

  googleCalendar: fixed(
    uriAtMargin,
    `${box(35, 35)} ${size('35px', '40px')}`,
    () =>
      fill('#5087ed', path('M2.5 0H28v28H0V2.5A2.5 2.5 0 0 1 2.5 0z')) +
      fill('#fff', path(block(7, 7, 21))) +
      fill('#2f69cb', path('M28 0h4.5A2.5 2.5 0 0 1 35 2.5V7h-7z')) +
      fill('#3d7e41', path('M0 28h7v7H2.5A2.5 2.5 0 0 1 0 32.5z')) +
      fill('#d95140', path('M28 28h7l-7 7z')) +
      fill('#f2bd42', path(block(28, 7, 7, 21))) +
      fill('#58a55d', path(block(7, 28, 21, 7))) +
      stroke('#5087ed', 3.2, letters('G', 12.7, 11, 13)),
  ),
  googleDocs: service(31.4, 40.37, ['#0067f3', '#96beff', '#0052c3'], () =>
    fill('#fff', path(block(5, 22, 21.4, 2.4) + block(5, 27.5, 21.4, 2.4) + block(5, 33, 14, 2.4))),
  ),
  googleForms: service(31.45, 40.34, ['#7256bc', '#baa8da', '#654bb4'], () =>
    fill('#fff', path([23, 28.5, 34].map((y) => disc(6.7, y, 1.8) + block(11, y - 1.2, 15.4, 2.4)).join(''))),
  ),
  googleSheets: service(31.32, 40.13, ['#00a54d', '#51d1a2', '#007332'], () =>
    stroke('#fff', 2, path(block(6, 21, 19.3, 14) + 'M6 28h19.3M15.6 21v14')),
  ),
  googleSlides: service(34.97, 40, ['#ffb300', '#ffe037', '#de9a00'], () => paint('#ffb300', '#fff', 2, path(block(6, 22, 23, 13, 0.7)))),
  googleMeet: fixed(
    uriAtMargin,
    `${box(35, 25)} ${size('35px', '40px')}`,
    () =>
      fill('#34a753', path('M0 6h26v16.5a2.5 2.5 0 0 1-2.5 2.5H0z'), path('M26 9.5L33 3.6c.8-.7 2-.2 2 .9v16c0 1.1-1.2 1.6-2 .9l-7-5.9z')) +
      fill('#fbbc05', path('M6 0h17.5A2.5 2.5 0 0 1 26 2.5V6H6z')) +
      fill('#ea4336', path('M6 0v6H0z')) +
      fill('#4285f4', path(block(0, 6, 6, 13))) +
      fill('#1867d2', path('M0 19h6v6H2.5A2.5 2.5 0 0 1 0 22.5z')) +
      fill('#3c7d40', path('M26 9.5l4.5-3.8v13.6L26 15.5z')) +
      fill('#fff', path(block(6, 6, 14, 13))) +
      stroke('#34a753', 3.2, letters('G', 9.5, 8, 9)),
  ),
};
