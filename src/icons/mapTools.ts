/*
 * Collects the SVG pictures of the map's tools in one object, most of them drawn by callbacks that
 * receive colours and return markup. Shapes that several icons share, or that are long, are built
 * once above the object. Some constants hold finished path elements and others bare path data:
 * bare data can be joined into a larger outline but has to go through path before it is coloured.
 * Within a picture, later pieces cover earlier ones, so the order of the joined strings is part of
 * the drawing.
 */
import { PRESENCE_UNAVAILABLE, QM_GREEN, QM_LIGHT_GREEN } from '../core/colors';
import { searchIcon } from './firstPage';
import * as glyphs from './glyphs';
import { lineSamples } from './lineSamples';
import { block, disc, frame, globe, pin, plus, person, ring, solidPin, trackLog } from './shapes';
import {
  box,
  DATA_URI,
  encodeColours,
  type EncodeFlag,
  fill,
  form,
  icon,
  indentedMarkup,
  move,
  paint,
  path,
  place,
  single,
  size,
  solid,
  stroke,
  svg,
  uri,
  uriAtMargin,
} from './svg';

const ORANGE = '#fa9f1b';
const CYAN = '#00cfff';
const RED = '#ff0019';

/** Two bars across each other, with a black edge that separates them from what they cross out. */
const crossed = (colour: string, x: number, y: number, reach: number, width: number) => {
  // Starts at the upper left, draws down to the lower right, jumps straight up and draws down to
  // the lower left. With x 10.44, y 9.5 and reach 5 the bars run from 5.44, 4.5 to 15.44, 14.5 and
  // from 15.44, 4.5 to 5.44, 14.5.
  const bars = path(`M${x - reach} ${y - reach}l${2 * reach} ${2 * reach}m0 ${-2 * reach}l${-2 * reach} ${2 * reach}`);
  // The black bars must come first, or they would hide the coloured ones. For width 3 they are 5.1
  // wide, which leaves a black rim of 1.05 on both sides.
  return stroke('#000', width * 1.7, bars) + stroke(colour, width, bars);
};

// The ring in which a pin stands on the ground
const ground = path('M6.5 27.8C3.3 28.4 1.2 29.7 1.2 31.2c0 2.2 4.4 3.7 10 3.7s10-1.5 10-3.7c0-1.5-2.1-2.8-5.3-3.4');
/**
 * The solid form of the pin in locationMarkerIcon, at the same place and scale, so both fit the
 * same ground. clearMyLocationIcon shrinks the pair by .932, which brings the width of 22.4 down
 * to its own 20.88.
 */
const standing = solidPin(11.2, 0, 1.9);

/**
 * Half the cells of a board of 30 by 30: six rows of three squares with edge 5, where odd rows
 * start one cell further right. For n = 4 the row is 1 and the square lies at x = (2 + 1) * 5 =
 * 15, y = 5. The gaps show the base that transparentSwatchIcon paints beneath.
 */
const checkers = Array.from({ length: 18 }, (_, n) => {
  const row = Math.floor(n / 3);
  return block(((n % 3) * 2 + (row % 2)) * 5, row * 5, 5);
}).join('');

// A map that lies on the ground, with a river through it and islands that some callers colour
const flatMap = path(
  'M10.2 18h32.2a1.2 1.2 0 0 1 1.1 1.7l-7.5 17.5a1.4 1.4 0 0 1-1.3.85H1.5a1.2 1.2 0 0 1-1.1-1.7l8.5-17.5a1.4 1.4 0 0 1 1.3-.85z' +
    'M15 18c-1.5 4.5 3 6 1.5 10s-6.5 5-7 10h4.2c.5-4 5.3-5 6.6-9s-2.8-6-1.5-11z',
);
/**
 * Unseen by default, as both icons that use it colour it 'none'. The place of that colour differs:
 * it is the fourth argument of hideOnMapIcon but the second of showOnMapIcon.
 */
const flatIslands = path(disc(12, 25, 1) + disc(25, 33, 1.2));

/**
 * The circle runs from the right over the top and round to the bottom, leaving the lower right
 * quarter open. lookupCoordinatesIcon puts its magnifier there, from 23.5 onwards, so the lines
 * must end before it.
 */
