import * as glyphs from './glyphs';
import { box, indentedMarkup, place, size, solid } from './svg';

export const TabIcons = {
  qrCodeIcon: solid(indentedMarkup, `${box(433.94, 411.92)} ${size(60, 60)}`, place(glyphs.qrcode, 433.94, 411.92), '#fff'),
};
