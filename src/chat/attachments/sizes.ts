type Size = { width: number; height: number };

/** A picture as large as there is room, and no larger than it is. */
export const calculateImageThumbnailSize = ({ width, height }: Partial<Size>, room: number): Size => {
  if (!width || !height) return { width: 50, height: 50 };
  const scale = Math.min(1, room / Math.max(width, height));
  return { width: width * scale, height: height * scale };
};

const NARROWEST = 200;

/** A film likewise, but never narrower than its buttons. */
export const videoSize = ({ width, height }: Size, room: number): Size => {
  const [w, h] = [width || room, height || room];
  const scale = Math.min(1, room / Math.max(w, h));
  return w * scale < NARROWEST ? { width: NARROWEST, height: (NARROWEST * h) / w } : { width: w * scale, height: h * scale };
};

export const videoSizeBeforeLoad = (room: number) => Math.max(NARROWEST, room);
