import type { FontSource } from 'expo-font';
import { useEffect } from 'react';
import { LATO_LETTERS } from './letters';
import { CrashReporter } from './crash';
import { whenIdle } from './idle';

/** A browser draws a name that it does not know in its own serif face. */
export const systemFaces: Record<string, FontSource> = {};

const load = async ([name, address]: [string, FontSource]) => {
  // Each face is as bold as it is named: the browser makes none bolder.
  const face = await new FontFace(name, `url("${address}")`, { weight: '1 1000', unicodeRange: LATO_LETTERS }).load();
  document.fonts.add(face);
};

/** A browser draws texts at once, and again when the font has come. So the fonts come after the first page, not in its way. */
export const useFonts = (files: Record<string, FontSource>): boolean => {
  useEffect(() => {
    void whenIdle()
      .then(() => Promise.all(Object.entries(files).map(load)))
      .catch(CrashReporter.report);
  }, [files]);
  return true;
};
