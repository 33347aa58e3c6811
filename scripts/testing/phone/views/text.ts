import memoize from 'lodash/memoize';
import { parse } from 'opentype.js';
import { MeasureMode } from 'yoga-layout/load';
import { packageFolder } from '../sources';
import type { View } from './tree';
import { readFileSync } from 'node:fs';

const FONT = '@expo-google-fonts/lato/400Regular/Lato_400Regular.ttf';
/** As the phone's own font stands on its lines. */
const LINE = 1.172;
const SIZE = 14;

const font = memoize(() => {
  const { buffer } = new Uint8Array(readFileSync(packageFolder(FONT)));
  return parse(buffer);
});
/** Beside the size of the letters. */
const widthOf = memoize((letter: string) => font().charToGlyph(letter).advanceWidth! / font().unitsPerEm);

interface Word {
  width: number;
  height: number;
  isBreak: boolean;
}

/** The words of a text with what its parts say about their letters. */
const wordsOf = (view: View, size = SIZE, line?: number): Word[] => {
  if (view.kind !== 'RCTRawText') {
    const { fontSize = size, lineHeight = line } = view.props;
    return view.children.flatMap((child) => wordsOf(child, fontSize, lineHeight));
  }
  const height = line ?? size * LINE;
  return (String(view.props.text).match(/\n|[^\s]+\s?|\s/g) ?? []).map((word) => ({
    width: word === '\n' ? 0 : Array.from(word, widthOf).reduce((sum, width) => sum + width, 0) * size,
    height,
    isBreak: word === '\n',
  }));
};

/** How large a text gets: near enough to tell whether something fits, is covered, or lies outside. */
export const measureText = (view: View, width: number, mode: MeasureMode) => {
  const limit = mode === MeasureMode.Undefined ? Infinity : width;
  const lines = [{ width: 0, height: 0 }];
  for (const word of wordsOf(view)) {
    const last = lines.at(-1)!;
    const fits = last.width === 0 || last.width + word.width <= limit + 1;
    const current = fits && !word.isBreak ? last : { width: 0, height: 0 };
    if (current !== last) lines.push(current);
    current.width += word.width;
    current.height = Math.max(current.height, word.height);
  }
  const shown = lines.slice(0, view.props.numberOfLines || undefined);
  return {
    width: mode === MeasureMode.Exactly ? width : Math.min(Math.ceil(Math.max(...shown.map((line) => line.width))), limit),
    height: Math.ceil(shown.reduce((sum, line) => sum + line.height, 0)),
  };
};
