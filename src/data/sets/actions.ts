import pick from 'lodash/pick';
import { without } from '../../core/without';
import type { Thunk } from '../../store/access';
import { retractNodes } from '../files/actions';
import { objectsIn, updateRights } from '../files/objects';
import { PttAdapter } from '../pushToTalk/adapter';
import { attempt } from '../transfers/failure';
import { GroupApi } from './requests';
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
    if (myAffiliation === 'none') {
      const { objects: before } = getState();
      dispatch(retractNodes([rootNodeId, archiveNodeId].filter((node) => node !== undefined)));
      // What lies in another set of mine, too, still lies here: its rights follow from that when I come back. Until then no push confirms it.
      const left = objects.flatMap((id) => getState().objects.get(id) ?? []);
      const places = (id: string) => pick(before.get(id), 'nodes', 'shared_with', 'shared_by_info');
      const shared = left.map((object) => [object.jid, { ...object, ...places(object.jid), synced: -1 }]);
      dispatch({ type: 'UPDATE_OBJECTS', objects: Object.fromEntries(shared) });
    }
    // There I have the rights of the share alone.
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

// These show only when the server does them: a failure that is not told would look as if nothing had been pressed.
/** Asks the members of a group to tell where they are. */
export const groupCheckout = (jid: string) => attempt(() => GroupApi.groupCheckout(jid));
/** The new mode comes back with the set's profile. */
export const setGroupMode = (group: string, mode: 'tactical' | 'normal') => attempt(() => GroupApi.setGroupMode({ group, mode }));
