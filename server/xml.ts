import { DOMParser, XMLSerializer, type Element } from '@xmldom/xmldom';

export interface Xml {
  xml: string;
}

// Line breaks would reach the reader as blanks or change their form; the rest of the control characters XML cannot carry at all.
const escape = (text: string) =>
  text
    .replace(/[&<>"\r\n\t]/g, (character) => `&#${character.charCodeAt(0)};`)
    .replace(/[^\t\n\r\u{20}-\u{D7FF}\u{E000}-\u{FFFD}\u{10000}-\u{10FFFF}]/gu, '');

/** An element as text. Texts among the children are escaped, other elements stand as they are, missing ones are left out. */
export const element = (
  name: string,
  attributes: Record<string, string | number | null | undefined> = {},
  ...children: (Xml | string | false | null | undefined)[]
): Xml => {
  const written = Object.entries(attributes).flatMap(([key, value]) => (value == null ? [] : [` ${key}="${escape(String(value))}"`]));
  const content = children.flatMap((child) => (child ? [typeof child === 'string' ? escape(child) : child.xml] : [])).join('');
  return { xml: content ? `<${name}${written.join('')}>${content}</${name}>` : `<${name}${written.join('')}/>` };
};

/** The root element of a text, or none when it is not well formed. */
export const parse = (text: string): Element | undefined => {
  try {
    const parser = new DOMParser({
      onError: (_level, message) => {
        throw new Error(message);
      },
    });
    return parser.parseFromString(text, 'text/xml').documentElement ?? undefined;
  } catch {
    return undefined;
  }
};

export const serialize = (node: Element): Xml => ({ xml: new XMLSerializer().serializeToString(node) });

export const firstIn = (node: Element, name: string) => node.getElementsByTagName(name)[0] as Element | undefined;
