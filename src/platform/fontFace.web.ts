/** As styles name a face: a browser would take letters that it lacks, such as Russian ones, from a face with serifs. */
export const fontFace = (name: string) => `${name}, system-ui, sans-serif`;
