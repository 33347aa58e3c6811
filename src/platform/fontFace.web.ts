/** As styles name a face: a browser would take letters that it lacks, such as Russian ones, from a thin face with serifs. */
export const fontFace = (name: string, fontWeight?: '700'): { fontFamily: string; fontWeight?: '700' } => ({
  fontFamily: `${name}, system-ui, sans-serif`,
  ...(fontWeight && { fontWeight }),
});
