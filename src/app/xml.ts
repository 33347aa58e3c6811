import { DOMParser as Parser, DOMImplementation, XMLSerializer, type Document, type Element, type Node } from '@xmldom/xmldom';

export { DOMImplementation, XMLSerializer };
export type { Document, Element, Node };

const refuse = (_level: string, message: string) => {
  throw new Error(message);
};

const notWellFormed = () => new DOMImplementation().createDocument('', 'parsererror');

/** Text that is not well formed gives a document whose root is "parsererror", on every platform. */
export class DOMParser {
  parseFromString(text: string, type = 'text/xml'): Document {
    try {
      return new Parser({ onError: refuse }).parseFromString(text, type);
    } catch {
      return notWellFormed();
    }
  }
}
