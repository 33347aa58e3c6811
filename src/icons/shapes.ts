// Path data of our own shapes. Holes run anticlockwise, so that they stay open when they are joined with what surrounds them.

const round = (turn: 0 | 1) => (x: number, y: number, radius: number) =>
  `M${x - radius} ${y}a${radius} ${radius} 0 1 ${turn} ${2 * radius} 0a${radius} ${radius} 0 1 ${turn} ${-2 * radius} 0z`;

export const disc = round(1);
export const hole = round(0);
export const ring = (x: number, y: number, radius: number, width: number) => disc(x, y, radius) + hole(x, y, radius - width);

export const block = (x: number, y: number, width: number, height = width) => `M${x} ${y}h${width}v${height}h${-width}z`;
export const gap = (x: number, y: number, width: number, height = width) => `M${x} ${y}v${height}h${width}v${-height}z`;
export const frame = (x: number, y: number, width: number, height: number, border: number) =>
  block(x, y, width, height) + gap(x + border, y + border, width - 2 * border, height - 2 * border);