const globeBehind = path(
  'M34 18.5A16 16 0 1 0 18.5 34M18 2v26.5M2 18h26.5M18 2a8 16 0 0 0 0 32M18 2a8 16 0 0 1 8 16M4.15 10h27.7M4.15 26h14.5',
);
/**
 * Stays bare path data because goToHomeIcon appends the outline of a door to it within one path;
 * as a path of its own in the same colour, the door would not show.
 */
const house = 'M19.27 0l19.28 17.6h-5.2V35a2.1 2.1 0 0 1-2.1 2.1H7.3A2.1 2.1 0 0 1 5.2 35V17.6H0z';

// The world, with room at its upper right
const land =
  'M1 12.5L4.5 8l8-1.5 4.5 1.5-1 4-2.5 1-1.5 4-3 2 2 3.5-1.5.5-4-4.5-2-5z' +
  'M10.5 24l4.5 1 3 3-1.5 4-2.5 6-2 .5-.5-6.5-2-4.5z' +
  'M19.5 14a11.7 11.7 0 0 0 19.7 2.5v5l-3 4-2.5-1-2.5 4-2.5-3.5-3.5-.5-3-3-3-.5z' +
  'M18.8 22.5l5 1.5 3 3-1.5 4.5-2.5 6-2 0-.5-5.5-3-4.5z' +
  'M32 32l4.5-1.5 2.5 4-3 2.5-4-1.5z';
const islands = disc(30, 32.5, 1) + disc(6, 27, 1) + disc(20, 5, 1.5);

/**
 * Lies 1.5 inside the box of 38.79 by 22.65. The line of 3 that the icons draw it with reaches out
 * by that 1.5 and just fills the box, so a wider line would be cut off.
 */
const eyelids = path('M1.5 11.325C6 4.8 12 1.5 19.395 1.5S32.8 4.8 37.29 11.325C32.8 17.85 26.8 21.15 19.395 21.15S6 17.85 1.5 11.325z');
/**
 * hideLabels paints this first, then the cross, then the eyelids, so the cross covers the pupil
 * but passes beneath the lids.
 */
const pupil = path(disc(19.395, 11.325, 5.5));
const tag = path('M9.5 12.135h.1M11.5 1.5h28.17a2.5 2.5 0 0 1 2.5 2.5v16.27a2.5 2.5 0 0 1-2.5 2.5H11.5L1.8 13.2a1.5 1.5 0 0 1 0-2.1z');

/**
 * The body starts at 7, below the lid that ends at 5, and runs down by 22.2 and 2.05 to 31.25, the
 * full height of the box.
 */
const bin = path(block(1, 0, 37.38, 5, 1.5) + 'M4.5 7h30.38l-3.4 22.2a2.4 2.4 0 0 1-2.4 2.05H10.3a2.4 2.4 0 0 1-2.4-2.05z');
const recycle = (colour: string) => single(uri, 39.04, 36.94, glyphs.recycle, colour);
/**
 * The colour given here is just the default for the sign, which is the second argument of the
 * finished icon; the first one recolours the bin.
 */
const recycleOnBin = (colour: string) =>
  icon(
    uri,
    box(39.38, 31.25),
    ['#b4b5b4', colour],
    (outside, sign) => fill(outside, bin) + fill(sign, place(glyphs.recycle, 19, 19, 10.2, 9.5)),
  );

const LETTER_SIZES: Record<number, number> = { 1: 15, 2: 20, 3: 25 };
const LETTER = 'font-family="DINCondensed-Bold, DIN Condensed, sans-serif" font-weight="700"';
/**
 * The second value is no colour but the font size, handed through by position like the rest. The
 * letter hangs on its baseline at 25.5 and on its middle at 12, so it grows upwards and evenly to
 * both sides while the two arrowheads stay put. At size 20 the scaling makes it as tall as size
 * 25.
 */
const sizedLetter = icon(uri, '', ['#fff', ''], (colour, points) =>
  fill(
    colour,
    `<text transform="translate(12 25.5) scale(1.44 1.25)" text-anchor="middle" ${LETTER} font-size="${points}">A</text>`,
    path('M31.5 2l4 7h-8zM31.5 25.5l-4-7h8z'),
  ),
);

