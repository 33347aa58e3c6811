import { without } from '../../core/without';
import { slice } from '../../store/slice';
import type { AffiliateEntry, IncomingAffiliate, IncomingAffiliates, InviteMap } from './types';

type MemberAction =
  | { type: 'UPDATE_AFFILIATIONS'; sets: IncomingAffiliates }
  | { type: 'SET_AFFILIATIONS_FETCHED'; jid: string | string[]; value?: boolean }
  | { type: 'INVITES/ADD'; payload: InviteMap }
  | { type: 'INVITES/DELETE'; payload: Invitation[] }
  | { type: 'UNSYNC_STATE' };

type Invitation = { inviteeId: string; targetId: string };

const empty = () => ({});

export const memberOf = ({ member, user, jid }: IncomingAffiliate) => member ?? user ?? jid ?? '';

const normalised = (entry: IncomingAffiliate): AffiliateEntry => {
  const name = memberOf(entry);
  return { affiliation: entry.affiliation ?? '', invited: entry.invited, member: name, user: name, jid: name };
};

/** Set → its members. What arrives is merged in by member; "none" removes one. */
export const affiliations = slice<Record<string, AffiliateEntry[]>, MemberAction>(
  {},
  {
    UPDATE_AFFILIATIONS: (current, { sets }) => {
      const next = { ...current };
      for (const jid of Object.keys(sets)) {
        if (sets[jid].length === 0) continue;
        const entries = sets[jid].map(normalised);
        const named = new Set(entries.map(({ member }) => member));
        const others = (current[jid] ?? []).filter(({ member }) => !named.has(member));
        next[jid] = others.concat(entries.filter(({ affiliation }) => affiliation !== 'none'));
      }
      return next;
    },
    CLEAR_STATE: empty,
  },
);

/** Whether the whole member list of a set has been fetched since the connection was last lost, or the last question about it has failed. */
export const fetchedAffiliations = slice<Record<string, boolean | undefined>, MemberAction>(
  {},
  {
    SET_AFFILIATIONS_FETCHED: (current, { jid, value }) => {
      const next = { ...current };
      for (const one of [jid].flat()) next[one] = value;
      return next;
    },
    UNSYNC_STATE: empty,
    CLEAR_STATE: empty,
  },
);

export const invites = slice<InviteMap, MemberAction>(
  {},
  {
    'INVITES/ADD': (current, { payload }) => {
      const next = { ...current };
      for (const target of Object.keys(payload)) next[target] = { ...current[target], ...payload[target] };
      return next;
    },
    'INVITES/DELETE': (current, { payload }) => {
      const next = { ...current };
      for (const { inviteeId, targetId } of payload) {
        if (next[targetId]) next[targetId] = without(next[targetId], inviteeId);
      }
      return next;
    },
    CLEAR_STATE: empty,
  },
);

const action = <A extends MemberAction>(record: A) => record;

export const setAffiliationsFetched = (jid: string | string[], value?: boolean) => action({ type: 'SET_AFFILIATIONS_FETCHED', jid, value });

export const InviteActions = {
  add: (payload: InviteMap) => action({ type: 'INVITES/ADD', payload }),
  delete: (payload: Invitation[]) => action({ type: 'INVITES/DELETE', payload }),
};
