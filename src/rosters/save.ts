import { preventAffiliationFlashMessages } from '../data/account/actions';
import { deliverPushes } from '../data/pushes';
import { isAsync } from '../data/sets/asyncEndpoints';
import { addSet } from '../data/sets/membership';
import { GroupApi } from '../data/sets/requests';
import { rosterLists, type Affiliations } from '../data/sets/rosterRules';
import { createIncidentGroupAndWait, IncidentApi, updateAffiliatesAndWait } from '../data/sets/serverTasks';
import { updateGroupFilters } from '../data/sets/workspace';
import { RequestError } from '../net/request';
import { i18n } from '../i18n';
import type { Dispatch, State, Thunk } from '../store/access';

export type Kind = 'group' | 'incident';
export type NewSet = {
  type: Kind;
  name: string;
  /** The incident to which a group is to belong. */
  parentJid?: string;
};

const request = (dept: string, { type, name, parentJid }: NewSet) => {
  if (parentJid) return createIncidentGroupAndWait(dept, name, parentJid, isAsync('CreateIncidentSubgroup'));
  return type === 'incident' ? IncidentApi.createIncident(dept, name) : GroupApi.createGroup(dept, name);
};

/** Creates a group or an incident in my department, and gives its JID. */
export const createSet = async (dispatch: Dispatch, dept: string, set: NewSet): Promise<string> => {
  const reply = await request(dept, set);
  const record = reply.result ?? reply.profile;
  if (!record?.jid) throw new RequestError('The server did not name the new set');
  const { jid } = record;
  dispatch(addSet({ [jid]: record }, set.type));
  dispatch(updateGroupFilters(jid, [jid]));
  return jid;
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
  const isSaid = !!reason && reason !== 'network';
  return { message: isSaid ? reason : i18n.t('common:err:updateFail', { name: i18n.t('common:labels:roster') }) };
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
