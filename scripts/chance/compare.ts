import isEqual from 'lodash/isEqual';
import isPlainObject from 'lodash/isPlainObject';
import type { Sight } from './app/sight';

/** Of these a phone may know more than somebody sees who has just signed in. */
const GROWING = new Set(['people', 'departments', 'teamLists']);

const show = (value: unknown) => JSON.stringify(value)?.slice(0, 200) ?? 'nothing';

const differences = (path: string, shown: any, wanted: any): string[] => {
  if (isEqual(shown, wanted)) return [];
  if (!isPlainObject(shown) || !isPlainObject(wanted)) return [`${path}: ${show(shown)} instead of ${show(wanted)}`];
  return Object.keys({ ...shown, ...wanted }).flatMap((key) => differences(`${path} › ${key}`, shown[key], wanted[key]));
};

/** A phone knows a conversation from some message on, and from there without a gap. */
const conversation = (shown: Record<string, unknown> = {}, wanted: Record<string, unknown>) => {
  const oldest = Math.min(...Object.keys(shown).map(Number).filter(Number.isFinite), Number(Object.keys(wanted).at(-10) ?? 0));
  return Object.fromEntries(Object.entries(wanted).filter(([id]) => !(Number(id) < oldest)));
};

/** What a phone shows in another way than it should. */
export const compare = (shown: Sight, wanted: Sight): string[] =>
  Object.keys(wanted).flatMap((subject) => {
    const names = Object.keys(GROWING.has(subject) ? wanted[subject] : { ...shown[subject], ...wanted[subject] });
    return names.flatMap((name) => {
      const [is, should] = [shown[subject][name], wanted[subject][name]] as any[];
      const title = (should ?? is)?.name;
      return differences(
        `${subject} › ${name}${title ? ` "${title}"` : ''}`,
        is,
        subject === 'conversations' && should ? conversation(is, should) : should,
      );
    });
  });
