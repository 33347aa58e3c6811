/** As styles name a face: a phone takes letters that it lacks from the system's own. */
export const fontFace = (name: string) => name;
