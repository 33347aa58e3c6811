import { naturalSort } from '../core/utils';
import { ACTION } from '../data/files/actionRules';
import { FileSystem } from '../data/files/fileSystem';
import type { ObjectEntry } from '../data/files/objectIndex';
import type { ShareEntry } from '../data/files/types';
import groupSort from '../data/sets/sort';
import type { SetMap, SetRecord } from '../data/sets/types';
import { i18n } from '../i18n';
import type { Thunk } from '../store/access';

const READ_ONLY = new Set([ACTION.SHARE_READ_ONLY]);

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

/** Lets somebody read an object. Gives the reason when it is not done. */
export const shareWith =
  (target: string, object: ObjectEntry): Thunk<Promise<string | undefined>> =>
  async (_, getState) => {
    // Where the rules allow no share, nothing is sent and nobody told.
    let failure: string | undefined = i18n.t('common:err:sorrySomethingWrong');
    const outcome = { onSuccess: () => (failure = undefined), onFailure: (reason: string) => (failure = reason) };
    await FileSystem.send(target, undefined, [object], READ_ONLY, outcome, ({ actions: [action] }) => ({ action, forAll: true }));
    // Whoever has signed out meanwhile is not told any more.
    getState();
    return failure;
  };
