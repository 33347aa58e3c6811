import groupBy from 'lodash/groupBy';
import { naturalSort } from '../../core/utils';
import type { SetMap, SetRecord } from './types';

type Rule = (a: SetRecord, b: SetRecord) => number;

/** Those with the mark come first. */
const first =
  (mark: (set: SetRecord) => unknown): Rule =>
  (a, b) =>
    Number(!!mark(b)) - Number(!!mark(a));

const byName: Rule[] = [first(({ is_imt }) => is_imt), (a, b) => naturalSort(a.name ?? '', b.name ?? '')];
const byKind: Rule[] = [first(({ type }) => type === 'incident'), first(({ incident }) => incident), ...byName];

const sorted = (sets: SetRecord[], rules: Rule[]) =>
  sets.sort((a, b) => {
    for (const rule of rules) {
      const order = rule(a, b);
      if (order !== 0) return order;
    }
    return 0;
  });

/** The order of groups and incidents in every list: each incident is followed by its groups. A plain list comes out flat. */
export default function groupSort(sets: SetMap | SetRecord[]): SetRecord[] {
  if (Array.isArray(sets)) return sorted([...sets], byKind);
  // A set whose incident is not among them stands by itself, under the empty text.
  const { '': top = [], ...below } = groupBy(sets, ({ incident }) => (incident && incident in sets ? incident : ''));
  const childrenOf = ({ jid }: SetRecord) => sorted(below[jid] ?? [], byName).map((set) => ({ ...set, child: true }));
  return sorted(top, byKind).flatMap((set) => [set, ...childrenOf(set)]);
}