const target = icon(
  indentedMarkup,
  `${box(24, 24)} ${size(22, 22)}`,
  [''],
  (colour) => fill(colour, path(ring(12, 12, 8, 2) + disc(12, 12, 3))) + stroke(colour, 2, path('M12 1v2M12 21v2M1 12h2M21 12h2')),
);

/**
 * The black outline of 4 reaches 2 beyond the pin, hence a box that starts at -2 and is 4 wider
 * than the pin's 38.13. It is painted first, the coloured pin over it and the dot last, at the
 * pin's head. The dot's colour is the first argument, the pin's the second.
 */
const rapidSOS = icon(
  uri,
  `viewBox="-2 -2 42.13 60.44" ${size(35, 40)}`,
  ['', ''],
  (dot, marker) =>
    paint('#000000', '#000000', 4, path(solidPin(19.065, 0, 3.5))) +
    fill(marker, path(pin(19.065, 0, 3.5))) +
    fill(dot, path(disc(19.065, 17.5, 7))),
);

/** A size of 0 leaves it to the screen. */
const square = (edge: number) => (edge === 0 ? '' : size(`${edge}px`, `${edge}px`));

/**
 * Colours are passed by position, in the order of a drawing's parameters, and that order is not
 * uniform: hideLabels takes the eye's colour and then the cross, hideLabelsAlt the cross and then
 * the tag. Reordering a list of defaults therefore changes what callers get. An entry with the
 * same name as one of lineSamples would replace it, since those are spread first.
 */
