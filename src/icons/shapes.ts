// Path data of our own shapes. Where two of them share a path, the inner one is cut out of the outer one.

type Point = readonly [x: number, y: number];

export const short = (value: number) => Number(value.toFixed(2));

export const disc = (x: number, y: number, radius: number) =>
  `M${short(x - radius)} ${short(y)}a${radius} ${radius} 0 1 1 ${2 * radius} 0a${radius} ${radius} 0 1 1 ${-2 * radius} 0z`;
export const ring = (x: number, y: number, radius: number, width: number) => disc(x, y, radius) + disc(x, y, short(radius - width));

/** A closed line through points, its corners cut off by a curve when they get a length. */
export const polygon = (points: Point[], corner = 0) => {
  const towards = ([x, y]: Point, [toX, toY]: Point) => {
    const part = corner / Math.hypot(toX - x, toY - y);
    return `${short(x + (toX - x) * part)} ${short(y + (toY - y) * part)}`;
  };
  const corners = points.map((point, n) => {
    const before = points.at(n - 1)!;
    const after = points[(n + 1) % points.length];
    return corner ? `${towards(point, before)}Q${short(point[0])} ${short(point[1])} ${towards(point, after)}` : point.map(short).join(' ');
  });
  return `M${corners.join('L')}z`;
};

export const block = (x: number, y: number, width: number, height = width, corner = 0) =>
  polygon([[x, y], [x + width, y], [x + width, y + height], [x, y + height]], corner); // prettier-ignore

export const frame = (x: number, y: number, width: number, height: number, border: number, corner = 0) =>
  block(x, y, width, height, corner) + block(x + border, y + border, width - 2 * border, height - 2 * border, Math.max(0, corner - border));

const polar = (x: number, y: number, radius: number, angle: number): Point => [x + radius * Math.sin(angle), y - radius * Math.cos(angle)];

/** Points around a centre, the first one on top; `radii` take turns. */
const around = (x: number, y: number, count: number, ...radii: number[]) =>
  Array.from({ length: count }, (_, n) => polar(x, y, radii[n % radii.length], (2 * Math.PI * n) / count));

export const star = (x: number, y: number, radius: number) => polygon(around(x, y, 10, radius, radius * 0.42));
export const pentagon = (x: number, y: number, radius: number, corner = 0) => polygon(around(x, y, 5, radius), corner);

/** A plus sign. */
export const plus = (x: number, y: number, length: number, width: number) => {
  const [e, s] = [length / 2, width / 2];
  const corners = [[-s, -e], [s, -e], [s, -s], [e, -s], [e, s], [s, s], [s, e], [-s, e], [-s, s], [-e, s], [-e, -s], [-s, -s]]; // prettier-ignore
  return polygon(corners.map(([dx, dy]) => [x + dx, y + dy]));
};

const TOOTH = [[-0.26, 0.76], [-0.14, 1], [0.14, 1], [0.26, 0.76]]; // prettier-ignore

/** A toothed wheel without its hub. */
export const cog = (x: number, y: number, radius: number) =>
  polygon(Array.from({ length: 8 }, (_, n) => TOOTH.map(([turn, reach]) => polar(x, y, radius * reach, (n * Math.PI) / 4 + turn))).flat());

// These outlines are written in relative steps without arcs, so that they scale by their numbers alone. They start at the top, in the middle.
const outline =
  (steps: string) =>
  (x: number, y: number, scale = 1) =>
    `M${short(x)} ${short(y)}${steps.replace(/-?(\d+\.?\d*|\.\d+)/g, (step) => ` ${short(Number(step) * scale)}`)}z`;

/** 16 by 16. */
export const person = outline('c2.2 0 4 1.8 4 4s-1.8 4-4 4-4-1.8-4-4 1.8-4 4-4zm-8 16v-2c0-2.2 3.6-4 8-4s8 1.8 8 4v2');
/** 10 by 16, its hole 4 across. */
export const solidPin = outline('c2.8 0 5 2.2 5 5 0 3.6-2.7 7.1-5 11-2.3-3.9-5-7.4-5-11 0-2.8 2.2-5 5-5');
export const pin = (x: number, y: number, scale = 1) => solidPin(x, y, scale) + disc(x, y + 5 * scale, short(2 * scale));
/** 18 by 14. */
export const crown = outline('l4 6 5-3-2 11h-14l-2-11 5 3');

/** A log of positions, 38 by 37: a track with a handle that points right, and bars of different lengths. */
export const trackLog =
  'M2.5 0H6v10.5H2.5zM2.5 26.5H6V37H2.5zM1 13h6l5.5 5.5L7 24H1a1 1 0 0 1-1-1v-9a1 1 0 0 1 1-1z' +
  [[14.5, 0, 18], [14.5, 8, 23.5], [16, 16, 14], [14.5, 24, 20], [14.5, 32, 12]].map(([x, y, length]) => block(x, y, length, 5, 1)).join(''); // prettier-ignore

/** A waste bin with a handle on its lid and three slots, 25.14 by 33.37. */
export const wasteBin =
  'M9 0h7.1a1.5 1.5 0 0 1 1.5 1.5V3.4h7.5v3.8H0V3.4h7.5V1.5A1.5 1.5 0 0 1 9 0z' +
  'M1.8 9.4h21.5l-1.4 21.5a2.7 2.7 0 0 1-2.7 2.5H5.9a2.7 2.7 0 0 1-2.7-2.5z' +
  block(6.6, 13, 2.3, 16.5, 1) +
  block(11.4, 13, 2.3, 16.5, 1) +
  block(16.2, 13, 2.3, 16.5, 1);

/** An upright sheet of paper whose upper right corner is missing, and the fold that takes its place. */
export const sheet = (width: number, height: number, inset = 0) => {
  const [right, bottom] = [width - inset, height - inset];
  const corners = [[inset, inset], [width * 0.64, inset], [right, width * 0.36], [right, bottom], [inset, bottom]] satisfies Point[]; // prettier-ignore
  return polygon(corners, width * 0.06);
};
export const fold = (width: number, inset = 0) =>
  `M${short(width * 0.64)} ${inset}V${short(width * 0.36)}H${short(width - inset)}${inset ? '' : 'z'}`;

/** A closed folder with a tab at its upper right, 44.91 by 33.55. */
export const folder = 'M3 4.5h19.5l3.8-3.7A2.7 2.7 0 0 1 28.2 0h13.7a3 3 0 0 1 3 3v27.55a3 3 0 0 1-3 3H3a3 3 0 0 1-3-3V7.5a3 3 0 0 1 3-3z';

/** Lines to be stroked: a globe with meridians and parallels. */
export const globe = (x: number, y: number, radius: number) => {
  const [wide, high] = [short(radius * 0.87), short(radius * 0.5)];
  return (
    disc(x, y, radius) +
    `M${x} ${short(y - radius)}v${2 * radius}M${short(x - radius)} ${y}h${2 * radius}M${short(x - wide)} ${y - high}h${2 * wide}m0 ${2 * high}h${-2 * wide}` +
    `M${x} ${short(y - radius)}a${high} ${radius} 0 0 0 0 ${2 * radius}a${high} ${radius} 0 0 0 0 ${-2 * radius}`
  );
};
