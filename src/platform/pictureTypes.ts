export type Size = { width: number; height: number };

/** What a picture becomes when it is drawn anew. */
export type Redrawing = {
  /** Clockwise, in degrees; a multiple of 90. */
  turn?: number;
  /** What is left of the turned picture, in shares of its width and height. */
  crop?: { left: number; top: number; width: number; height: number };
  /** No side is to be longer. */
  longest?: number;
};

/** In which pixels the turned picture is cut, and how large the result is. */
export const measure = (turned: Size, { crop = { left: 0, top: 0, width: 1, height: 1 }, longest = Infinity }: Redrawing) => {
  const pixels = (share: number, length: number) => Math.round(share * length);
  const left = pixels(crop.left, turned.width);
  const top = pixels(crop.top, turned.height);
  const width = Math.max(1, Math.min(pixels(crop.width, turned.width), turned.width - left));
  const height = Math.max(1, Math.min(pixels(crop.height, turned.height), turned.height - top));
  const scale = Math.min(1, longest / Math.max(width, height));
  const size = { width: Math.max(1, Math.round(width * scale)), height: Math.max(1, Math.round(height * scale)) };
  return { left, top, width, height, size };
};
