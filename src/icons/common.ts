import { QM_GREEN, QM_LIGHT_GREEN } from '../app/colors';
import * as glyphs from './glyphs';
import { block, disc, frame, ring } from './shapes';
import { box, fill, icon, indentedMarkup, path, single, solid, stroke, uri, uriOwnLine } from './svg';

const controls = box(20.17, 20.17);
const checkboxFrame = path(frame(1, 1, 18.17, 18.17, 1.8));
const radioRing = path(ring(10.085, 10.085, 9.2, 1.8));

const checkbox = icon(indentedMarkup, box(20, 20), (colour: string = QM_LIGHT_GREEN, border: number = 0.75) => {
  const side = 20 - 2 * border;
  return stroke(colour, border, `<rect x="${border}" y="${border}" width="${side}" height="${side}" fill="transparent"/>`);
});

export const CommonIcons = {
  checkboxFilled: solid(uriOwnLine, controls, checkboxFrame + path(block(5.585, 5.585, 9)), QM_LIGHT_GREEN),
  checkboxChecked: icon(
    uriOwnLine,
    controls,
    (tick: string = QM_LIGHT_GREEN, border: string = QM_LIGHT_GREEN) =>
      fill(border, checkboxFrame) + stroke(tick, 1.2, path('M5.2 10.4l3.4 3.5 6.4-7.4')),
  ),
  radioBtn: solid(uriOwnLine, controls, radioRing, QM_LIGHT_GREEN),
  radioBtnPressed: solid(uriOwnLine, controls, radioRing + path(disc(10.085, 10.085, 5)), QM_LIGHT_GREEN),
  cancelIcon: single(uri, 33.75, 33.75, glyphs.closeThick, '#ffffff'),
  backArrow: single(uriOwnLine, 26.41, 25.18, glyphs.arrowLeftThick, QM_GREEN),
  confirmIcon: single(uri, 44.7, 33.75, glyphs.checkBold, '#ffffff'),
  clearTextIcon: single(uriOwnLine, 32.46, 17.75, glyphs.backspaceOutline, '#ff0019'),
  filterIcon: single(uriOwnLine, 36, 30, glyphs.filter, QM_GREEN),
  checkbox,
};
