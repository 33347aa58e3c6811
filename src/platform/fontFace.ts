/** As styles name a face: a phone takes letters that it lacks from the system's own, as bold as the file says that it is. */
export const fontFace = (name: string, _weight?: '700'): { fontFamily: string; fontWeight?: '700' } => ({ fontFamily: name });
