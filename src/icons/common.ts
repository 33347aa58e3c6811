/*
 * Collects the general icons under one name, as functions that return SVG text, mostly with
 * colours that the caller may replace. Shapes become path data, path and place turn them into
 * elements, and fill, stroke and paint colour these. The wrapper given first to icon, solid or
 * single decides the form in which the result comes out. Drawings needed more than once are
 * constants above the table, and their coordinates belong to the canvas named with each icon.
 * Changing one of them changes each icon that uses it.
 */
import { ERROR, QM_GREEN, QM_LIGHT_GREEN } from '../core/colors';
import { backArrow, cancelIcon, clearTextIcon, cogIcon, confirmIcon, filterIcon, notesIcon, properties } from './firstPage';
import * as glyphs from './glyphs';
import { letters } from './letters';
import { peopleIcons } from './people';
import { block, disc, frame, pin, ring, trackLog, wasteBin } from './shapes';
import {
  box,
  encodeColours,
  type EncodeFlag,
  fill,
  form,
  type Form,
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
  svg,
  uri,
  uriOwnLine,
} from './svg';

/**
 * Four bars that share the lower edge 29: the first is 8 high and starts at 21, the last is 26
 * high and starts at 3. Their left edges are 2.5, 9.9, 17.3 and 24.7, so the last one ends at 29.5
 * in a canvas of 32.
 */
const bars = [8, 14, 20, 26].map((height, n) => path(block(2.5 + 7.4 * n, 29 - height, 4.8, height)));
/**
 * A triangle with an exclamation mark, meant for stroke: the mark consists of bare lines, which
 * enclose no area and would vanish if they were filled.
 */
const warning = path('M12 3.2L2.2 20.4h19.6zM12 9.6v5M12 17.3v.1');
/**
 * Measures 15 by 30, which is the canvas of flashIcon. Other icons scale it: at .68 it is 10.2 by
 * 20.4, and moved to 12.9 it lies centred in the battery, which is 36 wide.
 */
const bolt = path('M9.5 0L0 17h6.3L4 30l11-18.5H8.3L11.5 0z');

/** A phone or tablet: a screen, and a round button below it. */
const handheld = (width: number, height: number) =>
  path(block(0, 0, width, height, 0.9) + block(0.7, 1, width - 1.4, height - 2.8) + disc(width / 2, height - 0.9, 0.5));

/**
 * Entered in the table under two names, cellPhone and cellphoneIcon, so a change here reaches the
 * callers of both.
 */
const cellPhone = solid(uriOwnLine, box(5.31, 9.19), handheld(5.31, 9.19), '#ffffff');

/**
 * Two entries share this drawing and differ in the wrapper alone. Scaled by 1.466, the bolt of 30
 * becomes 43.98 high and just fills the canvas of 43.99.
 */
const tactical = (wrap: Form) =>
  icon(
    wrap,
    box(31.36, 43.99),
    ['#ffff02'],
    (colour) => fill(colour, move('scale(1.466)', bolt)) + stroke(colour, 3.6, letters('T', 20.5, 1.7, 12)),
  );

/**
 * Ticked and filled boxes and both radio buttons use the same canvas, so switching between the
 * states does not change the proportions of the icon.
 */
const controls = box(20.17, 20.17);
// As thin as the empty box, so that a row does not jump when it is ticked
const checkboxFrame = path(frame(0.4, 0.4, 19.37, 19.37, 0.8));
/**
 * Both centre coordinates are half of 20.17. The outer radius of 9.6 leaves a margin of nearly
 * half a unit around the ring.
 */
const radioRing = path(ring(10.085, 10.085, 9.6, 1.3));

const checkbox = (colour: string = QM_LIGHT_GREEN, border: number = 0.75) => {
  // A stroke lies half inside and half outside its rectangle. With a border of 0.75 the side is
  // 18.5, from 0.75 to 19.25, and the line reaches from 0.375 to 19.625, so the canvas of 20 does
  // not cut it off.
  const side = 20 - 2 * border;
  const square = `<rect x="${border}" y="${border}" width="${side}" height="${side}"/>`;
  return svg(indentedMarkup, box(20, 20), paint('transparent', colour, border, square));
};

