import { DOMImplementation, xmlText, type Element } from '../../core/xml';

const document = new DOMImplementation().createDocument('', '');

type Child = Element | string | number | undefined;

/** An element with its attributes and content. Children that are missing are left out. */
export const element = (name: string, attributes: Record<string, unknown> = {}, ...children: (Child | Child[])[]): Element => {
  const made = document.createElement(name);
  for (const [key, value] of Object.entries(attributes)) made.setAttribute(key, xmlText(String(value)));
  for (const child of children.flat()) {
    if (child === undefined) continue;
    made.appendChild(typeof child === 'object' ? child : document.createTextNode(xmlText(String(child))));
  }
  return made;
};

/** Whether an element can be named so. */
export const isElementName = (name: string) => /^[\p{L}_][\p{L}\p{M}\p{N}._\u00b7-]*$/u.test(name);
