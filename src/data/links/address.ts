type JidClass = 'group' | 'incident' | 'object' | 'agency' | 'site' | 'srtype' | null;

/** A kind of entity stands for one class of JIDs, or for several under names; null is the class of users. */
type Kind = { jidClass: JidClass; my?: true } | { classes: Record<string, JidClass>; my?: true };

const KINDS = {
  chat: { classes: { group: 'group', incident: 'incident', user: null }, my: true },
  incident: { jidClass: 'incident' },
  user: { jidClass: null },
  file: { jidClass: 'object' },
  sitrep: { jidClass: 'object' },
  map: { jidClass: 'object', my: true },
  teamlist: { jidClass: 'group' },
  roster: { jidClass: 'group' },
  group: { classes: { group: 'group', incident: 'incident', user: null }, my: true },
  archive: { classes: { user: null, dept: 'agency', site: 'site' }, my: true },
  editor: { classes: { group: 'group', incident: 'incident', user: null, dept: 'agency', site: 'site' }, my: true },
} satisfies Record<string, Kind>;

export type DeepLinkKind = keyof typeof KINDS;
export type Refinements = Record<string, string>;
/** Where a link leads. Without an id it is the signed-in user's own entity. */
export type DeepLinkAddress = { kind: DeepLinkKind; class: string | null; id?: string; refinements?: Refinements };
type DeepLinkTarget = { type: 'entity'; payload: { domain: string; kind: DeepLinkKind; jid: string; refinements: Refinements } };

export const isDeepLinkKind = (kind: unknown): kind is DeepLinkKind => typeof kind === 'string' && Object.hasOwn(KINDS, kind);

// The id becomes part of a JID, and that part of a route: it must not be able to say more than who is meant.
const isId = (id: string) => /^[^@/?#&]+$/.test(id);

const refined = (address: DeepLinkAddress, refinements: Refinements): DeepLinkAddress =>
  Object.keys(refinements).length > 0 ? { ...address, refinements } : address;

const own = (kind: DeepLinkKind, refinements: Refinements): DeepLinkAddress | undefined =>
  (KINDS[kind] as Kind).my && refined({ kind, class: null }, refinements);

const decoded = (segments: string[]) => {
  try {
    return segments.map(decodeURIComponent);
  } catch {
    return [];
  }
};

/** The value of a repeated key is a list. */
export type Query = Record<string, string | string[]>;

const asText = (value: unknown) => (Array.isArray(value) ? value.join(',') : String(value));

/** "group/7" of a link such as ".../chat/group/7". */
export const parseAddress = (segments: string[], query: Query): DeepLinkAddress | undefined => {
  const [kind, ...rest] = decoded(segments);
  if (!isDeepLinkKind(kind)) return undefined;
  const refinements = Object.fromEntries(Object.entries(query).map(([key, value]) => [key, asText(value)]));
  if (rest.length === 0) return own(kind, refinements);
  const rule: Kind = KINDS[kind];
  const name = 'classes' in rule ? rest.shift()! : null;
  if (name !== null && 'classes' in rule && !Object.hasOwn(rule.classes, name)) return undefined;
  const [id, ...more] = rest;
  return id && isId(id) && more.length === 0 ? refined({ kind, class: name, id }, refinements) : undefined;
};

const splitJid = (jid: string) => {
  const [, id, domain] = /^([^@]+)@([^@]+)$/.exec(jid) ?? [];
  if (!id || !isId(id)) return undefined;
  const jidClass = (/^(group|incident|object|agency|site|srtype)\../.exec(domain)?.[1] ?? null) as JidClass;
  return { id, jidClass };
};

export const addressFromJid = (kind: unknown, jid: string | undefined, refinements: Refinements): DeepLinkAddress | undefined => {
  if (!isDeepLinkKind(kind)) return undefined;
  if (!jid) return own(kind, refinements);
  const parts = splitJid(jid);
  if (!parts) return undefined;
  const { id, jidClass } = parts;
  const rule: Kind = KINDS[kind];
  if ('jidClass' in rule) return rule.jidClass === jidClass ? refined({ kind, class: null, id }, refinements) : undefined;
  const name = Object.keys(rule.classes).find((key) => rule.classes[key] === jidClass);
  return name === undefined ? undefined : refined({ kind, class: name, id }, refinements);
};

/** All that a link says beside host, kind and JID, one level deep, as texts. */
export const flattenRefinements = (map: Record<string, unknown>): Refinements => {
  const flat: Refinements = {};
  const add = (key: string, value: unknown) => {
    if (value !== undefined && value !== null) flat[key] = asText(value);
  };
  for (const [key, value] of Object.entries(map)) {
    if (key === 'host' || key === 'kind' || key === 'jid') continue;
    if (value && typeof value === 'object' && !Array.isArray(value)) Object.entries(value).forEach(([inner, text]) => add(inner, text));
    else add(key, value);
  }
  return flat;
};

/** The entity's JID on the domain of the account that is signed in. */
export const toEnvelope = (address: DeepLinkAddress, domain: string, myJid?: string): DeepLinkTarget | undefined => {
  const { kind, id, refinements = {} } = address;
  const rule: Kind = KINDS[kind];
  const target = (jid: string): DeepLinkTarget => ({ type: 'entity', payload: { domain, kind, jid, refinements } });
  if (!id) return rule.my && myJid ? target(myJid) : undefined;
  const jidClass = 'jidClass' in rule ? rule.jidClass : rule.classes[address.class ?? ''];
  if (jidClass === undefined) return undefined;
  return target(jidClass ? `${id}@${jidClass}.${domain}` : `${id}@${domain}`);
};
