import { bareJid } from '../../core/jid';
import { without } from '../../core/without';
import { getServerTime } from '../../net/xmpp/time';
import type { State } from '../../store/access';
import { requestItems } from './itemQuery';
import type { SetRecord } from './types';

export type NewSet = {
  type: 'group' | 'incident';
  /** The incident to which a group is to belong. */
  parentJid?: string;
};

/** Clocks differ by so much at the most. */
export const TOLERANCE = 10_000;

/**
 * Gives what finds, by its possible names, a set of a department that I have made from now on, and that this phone did not know before:
 * two groups may bear one name.
 */
export const newSetFinder = ({ me, groups, incidents }: State, dept: string, { type, parentJid }: NewSet) => {
  const since = getServerTime();
  return async (names: string[]) => {
    const reply = await requestItems({ [dept]: { groups: 1, incidents: 1 } });
    const isMeant = ({ jid = '', name, creator = '', created = '', incident }: Partial<SetRecord>) =>
      !(jid in groups || jid in incidents) &&
      names.includes(name ?? '') &&
      bareJid(creator) === me &&
      (incident || undefined) === parentJid &&
      !(Date.parse(created) < since - TOLERANCE);
    const found = Object.values<Partial<SetRecord>>((type === 'incident' ? reply.incidents : reply.groups) ?? {}).find(isMeant);
    // What I am there is pushed, and has to be news then: my rights come with it.
    return found && without(found, 'myAffiliation');
  };
};
