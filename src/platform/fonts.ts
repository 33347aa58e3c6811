import { useFonts as useFontFiles, type FontSource } from 'expo-font';

/** Faces that the phone has by itself. */
export const systemFaces: Record<string, FontSource> = { TimesNewRomanPSMT: 'file:///system/fonts/NotoSerif-Regular.ttf' };

/** False until texts can be drawn with these fonts. Where a file cannot be read the system's own font serves. */
export const useFonts = (files: Record<string, FontSource>): boolean => {
  const [loaded, error] = useFontFiles(files);
  return loaded || error !== null;
};
