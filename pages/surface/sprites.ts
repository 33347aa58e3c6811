import type { Position } from '../../src/data/drawings/pageContract';

/** So many directions are told apart: more cannot be seen in something so small. */
const DIRECTIONS = 48;

/** Pictures that are drawn over and over, each kept in the sizes and directions in which it is needed. */
export const createSprites = (loaded: () => void) => {
  const images = new Map<string, HTMLImageElement>();
  const sprites = new Map<string, Map<number, HTMLCanvasElement>>();

  const imageOf = (address: string) => {
    const known = images.get(address);
    if (known) return known;
    const image = new Image();
    image.crossOrigin = address.startsWith('data:') ? null : 'use-credentials';
    image.onload = loaded;
    // Whoever comes back to it later finds the connection better, perhaps.
    image.onerror = () => setTimeout(() => images.delete(address), 10_000);
    image.src = address;
    images.set(address, image);
    return image;
  };

  const draw = (image: HTMLImageElement, size: number, turn: number) => {
    const canvas = document.createElement('canvas');
    // Its corners need room when it is turned.
    canvas.width = canvas.height = turn === 0 ? size : Math.ceil(size * Math.SQRT2);
    const scale = size / Math.max(image.naturalWidth, image.naturalHeight);
    const [width, height] = [image.naturalWidth * scale, image.naturalHeight * scale];
    const context = canvas.getContext('2d')!;
    context.translate(canvas.width / 2, canvas.height / 2);
    context.rotate(turn);
    context.drawImage(image, -width / 2, -height / 2, width, height);
    return canvas;
  };

  /** Nothing until it has been loaded; then everything is drawn again. */
  const spriteOf = (address: string, size: number, angle: number) => {
    const direction = Math.round((angle / (2 * Math.PI)) * DIRECTIONS) % DIRECTIONS;
    const key = size * DIRECTIONS * 2 + direction;
    const known = sprites.get(address) ?? new Map<number, HTMLCanvasElement>();
    const sprite = known.get(key);
    if (sprite) return sprite;
    const image = imageOf(address);
    if (!image.complete || !image.naturalWidth) return undefined;
    const drawn = draw(image, size, (direction * 2 * Math.PI) / DIRECTIONS);
    sprites.set(address, known.set(key, drawn));
    return drawn;
  };

  return {
    /** Draws a picture with its middle at this place, so many pixels large. */
    paint: (context: CanvasRenderingContext2D, ratio: number, address: string, [x, y]: Position, size: number, angle = 0) => {
      const sprite = spriteOf(address, Math.round(size * ratio), angle);
      if (!sprite) return;
      const side = sprite.width / ratio;
      context.drawImage(sprite, x - side / 2, y - side / 2, side, side);
    },
  };
};

export type Sprites = ReturnType<typeof createSprites>;

/** The app's icons are texts around an SVG, encoded or not, and some have no size. */
export const svgAddress = (icon: string) => {
  const text = icon.includes('%23') ? decodeURIComponent(icon) : icon;
  const svg = text.slice(text.indexOf('<svg')).trim();
  const [root] = /^<svg[^>]*>/.exec(svg) ?? [''];
  const [, width, height] = /viewBox="\S+ \S+ (\S+) (\S+)"/.exec(root) ?? [];
  const isSized = !width || /\swidth=/.test(root);
  return `data:image/svg+xml,${encodeURIComponent(isSized ? svg : svg.replace('<svg', `<svg width="${width}" height="${height}"`))}`;
};
