/** A drawing without colours: the box that it fills, and its path data. */
export type Shape = readonly [x: number, y: number, width: number, height: number, data: string];

/** What a widget holds that colours its icon itself. */
export type IconFactory = (colour: string) => string;

/** Widgets hand their colour to every factory, even to those that begin with this flag: a colour is not a yes. */
export type EncodeFlag = boolean | string;

export const encode = (flag: EncodeFlag | undefined, value: string) => (flag === true ? encodeURIComponent(value) : value);

/** Encodes all colours of an icon, and nothing else of it. */
export const encodeColours = (flag: EncodeFlag | undefined, text: string) =>
  flag === true ? text.replace(/(fill|stroke)="([^"]*)"/g, (_, name, colour) => `${name}="${encodeURIComponent(colour)}"`) : text;

/** An icon whose colours come after the flag. */
export const flagged =
  <Colours extends (string | undefined)[]>(draw: (...colours: Colours) => string) =>
  (flag?: EncodeFlag, ...colours: Colours) =>
    encodeColours(flag, draw(...colours));

export const DATA_URI = 'data:image/svg+xml,';

export type Form = (svg: string) => string;

/** What stands around the markup. */
export const form =
  (before: string, after = '\n'): Form =>
  (svg) =>
    before + svg + after;

export const markup = form('\n');
export const indentedMarkup = form('\n  ');
export const uri = form(`\n  ${DATA_URI}`);
export const uriAtMargin = form(`\n${DATA_URI}`);
export const uriOwnLine = form(`\n  ${DATA_URI}\n  `);
export const uriUnindented = form(`\n${DATA_URI}\n`);

export const size = (width: number | string, height: number | string) => `width="${width}" height="${height}"`;
export const box = (width: number, height: number) => `viewBox="0 0 ${width} ${height}"`;

export const svg = (wrap: Form, canvas: string, ...drawings: string[]) =>
  wrap(`<svg xmlns="http://www.w3.org/2000/svg" ${canvas} fill-rule="evenodd">${drawings.join('')}</svg>`);

type Colours<Defaults> = { [Position in keyof Defaults]: string };

/**
 * An icon is drawn once, with holes in place of its colours; after that every call only fills them in.
 * An empty default stands for a colour that all callers give.
 */
export const icon = <Defaults extends string[]>(
  wrap: Form,
  canvas: string,
  defaults: readonly [...Defaults],
  draw: (...colours: Colours<Defaults>) => string,
) => {
  let pieces: string[] | undefined;
  return (...colours: Partial<Colours<Defaults>>) => {
    pieces ??= svg(wrap, canvas, draw(...(defaults.map((_, hole) => `{${hole}}`) as Colours<Defaults>))).split(/\{(\d)\}/);
    let text = pieces[0];
    for (let n = 1; n < pieces.length; n += 2) {
      const hole = Number(pieces[n]);
      text += safe(colours[hole] ?? defaults[hole]) + pieces[n + 1];
    }
    return text;
  };
};

/** An icon of one colour. */
export const solid = (wrap: Form, canvas: string, drawing: string, colour: string) => icon(wrap, canvas, [colour], (c) => fill(c, drawing));

const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };

// Some colours come from other people's records: they may hold anything, and must not bring elements of their own.
const safe = (colour: string) => String(colour).replace(/[&<>"]/g, (character) => ENTITIES[character]);

export const fill = (colour: string, ...drawings: string[]) => `<g fill="${safe(colour)}">${drawings.join('')}</g>`;

/** Both inside and edge. */
export const paint = (inside: string, edge: string, width: number, ...drawings: string[]) =>
  `<g fill="${safe(inside)}" stroke="${safe(edge)}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round">${drawings.join('')}</g>`;

export const stroke = (colour: string, width: number, ...drawings: string[]) => paint('none', colour, width, ...drawings);

export const move = (transform: string, ...drawings: string[]) => `<g transform="${transform}">${drawings.join('')}</g>`;

export const mirror = (width: number, ...drawings: string[]) => move(`translate(${width} 0) scale(-1 1)`, ...drawings);

export const path = (data: string) => `<path d="${data}"/>`;

const short = (value: number) => Number(value.toFixed(3));

/** Fits a shape into a box of the canvas, centred and in its own proportions. */
export const place = ([left, top, width, height, data]: Shape, boxWidth: number, boxHeight: number, x = 0, y = 0) => {
  const scale = Math.min(boxWidth / width, boxHeight / height);
  const dx = x + (boxWidth - width * scale) / 2 - left * scale;
  const dy = y + (boxHeight - height * scale) / 2 - top * scale;
  return `<path transform="translate(${short(dx)} ${short(dy)}) scale(${short(scale)})" d="${data}"/>`;
};

/** An icon of one shape that fills its canvas. */
export const single = (wrap: Form, width: number, height: number, shape: Shape, colour: string) =>
  solid(wrap, box(width, height), place(shape, width, height), colour);