/**
 * One half of a pair, looking to the left, with a straight back at 17.2. In aliasIcon the mirrored
 * copy has its back at 35.83 less 17.2, that is 18.63, so a narrow gap stays between the two
 * heads.
 */
const profile = path(
  'M17.2 1C9.5 1 3.8 6 3.8 13c0 2-.6 3.6-1.6 5.4L.4 21.8c-.3.7 0 1.3.8 1.5l2 .5v2.6l.9.8-.7 1.4.4 3.3c.2 1.6 1.3 2.4 2.9 2.2l3-.3V39h7.5z' +
    disc(9, 17, 1.9),
);

/**
 * The head is 11.2 wide and 9.2 high whatever the height; the shaft alone grows. For a height of
 * 31.11 the shaft ends at 21.51 and the tip is at 30.71. A height of 10.2 or less would leave no
 * shaft.
 */
const downArrow = (x: number, height: number) =>
  path(`M${x + 3.6} .6h4v${height - 10.2}h3.6L${x + 5.6} ${height - 0.4} ${x} ${height - 9.6}h3.6z`);
/**
 * The arrow takes 11.2 units from its own position, and x is where both signs begin, so the caller
 * has to keep the two apart. For A to Z the arrow covers 0 to 11.2 and the letters start at 17.6;
 * for Z to A the letters start at 1.8 and the arrow at 17.4. The signs stand one above the other,
 * from 1.5 and from 17.4, each 12.2 high.
 */
const sort = (width: number, arrow: number, x: number, upper: string, lower: string) =>
  icon(
    uriOwnLine,
    box(width, 31.11),
    ['#45ff00'],
    (colour) => fill(colour, downArrow(arrow, 31.11)) + stroke(colour, 3.4, letters(upper, x, 1.5, 12.2), letters(lower, x, 17.4, 12.2)),
  );
/**
 * Returns path data and not an element, because the callers append the outline of a numeral and
 * put both into one path. The sheet is 25 wide, and its two rings begin at the top edge of the
 * canvas and reach 2.1 units into it.
 */
const page = (x: number) => block(x, 3.4, 25, 23.4, 2.4) + block(x + 4.6, 0, 3.4, 5.5) + block(x + 17, 0, 3.4, 5.5);

/**
 * Its right edge is at 18.5, close to the canvas width of 18.54. The icon for the other direction
 * mirrors it across that same width, so the two numbers have to be changed together.
 */
const upArrowLeft = path('M11.3 0l7.2 8.4h-4.8v15.5H0v-4.8h8.9V8.4H4.1z');

/**
 * Covers 7.5 to 29.5 across a disc that is 39 wide. For things shared with me it is mirrored over
 * 39 and covers 9.5 to 31.5, while the disc stays as it is.
 */
const shareSign = place(glyphs.shareVariant, 22, 23, 7.5, 8);

/**
 * The radius gives way by half the width of the edge, so that the outer rim stays at 30 and is not
 * cut off: a width of 4 gives a radius of 28, and a width of 6 gives 27. The caller draws the
 * inner sign after it, since later elements cover earlier ones.
 */
const shutter = (edge: string, width: number) => paint('#000', edge, width, path(disc(30, 30, 30 - width / 2)));

/**
 * Kept outside the table because the entry of the same name passes its result on to encodeColours.
 * The notifications entry strokes the same sign in black by default and skips that step.
 */
const alert = icon(uri, `${box(24, 24)} ${size(24, 24)}`, ['#ff0000'], (colour) => stroke(colour, 2, warning));

/**
 * The icons of people come first in the literal, so an entry further down with the same name would
 * replace the one from there.
 */
