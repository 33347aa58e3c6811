import { i18n } from '../i18n';
import { round } from './numbers';

export { getAlphabetLetter, pauseAfter, round } from './numbers';

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const noop = () => {};

// The first page needs these two, and would come with half of lodash for them.
/** The same keys with what `change` makes of their values. */
export const mapValues = <Entries extends object, Result>(
  record: Entries | undefined,
  change: (value: Entries[keyof Entries], key: string) => Result,
) => {
  const changed = {} as { [Key in keyof Entries]: Result };
  for (const key in record) changed[key] = change(record[key], key);
  return changed;
};

/** The entries that `isKept` says yes to. */
export const pickBy = <Value>(record: Readonly<Record<string, Value>> | undefined, isKept: (value: Value, key: string) => unknown) =>
  Object.fromEntries(Object.entries(record ?? {}).filter(([key, value]) => isKept(value, key))) as Record<string, Value>;

export const uuid = () =>
  'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, (place) => {
    const digit = Math.floor(Math.random() * 16);
    return (place === 'x' ? digit : (digit & 3) | 8).toString(16);
  });

let collator: { language: string | undefined; compare: (a: string, b: string) => number } | undefined;

/** Sorts as people of the current language do, "item 2" before "item 10". */
export const naturalSort = (a: unknown, b: unknown) => {
  const language = i18n.language || undefined;
  if (!collator || collator.language !== language) {
    const { compare } = new Intl.Collator(language?.replace('_', '-'), { numeric: true, ignorePunctuation: true });
    collator = { language, compare };
  }
  return collator.compare(String(a), String(b));
};

/** Whether what was typed is in one of the texts, in whatever case. */
export const isFound = (typed: string, ...texts: (string | null | undefined)[]) => {
  const search = typed.toLowerCase();
  return !search || texts.some((text) => text?.toLowerCase().includes(search));
};

const degrees = (value: number, positive: string, negative: string) =>
  `${Math.abs(Number(value.toPrecision(6)))}° ${value >= 0 ? positive : negative}`;

export const formatLatLon = (lat: number, lon: number) => `${degrees(lat, 'N', 'S')}, ${degrees(lon, 'E', 'W')}`;

export const formatNumber = (value: number, unit: string, decimals = 0) => `${round(value, decimals)}${unit}`;

export const wait = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

type TreeNode = { jid: string; children?: TreeNode[] };

export const flattenTree = <T extends TreeNode>(node: T, map = new Map<string, T>()) => {
  map.set(node.jid, node);
  for (const child of node.children ?? []) flattenTree(child as T, map);
  return map;
};

/** Failures of the phone's own services carry a code. */
export const isIOSError = (failure: unknown) => typeof failure === 'object' && failure !== null && 'code' in failure;

/** Template tag: an indented XML template over several lines becomes one line. */
export const minify = (pieces: TemplateStringsArray, ...values: unknown[]) =>
  String.raw({ raw: pieces }, ...values)
    .replace(/(["'])\r?\n\s*/g, '$1 ')
    .replace(/\r?\n\s*/g, '');
