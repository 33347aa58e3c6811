/** Older servers know three line widths, by code. */
export const LEGACY_THICKNESS: Record<string, number> = { 1: 4, 2: 8, 3: 16 };

/** The code whose width in pixels is nearest; the thinner one of two. */
export const closestLegacyLineThickness = (width?: unknown) => {
  const distance = (code: string) => Math.abs(LEGACY_THICKNESS[code] - Number(width || 0));
  return Object.keys(LEGACY_THICKNESS).reduce((nearest, code) => (distance(code) < distance(nearest) ? code : nearest));
};
