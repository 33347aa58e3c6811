export const LineEnding = { None: 1, Arrow: 2, Dot: 3 } as const;

export const LINE_ENDINGS = [
  { value: LineEnding.None, label: 'none' },
  { value: LineEnding.Arrow, label: 'arrow' },
  { value: LineEnding.Dot, label: 'dot' },
] as const;

/** In pixels. */
export const THICKNESS = { min: 1, max: 48, presets: [4, 8, 16, 32].map((value) => ({ value, label: String(value) })) };

export type LineStyleValue = { start: number; end: number; thickness: number };
