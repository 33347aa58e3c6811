import { useFonts as useFontFiles, type FontSource } from 'expo-font';

/** A browser draws a name that it does not know in its own serif face. */
export const systemFaces: Record<string, FontSource> = {};

/** A browser draws texts at once, and again when the font has come. */
export const useFonts = (files: Record<string, FontSource>): boolean => {
  useFontFiles(files);
  return true;
};
