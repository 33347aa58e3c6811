import { naturalSort } from '../core/utils';
import type { ShareEntry } from '../data/files/types';
import groupSort from '../data/sets/sort';
import type { SetMap, SetRecord } from '../data/sets/types';

/** Somebody with whom an object is shared, with all that is known of a set. */
export type Share = SetRecord & ShareEntry & { incidentName?: string };

/** People first, then sets. A group stands below its incident, or names it where that is not among them. */
export const sharedSets = (entries: readonly ShareEntry[], sets: SetMap): Share[] => {
  const targets = new Set(entries.map((entry) => entry.shared_with));
  const shares = entries.map((entry) => {
    const jid = entry.shared_with;
    if (entry.type === 'user') return { ...entry, jid } as Share;
    const { incident = '' } = sets[jid] ?? {};
    return { ...sets[jid], ...entry, jid, incidentName: targets.has(incident) ? undefined : sets[incident]?.name } as Share;
  });
  const people = shares.filter(({ type }) => type === 'user').sort((a, b) => naturalSort(a.name ?? '', b.name ?? ''));
  const others = shares.filter(({ type }) => type !== 'user');
  return [...people, ...(groupSort(Object.fromEntries(others.map((share) => [share.jid, share]))) as Share[])];
};
