import { Align, Display, Edge, FlexDirection, Gutter, Justify, Overflow, PositionType, Wrap, type Node } from 'yoga-layout/load';
import type { Foreign } from '../engine';

/** What stands in styles as a word, beside the words that the layout engine has for it. */
const WORDS: Record<string, [setter: string, words: object]> = {
  alignContent: ['setAlignContent', Align],
  alignItems: ['setAlignItems', Align],
  alignSelf: ['setAlignSelf', Align],
  display: ['setDisplay', Display],
  flexDirection: ['setFlexDirection', FlexDirection],
  flexWrap: ['setFlexWrap', Wrap],
  justifyContent: ['setJustifyContent', Justify],
  overflow: ['setOverflow', Overflow],
  position: ['setPositionType', PositionType],
};
const LENGTHS = ['width', 'height', 'minWidth', 'minHeight', 'maxWidth', 'maxHeight', 'aspectRatio'];
const FLEX = ['flex', 'flexGrow', 'flexShrink', 'flexBasis'];
/** The later ones are more exact. */
const EDGES = {
  '': Edge.All,
  Horizontal: Edge.Horizontal,
  Vertical: Edge.Vertical,
  Left: Edge.Left,
  Right: Edge.Right,
  Top: Edge.Top,
  Bottom: Edge.Bottom,
  Start: Edge.Start,
  End: Edge.End,
};
const GAPS = { gap: Gutter.All, rowGap: Gutter.Row, columnGap: Gutter.Column };

const upper = (name: string) => name.charAt(0).toUpperCase() + name.slice(1);
const lower = (name: string) => name.charAt(0).toLowerCase() + name.slice(1);
const plain = (word: string) => word.replaceAll('-', '').toLowerCase();

/** Some views have other properties under these names. */
const isGiven = (value: unknown) => typeof value === 'number' || typeof value === 'string';

/** Tells the layout engine what the styles of a view say. */
export const applyStyle = (target: Node, props: Foreign, isRightToLeft: boolean) => {
  const node = target as unknown as Record<string, (...parameters: unknown[]) => void>;
  for (const [name, [setter, words]] of Object.entries(WORDS)) {
    if (!isGiven(props[name])) continue;
    const found = Object.entries(words).find(([word]) => plain(word) === plain(props[name]));
    if (found) node[setter](found[1]);
  }
  for (const name of [...LENGTHS, ...FLEX]) if (isGiven(props[name])) node[`set${upper(name)}`](props[name]);
  for (const [name, gutter] of Object.entries(GAPS)) if (isGiven(props[name])) node.setGap(gutter, props[name]);
  for (const [side, edge] of Object.entries(EDGES)) {
    // Where texts run from the right, the app's "left" is the start.
    const mirrored = { [Edge.Left]: Edge.Start, [Edge.Right]: Edge.End }[edge as number];
    const at = isRightToLeft && mirrored !== undefined ? mirrored : edge;
    const set = (setter: string, value: unknown) => isGiven(value) && node[setter](at, value);
    set('setMargin', props[`margin${side}`]);
    set('setPadding', props[`padding${side}`]);
    set('setBorder', props[`border${side}Width`]);
    set('setPosition', props[side ? lower(side) : 'inset']);
  }
};
