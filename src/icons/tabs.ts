/*
 * Holds the icons of the tabs and of the buttons near them as functions that return SVG text. Most
 * of them have an empty default colour, so the caller has to give one, while the stream and the
 * three dots bring their own. Icons with a body are layered: black comes first, then the coloured
 * lines over it, all from the same single colour.
 */
import { QM_LIGHT_GREEN } from '../core/colors';
import { newIcon, qrCodeIcon } from './firstPage';
import * as glyphs from './glyphs';
import { block, disc, solidPin } from './shapes';
import { box, fill, icon, markup, paint, path, place, single, solid, stroke, uri, uriOwnLine } from './svg';

/** A glyph with a black body, which stands out from whatever lies behind it. */
const onBlack = (canvas: string, body: string, ...lines: string[]) =>
  icon(uri, canvas, [''], (colour) => paint('#000', colour, 3.6, body) + stroke(colour, 3.6, ...lines));

/**
 * Bodies begin at 1.8, half the line width of 3.6, so that the edge is not clipped: 1.8 + 39.58 +
 * 1.8 gives the 43.18 of the text icon. The numbers of the map icon hang together too: the globe's
 * radius of 14.3 around 19.415, 34.8 sets its lines off at 5.115 and 20.5, and the pin's dot lies
 * at 3.6 + 5 * 1.6 = 11.6. Change one and the others must follow.
 */
export const TabIcons = {
  groupIcon: icon(
    uri,
    box(52.57, 48.6),
    [''],
    (colour) =>
      path('M26.285 2.3L50.57 23.5h-5.5v23H7.5v-23H2z') +
      stroke(colour, 3.6, path('M7.5 24v20a2.5 2.5 0 0 0 2.5 2.5h32.57a2.5 2.5 0 0 0 2.5-2.5V24M2 23.5L26.285 2.3 50.57 23.5')) +
      fill(colour, place(glyphs.accountGroup, 28, 20, 12.285, 22)),
  ),
  textIcon: onBlack(box(43.18, 31.93), path(block(1.8, 1.8, 39.58, 28.33, 3.5)), path('M3 4.5l18.59 14L40.18 4.5')),
  mapIcon: icon(
    uri,
    'viewBox="1 2 36.83 48.6"',
    [''],
    (colour) =>
      paint('#000', colour, 2.6, path(disc(19.415, 34.8, 14.3))) +
      stroke(colour, 2.6, path('M5.115 34.8h28.6M19.415 20.5a7 14.3 0 0 0 0 28.6a7 14.3 0 0 0 0-28.6')) +
      paint('#000', colour, 3, path(solidPin(19.415, 3.6, 1.6))) +
      fill(colour, path(disc(19.415, 11.6, 3))),
  ),
  filesIcon: onBlack(
    box(44.19, 34.25),
    path('M3 32.2V4.3A2.5 2.5 0 0 1 5.5 1.8h9.5l4 4h15a2.5 2.5 0 0 1 2.5 2.5v5') +
      path('M3 32.2l6.3-17a2.5 2.5 0 0 1 2.3-1.6h29.2a1.5 1.5 0 0 1 1.4 2l-5.5 15a2.5 2.5 0 0 1-2.3 1.6z'),
  ),
  resourceIcon: onBlack(box(44.17, 39.05), path(block(1.8, 1.8, 40.57, 35.45, 3)), path('M2 19.5h40M17 10.6h10M17 28.4h10')),
  cameraIcon: single(uri, 45.19, 38.54, glyphs.camera, ''),
  stream: single(markup, 90, 56.87, glyphs.video, QM_LIGHT_GREEN),
  menuBarsIcon: solid(uri, box(36, 31), path(block(0, 0, 36, 6, 3) + block(0, 12.5, 36, 6, 3) + block(0, 25, 36, 6, 3)), ''),
  uploadIcon: single(uri, 40.5, 38.3, glyphs.upload, ''),
  newIcon,
  elipsesIcon: solid(
    uriOwnLine,
    box(33.18, 8.12),
    path(disc(4.06, 4.06, 4.06) + disc(16.59, 4.06, 4.06) + disc(29.12, 4.06, 4.06)),
    '#ffffff',
  ),
  qrCodeIcon,
};