export const CommonIcons = {
  ...peopleIcons,

  // A bar is lit when the level lies above 25 times its index. Level 0 lights none, 1 to 25 one,
  // 50 two, 51 three, and from 76 on all four are green; the others stay grey.
  signalStrength: (level: number) =>
    svg(markup, `${box(32, 32)} ${size(32, 32)}`, ...bars.map((bar, n) => fill(level > 25 * n ? QM_GREEN : '#818181', bar))),
  notifications: icon(form('', ''), box(24, 24), ['#000'], (colour) => stroke(colour, 2, warning)),
  // The colour goes into the drawing first, and the flag then concerns the finished text.
  alert: (colour?: string, flag?: EncodeFlag) => encodeColours(flag, alert(colour)),
  nearbyDevices: icon(markup, box(35, 35), ['#000'], (colour) =>
    stroke(colour, 2.6, move('rotate(45 17.5 17.5)', path(block(6.8, 6.8, 21.4, 21.4, 3) + block(12.9, 12.9, 9.2, 9.2, 1.5)))),
  ),
  pin: icon(form('\n', ''), box(21.5, 21.5), ['#000', '#fff'], (colour, edge) => paint(colour, edge, 1, path(pin(10.75, 0.8, 1.24)))),
  geotag: single(uri, 28, 28, glyphs.mapMarkerRadius, '#fff'),
  microphone: icon(
    markup,
    box(352, 512),
    ['#fff'],
    (colour) =>
      fill(colour, path(block(96, 0, 160, 312, 80))) + stroke(colour, 44, path('M22 216v24a154 154 0 0 0 308 0v-24M176 394v96M98 490h156')),
  ),
  battery: icon(markup, box(36, 36), ['#000'], (colour) =>
    fill(colour, path(frame(8, 4, 20, 31, 2.8, 3) + block(13.5, 0.8, 9, 3.2)), move('translate(12.9 9.5) scale(.68)', bolt)),
  ),
  beacon: icon(
    markup,
    box(15.82, 17.97),
    ['#ffffff'],
    (colour) =>
      fill(colour, path(disc(7.91, 5.6, 1.7)), path('M7.91 10.6l3.6 6.8h-7.2z')) +
      stroke(colour, 1.3, path('M7.91 6v6M3.9 1.6a5.7 5.7 0 0 0 0 8M11.92 1.6a5.7 5.7 0 0 1 0 8')),
  ),
  drone: icon(markup, box(12, 12), ['#ffffff'], (colour) =>
    fill(
      colour,
      path(
        'M2.3 7.8V5.2C2.3 3.4 4 2.2 6 2.2s3.7 1.2 3.7 3v2.6c0 .7-.5 1.2-1.2 1.2h-5c-.7 0-1.2-.5-1.2-1.2z' +
          disc(4.4, 5, 0.8) +
          disc(7.6, 5, 0.8) +
          block(4.2, 7, 3.6, 0.8),
      ),
      path(
        'M3.7 9.5h1.3v1.3h.3V12H2.4v-1.2h1.3zM7 9.5h1.3v1.3h1.3V12H6.7v-1.2H7zM.3 4.8h1.4v3H.3zM10.3 4.8h1.4v3h-1.4zM3.9.9h.7V3h-.7zM7.4.9h.7V3h-.7z',
      ),
      path(disc(4.25, 0.8, 0.8) + disc(7.75, 0.8, 0.8)),
    ),
  ),
  desktop: single(uriOwnLine, 12.27, 11.75, glyphs.monitor, '#ffffff'),
  tablet: icon(uriOwnLine, box(8.14, 12.27), [], () => handheld(8.14, 12.27)),
  cellPhone,
  cellphoneIcon: cellPhone,
  powerSaveIcon: icon(
    uriOwnLine,
    `viewBox="-10 -10 48 48" ${size('48px', '48px')}`,
    [],
    () =>
      fill('#5FA633', path('M37-8C37 18 31 32 12 32 5 32 1 29-3 34l-4-2c1-3 2-5 3-7C-13 5 10-2 37-8z')) +
      stroke('#FFFFFF', 3.4, letters('PS', 2.5, 10, 15)),
  ),

  checkboxFilled: solid(uriOwnLine, controls, checkboxFrame + path(block(5.085, 5.085, 10)), QM_LIGHT_GREEN),
  checkboxChecked: icon(
    uriOwnLine,
    controls,
    [QM_LIGHT_GREEN, QM_LIGHT_GREEN],
    (tick, border) => fill(border, checkboxFrame) + stroke(tick, 1.2, path('M4.4 10.6l4 4.2 7.4-9')),
  ),
  checkbox,
  // Takes no arguments, so grey and the thinner line are fixed. With a border of 0.5 the square
  // has a side of 19. It also serves as the badge for the role "none".
  unaffiliated: () => checkbox('#C0C0C0', 0.5),
  radioBtn: solid(uriOwnLine, controls, radioRing, QM_LIGHT_GREEN),
  radioBtnPressed: solid(uriOwnLine, controls, radioRing + path(disc(10.085, 10.085, 5.6)), QM_LIGHT_GREEN),
  cancelIcon,
  confirmIcon,
  check: icon(markup, box(15, 15), [QM_GREEN], (colour) => paint('#000', colour, 2, path('M2 8l3.8 4L13 3.2'))),
  backArrow,
  cogIcon,
  settings: solid(
    markup,
    box(25, 25),
    [7, 16, 10]
      .map((y, n) =>
        path(block(3.2 + 8.4 * n, 0.5, 2, y - 3.8) + block(3.2 + 8.4 * n, y + 3.8, 2, 20.7 - y) + ring(4.2 + 8.4 * n, y, 3.8, 2)),
      )
      .join(''),
    QM_GREEN,
  ),
  properties,
  moreIcon: single(indentedMarkup, 60, 60, glyphs.dotsHorizontal, QM_LIGHT_GREEN),
  filterIcon,
  zoomIn: solid(markup, box(46, 46), mirror(46, place(glyphs.magnifyPlusOutline, 46, 46)), QM_GREEN),
  zoomOut: solid(markup, box(46, 46), mirror(46, place(glyphs.magnifyMinusOutline, 46, 46)), QM_GREEN),
  chevronRight: solid(uriOwnLine, box(100, 100), path('M29 4l46 46-46 46-5-5 41-41L24 9z'), QM_LIGHT_GREEN),
  chevronUp: icon(markup, size(20, 20), [QM_GREEN], (colour) => stroke(colour, 4, path('M3 13.5l7-7 7 7'))),
  chevronDown: icon(markup, `${box(20, 20)} ${size(20, 20)}`, [QM_GREEN], (colour) => stroke(colour, 4, path('M3 6.5l7 7 7-7'))),
  treeArrow: solid(indentedMarkup, `${box(18, 18)} ${size(18, 18)}`, path('M6 3.5L13 9l-7 5.5z'), ''),
  circleIcon: solid(uriOwnLine, box(10, 10), path(disc(5, 5, 5)), '#fff'),
  upArrowLeftIcon: solid(uriOwnLine, box(18.54, 23.91), upArrowLeft, '#ffffff'),
  upArrowRightIcon: solid(uriOwnLine, box(18.54, 23.91), mirror(18.54, upArrowLeft), '#ffffff'),

  playIcon: solid(
    uri,
    box(36, 36),
    path('M7 4.2v27.6a2.5 2.5 0 0 0 3.8 2.1l21.8-13.8a2.5 2.5 0 0 0 0-4.2L10.8 2.1A2.5 2.5 0 0 0 7 4.2z'),
    '#ffff02',
  ),
  pauseIcon: solid(uri, box(36, 36), path(block(5, 3, 9.5, 30, 2.5) + block(21.5, 3, 9.5, 30, 2.5)), '#ffff02'),
  tacticalModeIcon: tactical(uri),
  lightningBoltIcon: tactical(uriOwnLine),
  sound: single(markup, 576, 512, glyphs.volumeHigh, '#fff'),
  mute: single(markup, 640, 512, glyphs.volumeOff, '#808080'),
  reverseCamera: solid(indentedMarkup, size(30, 30), place(glyphs.reload, 30, 30), '#fff'),
  recordIcon: icon(indentedMarkup, size(60, 60), [], () => shutter('#fff', 4) + fill('#d61f21', path(disc(30, 30, 13)))),
  recordStopIcon: icon(indentedMarkup, size(60, 60), [], () => shutter('#d61f21', 6) + fill('#d61f21', path(block(19, 19, 22, 22, 3)))),
  capturePhotoIcon: icon(indentedMarkup, size(60, 60), [], () => shutter('#fff', 4) + fill('#fff', path(disc(30, 30, 22)))),
  flashIcon: solid(indentedMarkup, `${box(15, 30)} ${size(15, 30)}`, bolt, '#fff'),

  paperAirplane: single(uriOwnLine, 100, 100, glyphs.send, 'white'),
  paperClip: single(uriOwnLine, 512, 512, glyphs.paperclip, '#fff'),
  announceIcon: single(indentedMarkup, 576, 512, glyphs.bullhorn, '#fff'),

  statusIcon: icon(uriOwnLine, box(37.35, 34.32), [], () =>
    ['#45ff00', '#00cfff', '#fdde02', '#ff00ff']
      .map((colour, n) => fill(colour, path(block(0.5, 0.7 + 8.9 * n, 6.2, 6.2, 1.5) + block(9.6, 0.7 + 8.9 * n, 27.2, 6.2, 2))))
      .join(''),
  ),
  aliasIcon: icon(uriOwnLine, box(35.83, 39.99), [], () => fill('#45ff00', profile) + fill('#f0ff00', mirror(35.83, profile))),
  trackingIcon: icon(
    uriOwnLine,
    box(43.07, 35.86),
    [],
    () => fill('#e3e5e4', move('scale(.96)', path(trackLog))) + fill('#fa9f1b', path(pin(34, 0.3, 1.7))),
  ),
  notesIcon,

  clearTextIcon,
  selectAllTextIcon: solid(
    uriOwnLine,
    box(43.05, 33.51),
    path(frame(0, 3, 30, 27.5, 3, 3)) +
      path(block(6, 9.2, 18, 3) + block(6, 15.2, 18, 3) + block(6, 21.2, 10, 3)) +
      place(glyphs.cursorText, 12, 29, 31.2, 2.3),
    '#45ff00',
  ),
  pencil: single(indentedMarkup, 36.67, 37.87, glyphs.pencil, '#fff'),
  trash: solid(markup, box(25.14, 33.37), path(wasteBin), '#fff'),
  undo: single(markup, 24, 24, glyphs.restore, ERROR),
  uploadIcon: single(indentedMarkup, 38.88, 37.68, glyphs.trayArrowUp, '#00ff67'),
  duplicateIcon: icon(indentedMarkup, box(88.73, 100), [], () =>
    fill(
      '#f8dfb6',
      path('M8 0h52v9H9v62H0V8a8 8 0 0 1 8-8z'),
      path(frame(20, 20, 68, 80, 9, 8)),
      path('M42 44h29v29h-9V59.4L43.4 78 37 71.6 55.6 53H42z'),
    ),
  ),
  submitIcon: icon(
    uriOwnLine,
    box(26.87, 36.48),
    [],
    () =>
      fill(
        '#fff',
        path('M2 0h16.5l8.37 8.4v26a2 2 0 0 1-2 2H2a2 2 0 0 1-2-2V2a2 2 0 0 1 2-2zM2.2 2.2v32h22.4V10h-7.7V2.2z'),
        path('M13.4 10.5l5.6 6.3h-3.7v6.6h-3.8v-6.6H7.8z'),
      ) + stroke('#fff', 1.03, path('M7 26.6h12.8M7 30h12.8')),
  ),
  shareIcon: icon(
    indentedMarkup,
    box(39, 39),
    ['#03c8fc'],
    (colour) => fill(colour, path(disc(19.5, 19.5, 19.5))) + fill('#fff', shareSign),
  ),
  sharedWithMeIcon: icon(
    indentedMarkup,
    box(39, 39),
    ['#03c8fc'],
    (colour) => fill(colour, path(disc(19.5, 19.5, 19.5))) + fill('#fff', mirror(39, shareSign)),
  ),
  unshareIcon: icon(
    form('\n  ', ''),
    box(778.88, 804.51),
    [],
    () =>
      fill('#44c8fc', path(disc(389.44, 402.25, 340))) +
      stroke('#fff', 25, path('M175 402l430-120M175 402l430 120')) +
      fill('#fff', path(disc(175, 402, 58) + disc(605, 282, 58) + disc(605, 522, 58))) +
      stroke('red', 74, path('M40 40l699 724M739 40L40 764')),
  ),
  clearanceIcon: icon(
    indentedMarkup,
    box(39, 28),
    [],
    () =>
      fill('#45ff00', path(block(0, 0, 39, 5, 1))) +
      fill('#ff0', path(block(0, 11.5, 11, 5, 1) + block(28, 11.5, 11, 5, 1))) +
      fill('#f92a15', path(block(0, 23, 39, 5, 1))) +
      fill('#fff', place(glyphs.lock, 14, 15.4, 12.5, 6.3)),
  ),
  lockIcon: single(indentedMarkup, 448, 512, glyphs.lock, '#ffffff'),
  unlockIcon: single(indentedMarkup, 420, 450, glyphs.lockOpenVariant, '#ffffff'),
  leaveIcon: icon(
    markup,
    `${box(34, 34)} ${size(34, 34)}`,
    ['#C0C0C0'],
    (colour) =>
      stroke(colour, 1.74, path('M13 12V3h18.5v25H22M13 22v6h2')) +
      fill(colour, path('M17 6.5L28.5 3v25L17 33.5z'), path('M8.5 11v4H16v4H8.5v4L1 17z')),
  ),
  expirationIcon: icon(
    markup,
    `${box(24, 24)} ${size(24, 24)}`,
    [QM_GREEN],
    (colour) =>
      paint('black', colour, 1.6, path('M6.5 3v4.5L11 12l-4.5 4.5V21h11v-4.5L13 12l4.5-4.5V3z')) +
      fill(colour, path('M4.5 1h15v2.6h-15zM4.5 20.4h15V23h-15z')) +
      `<g fill-opacity="0.8">${fill(colour, path('M8 7h8l-4 4zM12 13.5l4 4.5v2.5H8V18z'))}</g>`,
  ),
  logout: icon(indentedMarkup, box(39.63, 28.94), ['#00ff67'], (colour) =>
    stroke(colour, 3.4, path('M19.5 4a12 12 0 1 1 0 20.9M26 14.47H3M11 6.47l-8 8 8 8')),
  ),

  azSortIcon: sort(28.27, 0, 17.6, 'A', 'Z'),
  zaSortIcon: sort(28.78, 17.4, 1.8, 'Z', 'A'),
  lowToHighSortIcon: sort(26.02, 0, 16, '1', '9'),
  highToLowSortIcon: sort(24.61, 13.3, 1.7, '9', '1'),
  oldToNewSort: solid(
    uriOwnLine,
    box(41.3, 27.23),
    downArrow(0, 27.23) + path(page(15.8) + 'M27.4 9.5h3.6V23h-3.6v-9.5l-2.4 1.2v-3.3z'),
    '#45ff00',
  ),
  newToOldSort: solid(
    uriOwnLine,
    box(41.3, 27.23),
    downArrow(29.9, 27.23) +
      path(page(0.5) + 'M4.5 9.5h8.5V23H4.5v-3h5.2v-2.3H5.5v-2.9h4.2v-2.3H4.5zM17.4 9.5H21V23h-3.6v-9.5L15 14.7v-3.3z'),
    '#45ff00',
  ),
  calendarIcon: solid(
    uriOwnLine,
    box(33.67, 29.65),
    path(
      'M2.5 3.5h28.7a2 2 0 0 1 2 2V10H.5V5.5a2 2 0 0 1 2-2zM.5 12h32.7v15.6a2 2 0 0 1-2 2H2.5a2 2 0 0 1-2-2z' +
        [6, 14.3, 22.6].map((x) => block(x, 14.5, 5, 5) + block(x, 22, 5, 5)).join(''),
    ) + path(block(7, 0, 3.4, 6.5, 1) + block(23.3, 0, 3.4, 6.5, 1)),
    '#45ff00',
  ),
};
