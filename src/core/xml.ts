import { DOMParser as Parser, DOMImplementation, XMLSerializer, type Document, type Element, type Node } from '@xmldom/xmldom';

export { DOMImplementation, XMLSerializer };
export type { Document, Element, Node };

// Not even escaped; they come along with text pasted from a PDF. Halves of characters are among them.
const FORBIDDEN = /[\u0000-\u0008\u000b\u000c\u000e-\u001f\ud800-\udfff\ufffe\uffff]/gu;

const oneLineBreak = (text: string) => text.replace(/\r\n?/g, '\n');

/** The text as XML brings it back: without the characters that it cannot hold, and with one kind of line break. */
export const xmlText = (text: string) => oneLineBreak(text.replace(FORBIDDEN, ''));

/** The first element of this name, at any depth. */
export const first = (parent: Document | Element, name: string): Element | undefined =>
  parent.getElementsByTagName(name).item(0) ?? undefined;

const refuse = (_level: string, message: string) => {
  throw new Error(message);
};

const notWellFormed = () => new DOMImplementation().createDocument('', 'parsererror');

/** Text that is not well formed gives a document whose root is "parsererror", on every platform. */
export class DOMParser {
  parseFromString(text: string, type = 'text/xml'): Document {
    try {
      // By itself it takes other characters for line breaks too. They come along with pasted text, and JSON has no line breaks in its texts.
      return new Parser({ onError: refuse, normalizeLineEndings: oneLineBreak }).parseFromString(text, type);
    } catch {
      return notWellFormed();
    }
  }
}
