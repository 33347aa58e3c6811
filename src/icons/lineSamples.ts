/*
 * Draws lines and their endings in two ways. The first entries are icons on a canvas of 70 by 32
 * that show the choices of width and ending; they combine ready-made bars, arrows and dots, and
 * the start variants are mirrored end variants. The last four are functions that work out a canvas
 * and a shape from colour, thickness and length, three of them with a rotation too, and pass both
 * to drawn.
 */
import { block, polygon, short } from './shapes';
import { box, DATA_URI, fill, form, icon, mirror, move, paint, path, size, svg, uri } from './svg';

const uriDeep = form(`\n    ${DATA_URI}`, '\n  ');

const YELLOW = '#ff5';

/** A line as wide as a choice for it shows it, in the middle of 70 by 32. */
const bar = (thickness: number, length = 69) => path(block(0.5, 16.5 - thickness / 2, length, thickness - 1));

/**
 * The line gets a stroke of 1 as well as its fill, which is why bar makes its block one unit
 * thinner. bar(8) runs from 12.5 to 19.5, and half a stroke on each side gives 12 to 20, centred
 * on 16. The ending is filled only.
 */
const sample = (line: string, ending = '') =>
  icon(uri, size(70, 32), [YELLOW], (colour) => paint(colour, colour, 1, line) + fill(colour, ending));
const sampleStart = (line: string, ending: string) => sample(mirror(70, line), mirror(70, ending));

const arrow = (length: number, height: number) =>
  path(polygon([[70 - length, 16 - height / 2], [70, 16], [70 - length, 16 + height / 2]])); // prettier-ignore
const dot = (radius: number) => `<circle cx="${70 - radius}" cy="16" r="${radius}"/>`;

const lite = bar(4);
const normal = bar(8);
const bold = bar(16);
/**
 * Bar and ending overlap so that no gap shows: this bar reaches 53 with its stroke, and the arrow
 * starts at 70 - 19 = 51. The const assertion keeps each pair a tuple, which TypeScript needs to
 * spread it into two parameters.
 */
const liteToArrow = [bar(4, 52), arrow(19, 16)] as const;
const normalToArrow = [bar(8, 50), arrow(22, 21)] as const;
const boldToArrow = [bar(16, 44), arrow(28, 31)] as const;
const liteToDot = [bar(4, 52), dot(10)] as const;
const normalToDot = [bar(8, 50), dot(12)] as const;
/**
 * A radius of 16 is the most that fits a canvas 32 high.
 */
const boldToDot = [bar(16, 44), dot(16)] as const;

/** A canvas that is exactly as large as what is drawn on it: nobody else gives these samples a size. */
const drawn = (wrap: typeof uri, width: number, height: number, colour: string, drawing: string) =>
  svg(wrap, `${size(width, height)} ${box(width, height)}`, fill(colour, drawing));
const rectangle = (x: number, y: number, width: number, height: number) =>
  `<rect x="${short(x)}" y="${short(y)}" width="${width}" height="${height}"/>`;

export const lineSamples = {
  lineWidthIconLite: sample(lite),
  lineWidthIconNormal: sample(normal),
  lineWidthIconBold: sample(bold),
  lineEndArrowLite: sample(...liteToArrow),
  lineEndArrowNormal: sample(...normalToArrow),
  lineEndArrowBold: sample(...boldToArrow),
  lineStartArrowLite: sampleStart(...liteToArrow),
  lineStartArrowNormal: sampleStart(...normalToArrow),
  lineStartArrowBold: sampleStart(...boldToArrow),
  lineEndDotLite: sample(...liteToDot),
  lineEndDotNormal: sample(...normalToDot),
  lineEndDotBold: sample(...boldToDot),
  lineStartDotLite: sampleStart(...liteToDot),
  lineStartDotNormal: sampleStart(...normalToDot),
  lineStartDotBold: sampleStart(...boldToDot),

  line: (colour: string = YELLOW, thickness: number = 12, length: number = 50) =>
    drawn(uri, length, thickness, colour, rectangle(0, 0, length, thickness)),
  lineEndingNoneRounded: (colour: string = YELLOW, thickness: number = 12, length: number = 50, rotation: number = 0) => {
    const radius = thickness / 2;
    // Only the left end is round: the arc leads from the lower edge back to the upper one through
    // x = 0. A rotation of 180 puts the round end on the right.
    const shape = path(`M${radius} 0H${length}V${thickness}H${radius}A${radius} ${radius} 0 0 1 ${radius} 0z`);
    return drawn(uri, length, thickness, colour, move(`rotate(${rotation} ${length / 2} ${radius})`, shape));
  },
  lineEndingArrow: (colour: string = YELLOW, thickness: number = 12, length: number = 50, rotation: number = 0) => {
    const half = thickness + 3;
    // With the defaults half is 15, so the canvas is 65 by 30, centre is 21 and middle is 15.
    const [width, height] = [half + length, Math.max(2 * half, thickness)];
    const [centre, middle] = [half + thickness / 2, height / 2];
    const reach = 0.866 * half;
    // The tip points left. With the defaults reach is 12.99, so the head runs from x = 8 to 34 and
    // from y = 0 to 30, and its three sides are all about 30 long.
    const head = path(polygon([[centre - reach, middle], [centre + reach, middle - half], [centre + reach, middle + half]])); // prettier-ignore
    const line = rectangle(centre, middle - thickness / 2, length, thickness);
    return drawn(uriDeep, width, height, colour, move(`rotate(${rotation} ${width / 2} ${middle})`, line, head));
  },
  lineEndingDot: (colour: string = YELLOW, thickness: number = 12, length: number = 50, rotation: number = 0) => {
    const radius = thickness + 2;
    const [width, height] = [radius + length, Math.max(2 * radius, thickness)];
    const middle = height / 2;
    const line = rectangle(radius, middle - thickness / 2, length, thickness);
    // With the defaults the radius is 14 and the circle's centre is at x = 20, so it covers 6 to
    // 34 and hides the line's start at 14.
    const end = `<circle cx="${radius + thickness / 2}" cy="${middle}" r="${radius}"/>`;
    return drawn(uriDeep, width, height, colour, move(`rotate(${rotation} ${width / 2} ${middle})`, line, end));
  },
};
