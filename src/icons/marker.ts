/*
 * Draws a pin on a box of 128 units, with a white disc at quarter opacity over the hole in its
 * head; an edge of 0 gives the default size.
 */
import { disc, solidPin } from './shapes';
import { box, DATA_URI, encode, fill, form, path, size, svg, type EncodeFlag } from './svg';

const uri = form(DATA_URI, '\n  ');
/**
 * Bare data, since it serves both as part of the pin's path and as the disc.
 */
const hole = disc(64, 40, 17);
const pin = path(solidPin(64, 0, 8) + hole);

/** The pin of places on the map. */
export const marker = (colour: string, edge: number = 24, flag?: EncodeFlag) =>
  svg(
    uri,
    `version="1.1" ${size(edge || 24, edge || 24)} ${box(128, 128)}`,
    fill(encode(flag, colour), pin),
    `<path d="${hole}" style="fill:${encode(flag, '#ffffff')};fill-opacity:0.25;stroke:none"/>`,
  );
