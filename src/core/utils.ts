// Each from its own file: the whole library would weigh as much as all of this app's first page.
import camelCase from 'lodash/camelCase';
import debounce from 'lodash/debounce';
import get from 'lodash/get';
import groupBy from 'lodash/groupBy';
import isEqual from 'lodash/isEqual';
import mapValues from 'lodash/mapValues';
import memoize from 'lodash/memoize';
import merge from 'lodash/merge';
import noop from 'lodash/noop';
import pick from 'lodash/pick';
import pickBy from 'lodash/pickBy';
import sortBy from 'lodash/sortBy';
import uniqBy from 'lodash/uniqBy';
import { i18n } from '../i18n';
import { round } from './numbers';

export { camelCase, debounce, get, groupBy, isEqual, mapValues, memoize, merge, noop, pick, pickBy, sortBy, uniqBy };
export { getAlphabetLetter, round } from './numbers';

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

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
