import { View, type StyleProp, type ViewStyle } from 'react-native';
import { parse, SvgAst, type JsxAST, type SvgProps, type XmlAST } from 'react-native-svg';
import { inlineStyles } from 'react-native-svg/css';

const ENTITIES: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" };

const character = (code: number) => (code > 0 && code <= 0x10ffff ? String.fromCodePoint(code) : '\ufffd');

// All in one pass, or "&amp;lt;" would end as "<".
const decode = (text: string) =>
  text.replace(/&(?:#x([\da-f]+)|#(\d+)|(amp|lt|gt|quot|apos));/gi, (entity, hex, decimal, name) => {
    if (hex) return character(parseInt(hex, 16));
    return decimal ? character(Number(decimal)) : (ENTITIES[name] ?? entity);
  });

const decodeAll = (element: XmlAST) => {
  for (const [name, value] of Object.entries(element.props)) if (typeof value === 'string') element.props[name] = decode(value);
  element.children = element.children.map((child) => (typeof child === 'string' ? decode(child) : decodeAll(child)));
  return element;
};

const read = (text: string) => {
  try {
    return parse(text, (root) => inlineStyles(decodeAll(root)));
  } catch {
    // Markup that cannot be read draws nothing, and takes no screen down with it.
    return null;
  }
};

const KEPT = 400;
const drawings = new Map<string, JsxAST | null>();

/** Lists draw the same icon in every row, so the drawings used last are kept. */
const drawingOf = (text: string) => {
  const drawing = drawings.has(text) ? drawings.get(text)! : read(text);
  drawings.delete(text);
  drawings.set(text, drawing);
  if (drawings.size > KEPT) drawings.delete(drawings.keys().next().value!);
  return drawing;
};

type Props = Omit<SvgProps, 'style'> & { svgXmlData?: string | null; style?: StyleProp<ViewStyle> };

export const SvgUri = ({ svgXmlData, style, ...rest }: Props) => {
  // A property that is there but undefined would wipe out the size that the markup gives itself.
  const given = Object.fromEntries(Object.entries(rest).filter(([, value]) => value !== undefined));
  return <View style={style}>{svgXmlData ? <SvgAst ast={drawingOf(svgXmlData)} override={given} /> : null}</View>;
};