export const MapToolIcons = {
  ...lineSamples,

  downloadMap: icon(
    uriAtMargin,
    box(63.55, 85),
    [],
    () => stroke('#45ff00', 3.2, path(globe(31.775, 24, 22))) + fill(ORANGE, place(glyphs.trayArrowDown, 46, 36, 8.8, 49)),
  ),
  offlineMaps: icon(
    form(`\n${DATA_URI}`, ''),
    box(197.63, 151.13),
    [],
    () =>
      fill(
        '#45ff00',
        path('M70 52l52 20v76L70 128zM128 72l66-22a3 3 0 0 1 3.6 3v70l-69.6 25zM64 84v44L14 148a3 3 0 0 1-4-3v-36c12 2 30-6 54-25z'),
      ) + fill('silver', path(pin(35, 0, 6.4))),
  ),
  locationMarkerIcon: icon(
    uri,
    box(22.4, 36.16),
    [ORANGE],
    (colour) => fill(colour, path(pin(11.2, 0, 1.9))) + stroke(colour, 2.2, ground),
  ),
  clearMyLocationIcon: icon(
    uri,
    box(20.88, 35.69),
    ['#b2b2b2', RED],
    (colour, cross) =>
      move('translate(0 1) scale(.932)', fill(colour, path(standing)), stroke(colour, 2.2, ground)) + crossed(cross, 10.44, 9.5, 5, 3),
  ),
  findUserIcon: single(uri, 37.81, 34.58, glyphs.accountSearch, CYAN),
  trackUserIcon: icon(
    uri,
    box(35.65, 30.44),
    [ORANGE],
    (colour) =>
      fill('#45ff00', path(person(11.5, 0, 1.4))) +
      fill(colour, path(pin(28.5, 0, 1.25)), path([6, 17.5, 28.5].map((x) => disc(x, 27.6, 2.6)).join(''))),
  ),
  goToHomeIcon: solid(uri, box(38.55, 37.1), path(`${house}M15.3 37.1V25h8v12.1z`), '#3f6cff'),
  setHomeIcon: icon(uri, box(38.55, 37.1), [], () => fill('#3f6cff', path(house)) + fill(ORANGE, path(pin(19.275, 11, 1.5)))),
  mapLayersIcon: icon(
    uri,
    box(53.39, 34.24),
    ['#00ff67'],
    (colour) =>
      stroke(colour, 2.4, path('M26.7 1.3l24.8 8.2-24.8 8.2L1.9 9.5zM1.9 17l24.8 8.2L51.5 17M1.9 24.6l24.8 8.2 24.8-8.2')) +
      fill(colour, path('M26.5 4.3l5 1.7-3 1.8-6 .5-2.5 2.4-6-1.2-3.5-.8zM34 7.6l4-.4 4.5 1.5-7 2.6-6 2-2.5-2 3-1.2z')),
  ),
  mapOverlaysIcon: icon(
    uri,
    box(39.59, 37.77),
    [],
    () =>
      path(block(4.5, 5.5, 31, 31, 5)) +
      fill(
        '#00ff67',
        path(
          'M9.5 5.5h13c1 3-2.5 4-2.5 7s3.5 3 3.5 6-4 4.5-7.5 4.5-4-2.5-6.5-2.5-3 1.5-5 1.5V10.5a5 5 0 0 1 5-5zM35.5 17.5v14a5 5 0 0 1-5 5h-19c0-4.5 3-6 6.5-6s4.5.5 6.5-1.5.5-5 3.5-7 4-4.5 7.5-4.5z',
        ),
      ) +
      path(disc(16, 12, 1.3)) +
      path(disc(29, 29.5, 1.8)) +
      fill(ORANGE, path(pin(5.5, 12, 1.1)), path(pin(33.5, 0, 1.2))),
  ),
  measurementIcon: single(uri, 39.57, 39.57, glyphs.ruler, '#fdde02'),
  setTrackingIcon: solid(uri, box(38.24, 37.43), path(trackLog), '#e3e5e4'),
  refreshIcon: single(uri, 38.24, 37.43, glyphs.sync, '#45ff00'),
  trailsIcon: solid(
    uri,
    box(29.26, 41.76),
    path(pin(21, 0, 1.5)) + path([[2.5, 14], [2.5, 21.5], [2.5, 29], [4.5, 36], [11.5, 39.2], [18.5, 36.5], [21, 29.5]].map(([x, y]) => disc(x, y, 2.3)).join('')), // prettier-ignore
    ORANGE,
  ),
  addMapIcon: icon(
    uri,
    box(39.71, 39.35),
    ['#45ff00', 'none'],
    (colour, detail) =>
      paint(colour, colour, 0.8, path(land)) +
      fill(colour, path(disc(30.2, 9.3, 9.3) + plus(30.2, 9.3, 12, 3.4))) +
      fill(detail, path(islands)),
  ),
  colorPaletteIcon: single(uri, 512, 512, glyphs.palette, '#fff'),
  showLabels: icon(uri, box(38.79, 22.65), ['#45ff00'], (colour) => stroke(colour, 3, eyelids) + fill(colour, pupil)),
  hideLabels: icon(
    uri,
    box(38.79, 22.65),
    ['#e3e5e4', '#f7270b'],
    (colour, cross) => fill(colour, pupil) + stroke(cross, 3, path('M9 1.5l20.8 19.65M29.8 1.5L9 21.15')) + stroke(colour, 3, eyelids),
  ),
  showLabelsAlt: icon(uri, box(43.67, 24.27), ['#45ff00'], (colour) => stroke(colour, 2.8, tag, path('M16 8.8h19M16 15.5h14'))),
  hideLabelsAlt: icon(
    uri,
    box(43.67, 24.27),
    ['#f7270b', '#e3e5e4'],
    (cross, colour) => stroke(cross, 3, path('M19 6.5l11.5 11.5M30.5 6.5L19 18')) + stroke(colour, 2.8, tag),
  ),
  hideOnMapIcon: icon(
    uri,
    box(43.92, 38.05),
    ['#00ff67', '#b2b2b2', RED, 'none'],
    (colour, marker, cross, detail) =>
      fill(colour, flatMap) + fill(detail, flatIslands) + fill(marker, path(solidPin(32, 0, 1.7))) + crossed(cross, 32, 8.5, 4.5, 2.8),
  ),
  showOnMapIcon: icon(
    uri,
    box(43.92, 38.04),
    ['#00ff67', 'none', ORANGE],
    (colour, detail, marker) => fill(colour, flatMap) + fill(detail, flatIslands) + fill(marker, path(pin(32, 0, 1.7))),
  ),
  searchIcon,
  findFileIcon: single(uri, 46, 46, glyphs.fileSearch, CYAN),
  findAddress: single(uri, 38.55, 37.1, glyphs.homeSearch, CYAN),
  lookupCoordinatesIcon: icon(
    uri,
    box(46, 46),
    [CYAN],
    (colour) => stroke(colour, 2.4, globeBehind) + fill(colour, place(glyphs.magnify, 22, 22, 23.5, 23.5)),
  ),
  getDirections: icon(
    uri,
    box(40.09, 40.09),
    [CYAN],
    (colour) =>
      fill(colour, move('rotate(45 20.045 20.045)', path(block(6.5, 6.5, 27.09, 27.09, 3)))) +
      fill('black', path('M12 29V19.5a3 3 0 0 1 3-3h7V11l9 7.8-9 7.8v-5.5h-5.5V29z')),
  ),
  rapidSOSIcon: icon(
    uri,
    size(35, 34.5),
    [],
    () =>
      stroke('#32b3e1', 3, path('M20 4H9a5 5 0 0 0-5 5v9a5 5 0 0 0 5 5h13')) +
      stroke('#fd463c', 3, path('M15 30.5h11a5 5 0 0 0 5-5v-9a5 5 0 0 0-5-5H13')),
  ),

  recycle1: recycle('#256b00'),
  recycle2: recycle('#45ff00'),
  recycle3: recycleOnBin('#256b00'),
  recycle4: recycleOnBin('#45ff00'),

  lineWidthToolIcon: icon(
    uri,
    `${box(36, 24)} ${size(38.83, 23.33)}`,
    ['#cacecc'],
    (colour) =>
      fill(colour, path(block(0, 0, 36, 9, 1)), path(block(0, 21.5, 36, 2.5, 1))) + fill(QM_LIGHT_GREEN, path(block(0, 12.5, 36, 5.5, 1))),
  ),
  // Levels 1 to 3 select the sizes 15, 20 and 25.
  textSizeToolIcon: (colour?: string, level?: number) => sizedLetter(colour, String(LETTER_SIZES[level ?? 0])),
  strokeColorIcon: single(uri, 39.35, 39, glyphs.pencil, '#fff'),
  fillColorIcon: single(uri, 39.35, 39, glyphs.formatColorFill, '#fff'),
  transparentSwatchIcon: icon(
    uri,
    box(30, 30),
    ['#444', '#000'],
    (checker, base) => fill(base, path(block(0, 0, 30))) + fill(checker, path(checkers)),
  ),
  transformIcon: solid(
    uri,
    box(32.15, 31.86),
    path(
      [0, 24.15].map((x) => frame(x, 0, 8, 8, 2) + frame(x, 23.86, 8, 8, 2)).join('') +
        block(8, 3, 16.15, 2) +
        block(8, 26.86, 16.15, 2) +
        block(3, 8, 2, 15.86) +
        block(27.15, 8, 2, 15.86),
    ),
    '#fff',
  ),
  stampIcon: solid(indentedMarkup, `${box(880.899, 880.899)} ${size(22, 22)}`, place(glyphs.stamper, 880.899, 880.899), CYAN),

  annotationsIcon: icon(
    uri,
    box(39.26, 34.73),
    ['#666', '#f93d3d', '#ffce00', '#e2e1e0', '#fc8d42'],
    (line, eraser, body, band, wood) =>
      stroke(line, 2.4, path('M5 33.3c10 1 12-4.3 18-4.3 5 0 5 3.5 14.5 2.5')) +
      move(
        'translate(3.2 31) rotate(-42)',
        fill(wood, path('M0 0l9.5-4.6v9.2z')),
        fill(line, path('M0 0l4-1.94v3.88z')),
        fill(body, path('M9.5-4.6H29v9.2H9.5z')),
        fill(band, path('M29-4.6h4.5v9.2H29z')),
        fill(eraser, path('M33.5-4.6H37a2 2 0 0 1 2 2v5.2a2 2 0 0 1-2 2h-3.5z')),
      ),
  ),
  geotagIcon: icon(
    uri,
    box(45.29, 35.75),
    ['none', '#45ff00', ORANGE],
    (detail, colour, marker) =>
      fill(colour, path('M9.5 20h7l5.2 8.3a1 1 0 0 0 1.8 0L28.7 20h7.2l9.2 14.2a1 1 0 0 1-.9 1.5H1.1a1 1 0 0 1-.9-1.5z')) +
      fill(detail, path(disc(12, 31, 1) + disc(33, 31, 1.2))) +
      fill(marker, path(pin(22.6, 0, 1.65))),
  ),
  // Black, red and white wedges cover the top, right and bottom of a green square, whose left side
  // stays visible; four different sides show how the box is turned. An edge of 0 leaves out width
  // and height, while an omitted one means 20.
  orientedBoxIcon: (edge: number = 20) =>
    svg(
      uri,
      `${box(400, 400)} ${square(edge)}`,
      fill('green', path(block(0, 0, 400))),
      fill('black', path('M0 0Q200 30 400 0L200 195z')),
      fill('red', path('M400 0Q370 200 400 400L205 200z')),
      paint('white', 'black', 4, path('M2 398Q200 370 398 398L200 205z')),
    ),
  // The frame starts at 0.6, half its line of 1.2, and ends at 21.94, so it just fits into 22.54.
  // The inner lines at 7.7 and 14.84 divide it into thirds. The colour comes second here, after
  // the edge.
  gridIcon: (edge: number = 20, colour: string = '#fff') =>
    svg(
      indentedMarkup,
      `${box(22.54, 22.54)} ${square(edge)}`,
      stroke(colour, 1.2, path(block(0.6, 0.6, 21.34) + 'M7.7.6v21.34M14.84.6v21.34M.6 7.7h21.34M.6 14.84h21.34')),
    ),
  gridOriginTopLeft: icon(
    uri,
    `${box(23, 23)} ${size(23, 23)}`,
    ['#fff'],
    (colour) =>
    fill(colour, ...[['A', 11, 7], ['B', 19, 7], ['1', 3.5, 14.5], ['2', 3.5, 22]].map(([letter, x, y]) => `<text x="${x}" y="${y}" text-anchor="middle" font-family="Sans-serif" font-size="9" font-weight="bold">${letter}</text>`)), // prettier-ignore
  ),

  externalLocationsIcon: icon(
    indentedMarkup,
    box(37.93, 41.43),
    [],
    () =>
      stroke('#45ff00', 2.8, path('M7.7 31.9a17.2 17.2 0 1 1 22.53 0M11.6 25.4a9.8 9.8 0 1 1 14.73 0')) +
      fill(ORANGE, path(disc(18.965, 18.9, 4)), path('M17.465 20h3l.8 8 5.5 13H11.165l5.5-13z')),
  ),
  featureIcon: icon(
    indentedMarkup,
    box(29.4, 36),
    [],
    () =>
      paint('#312f3b', 'lime', 2, path('M14.7 21.5L28.2 28l-13.5 6.7L1.2 28z'), path('M14.7 16L28.2 22.5l-13.5 6.7L1.2 22.5z')) +
      paint('#312f3b', '#eea240', 1.5, path(solidPin(14.7, 0.8, 1.5))) +
      stroke('#eea240', 1.5, path(disc(14.7, 8.3, 3))),
  ),
  // Encodes the finished markup rather than the two arguments, so the fixed black of the outline
  // is covered as well.
  rapidSOS: (dot: string, marker: string, flag?: EncodeFlag) => encodeColours(flag, rapidSOS(dot, marker)),
  // An omitted state counts as inactive.
  targetIcon: (active?: boolean) => target(active ? QM_GREEN : PRESENCE_UNAVAILABLE),
  presentation: icon(
    indentedMarkup,
    `${box(22.102, 22.102)} ${size(40, 40)}`,
    ['#fff'],
    (colour) =>
      stroke(
        colour,
        1.5,
        path('M1 11.05C3.3 7 6.8 4.8 11.05 4.8S18.8 7 21.1 11.05C18.8 15.1 15.3 17.3 11.05 17.3S3.3 15.1 1 11.05z'),
        path('M12.8 7.6a3.9 3.9 0 1 0 2 2'),
      ) + fill(colour, path(disc(11.05, 11.05, 1.5))),
  ),
};
