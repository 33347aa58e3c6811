import { parse, SvgAst, type JsxAST, type SvgProps, type XmlAST } from 'react-native-svg';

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

const KEPT = 400;

type DrawingProps = Omit<SvgProps, 'style'> & { text: string };

/** A component that draws SVG markup, once the given function has had a look at it. */
export const createDrawing = (prepare: (root: XmlAST) => XmlAST) => {
  const drawings = new Map<string, JsxAST | null>();

  const read = (text: string) => {
    try {
      return parse(text, (root) => prepare(decodeAll(root)));
    } catch {
      // Markup that cannot be read draws nothing, and takes no screen down with it.
      return null;
    }
  };
  /** Lists draw the same icon in every row, so the drawings used last are kept. */
  const drawingOf = (text: string) => {
    const drawing = drawings.has(text) ? drawings.get(text)! : read(text);
    drawings.delete(text);
    drawings.set(text, drawing);
    if (drawings.size > KEPT) drawings.delete(drawings.keys().next().value!);
    return drawing;
  };
  const Drawing = ({ text, ...override }: DrawingProps) => <SvgAst ast={drawingOf(text)} override={override} />;
  return Drawing;
};
