import { without } from '../../core/without';
import { i18n } from '../../i18n';
import type { Thunk } from '../../store/access';
import { retractNodes } from '../files/actions';
import { objectsIn, updateRights } from '../files/objects';
import { PttAdapter } from '../pushToTalk/adapter';
import { refusalText } from '../transfers/failure';
import { notice } from '../view/notice';
import { GroupApi, type Reply } from './requests';
import { setByJid } from './selectors';
import { syncUsers } from './sync';
import type { IncomingAffiliates } from './types';
import { setGroupFilters } from './workspace';

/** Merges members into the lists of their sets, and fetches those of them that the store does not know. */
export const updateAffiliates =
  (sets: IncomingAffiliates): Thunk =>
  (dispatch) => {
    const entries = Object.values(sets).flat();
    dispatch(syncUsers(entries.flatMap(({ jid, type }) => (jid && type === 'user' ? [jid] : []))));
    dispatch({ type: 'UPDATE_AFFILIATIONS', sets });
  };

/** What I am in a set decides what I may do there; when I am nothing any more, its files go. */
export const updateMyAffiliation =
  (jid: string, myAffiliation: string): Thunk =>
  (dispatch, getState) => {
    const { rootNodeId, archiveNodeId } = setByJid(getState(), jid) ?? {};
    dispatch({ type: 'UPDATE_MY_AFFILIATION', jid, myAffiliation });
    const objects = objectsIn(getState(), jid);
    if (myAffiliation === 'none') dispatch(retractNodes([rootNodeId, archiveNodeId].filter((node) => node !== undefined)));
    // What it shares with another set of mine stays there, with the rights of the share alone.
    dispatch(updateRights(objects));
  };

/** Makes a set the one that I work in. */
export const toggleActiveGroup =
  (jid: string): Thunk =>
  (dispatch, getState) => {
    if (getState().activeGroups[0] === jid) return;
    PttAdapter.setChannel(jid);
    dispatch({ type: 'TOGGLE_ACTIVE_GROUP', jid });
  };

export const removeGroupFilters =
  (workspace: string): Thunk =>
  (dispatch, getState) =>
    void dispatch(setGroupFilters(without(getState().groupFilters, workspace)));

/** For what shows only when the server does it: a failure would look as if nothing had been pressed. */
const tellFailure =
  (request: Promise<Reply | undefined>): Thunk<Promise<void>> =>
  async (dispatch) => {
    const reply = await request;
    if (!reply) dispatch(notice(i18n.t('common:err:checkConnection')));
    else if (!reply.success) dispatch(notice(refusalText(reply)));
  };

/** Asks the members of a group to tell where they are. */
export const groupCheckout = (jid: string) => tellFailure(GroupApi.groupCheckout(jid));
/** The new mode comes back with the set's profile. */
export const setGroupMode = (group: string, mode: 'tactical' | 'normal') => tellFailure(GroupApi.setGroupMode({ group, mode }));
