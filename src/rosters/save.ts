import { preventAffiliationFlashMessages } from '../data/account/actions';
import { ProfileApi } from '../data/account/profileApi';
import { deliverPushes } from '../data/pushes';
import { isAsync } from '../data/sets/asyncEndpoints';
import { addSet } from '../data/sets/membership';
import { newSetFinder, type NewSet } from '../data/sets/newSet';
import { GroupApi } from '../data/sets/requests';
import { rosterLists, type Affiliations } from '../data/sets/rosterRules';
import { createIncidentGroupAndWait, IncidentApi, updateAffiliatesAndWait } from '../data/sets/serverTasks';
import type { SetRecord } from '../data/sets/types';
import { updateGroupFilters } from '../data/sets/workspace';
import { failureText } from '../data/transfers/failure';
import { makeOnce } from '../net/makeOnce';
import { RequestError } from '../net/request';
import { i18n } from '../i18n';
import type { Dispatch, State, Thunk } from '../store/access';

export type Kind = NewSet['type'];

const request = (dept: string, { type, parentJid }: NewSet, name: string) => {
  if (parentJid) return createIncidentGroupAndWait(dept, name, parentJid, isAsync('CreateIncidentSubgroup'));
  return type === 'incident' ? IncidentApi.createIncident(dept, name) : GroupApi.createGroup(dept, name);
};

/** Gives what creates a group or an incident in my department, once however often and under whatever name it is called. It tells the JID. */
export const createSet =
  (set: NewSet): Thunk<(name: string) => Promise<string>> =>
  (dispatch, getState) => {
    const { defaultDept } = getState();
    const findNew = newSetFinder(getState(), defaultDept, set);
    const adopt = (record: Partial<SetRecord>) => {
      const { jid } = record;
      if (!jid) throw new RequestError('The server did not name the new set');
      dispatch(addSet({ [jid]: record }, set.type));
      dispatch(updateGroupFilters(jid, [jid]));
      return jid;
    };
    return makeOnce({
      make: async (name: string) => {
        const { result, profile } = await request(defaultDept, set, name);
        return adopt(result ?? profile ?? {});
      },
      find: async (names) => {
        const found = await findNew(names);
        return found && adopt(found);
      },
      change: (jid, name) => ProfileApi.sendProfile(jid, { name }),
    });
  };

/** Gives a set its whole roster. The result names those whom the server did not let in. */
export const saveRoster = async (kind: Kind, jid: string, roster: Affiliations): Promise<string[]> => {
  const waits = isAsync(kind === 'incident' ? 'IncidentAffils' : 'GroupAffils');
  const { success, reason, not_permitted_users: refused } = await updateAffiliatesAndWait(kind, rosterLists(jid, roster), true, waits);
  if (!success && !refused) throw new RequestError('The server did not agree', { status: 200, reason });
  return refused ?? [];
};

/** What became of a roster, in words; where it has been saved also the set, and whom the server did not let in. */
export type Outcome = { message: string; saved?: { jid: string; refused: string[] } };

/** Why a roster was not saved: the server's own words, where it has any. "network" is none of them. */
export const rosterFailure = (error: unknown): Outcome => {
  const { reason } = error as { reason?: string };
  if (reason && reason !== 'network') return { message: reason };
  const message = i18n.t('common:err:updateFail', { name: i18n.t('common:labels:roster') });
  const isTold = error instanceof RequestError && error.status !== 200;
  return { message: isTold ? `${message}\n${failureText(error)}` : message };
};

/** What a person does to a roster is no news to that person. Gives nothing when the person has signed out meanwhile. */
export const withoutNews =
  (work: (dispatch: Dispatch, getState: () => State) => Promise<Outcome>): Thunk<Promise<Outcome | undefined>> =>
  async (dispatch, getState) => {
    dispatch(preventAffiliationFlashMessages(true));
    const outcome = await work(dispatch, getState);
    // What has been pushed about it may still be waiting for more.
    deliverPushes();
    dispatch(preventAffiliationFlashMessages(false));
    return outcome;
  };
