/** Pictures that are drawn over and over, each kept in the size in which it is needed. */
export const createSprites = (loaded: () => void) => {
  const images = new Map<string, HTMLImageElement>();
  const sprites = new Map<string, HTMLCanvasElement>();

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

  /** Nothing until it has been loaded; then everything is drawn again. */
  return (address: string, size: number): HTMLCanvasElement | undefined => {
    const key = `${size} ${address}`;
    const known = sprites.get(key);
    if (known) return known;
    const image = imageOf(address);
    if (!image.complete || !image.naturalWidth) return undefined;
    const canvas = document.createElement('canvas');
    const scale = size / Math.max(image.naturalWidth, image.naturalHeight);
    [canvas.width, canvas.height] = [size, size];
    const [width, height] = [image.naturalWidth * scale, image.naturalHeight * scale];
    canvas.getContext('2d')!.drawImage(image, (size - width) / 2, (size - height) / 2, width, height);
    sprites.set(key, canvas);
    return canvas;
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
