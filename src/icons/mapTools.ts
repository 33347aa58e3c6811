import * as glyphs from './glyphs';
import { block } from './shapes';
import { box, fill, icon, path, single, uri } from './svg';

const checkers = Array.from({ length: 18 }, (_, n) => {
  const row = Math.floor(n / 3);
  return block(((n % 3) * 2 + (row % 2)) * 5, row * 5, 5);
}).join('');

export const MapToolIcons = {
  searchIcon: single(uri, 512, 512, glyphs.magnify, '#00cfff'),
  strokeColorIcon: single(uri, 39.35, 39, glyphs.pencil, '#fff'),
  fillColorIcon: single(uri, 39.35, 39, glyphs.formatColorFill, '#fff'),
  transparentSwatchIcon: icon(
    uri,
    box(30, 30),
    (checker: string = '#444', ground: string = '#000') => fill(ground, path(block(0, 0, 30))) + fill(checker, path(checkers)),
  ),
};
