import { first, type Document, type Element } from '../../core/xml';

/** Reads one `items` element of a frame, if its node or its content is this handler's business. */
export type Handler = (items: Element, node: string) => void;

/** Elements are found by their written name at any depth, in the order of the text. */
export const all = (parent: Document | Element, name: string): Element[] => [...parent.getElementsByTagName(name)];

/** What lacks or makes no sense ends the reading of a frame. */
export const refuse = (reason: string): never => {
  throw new Error(`A pushed frame was refused: ${reason}`);
};

export const need = (parent: Document | Element, name: string) => first(parent, name) ?? refuse(`it lacks "${name}"`);
export const attribute = (element: Element | undefined, name: string) => element?.getAttribute(name) ?? '';

/** The texts of all elements below this one, by name. Of several the first counts; an empty one has none. */
export const textsOf = (parent: Element) => {
  const texts = new Map<string, string | undefined>();
  for (const element of all(parent, '*')) if (!texts.has(element.tagName)) texts.set(element.tagName, element.textContent || undefined);
  return (name: string) => texts.get(name);
};

export const jsonOf = (element: Element) => JSON.parse(element.textContent ?? '');

export const isJid = (value: unknown): value is string => typeof value === 'string' && value.includes('@');

/** "xmpp:bob@localhost" names what stands behind the colon. */
export const secondPart = (text: string) => text.split(':')[1] ?? '';

/** The node "group:g1@group.localhost:users" is about the users of that set. */
export const splitNode = (node: string) => {
  const [start, end] = [node.indexOf(':') + 1, node.lastIndexOf(':')];
  return { setJid: node.slice(start, end), kind: end >= start ? node.slice(end + 1) : '' };
};

/** "group:g1@group.localhost:objects?type=share" is the share container of that group. */
export const splitContainer = (node: string) => {
  const [kind, setJid, rest = ''] = node.split(':');
  const container = new URLSearchParams(rest.split('?')[1]).get('type') === 'archive' ? ('archive' as const) : ('share' as const);
  return { kind, setJid, container };
};
