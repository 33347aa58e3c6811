import { removeGroupFilters, toggleActiveGroup } from '../data/sets/actions';
import { endedHere } from '../data/sets/membership';
import { GroupApi } from '../data/sets/requests';
import type { SetRecord } from '../data/sets/types';
import { attempt } from '../data/transfers/failure';
import type { Thunk } from '../store/access';

/** Deletes or archives a set for everybody. Whoever works in it goes to the own workspace. Tells whether the server has done it. */
export const deactivate =
  ({ jid, type }: SetRecord, archive: boolean): Thunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    endedHere.add(jid);
    if (!(await dispatch(attempt(() => GroupApi.deactivate(type as 'group' | 'incident', jid, archive))))) {
      endedHere.delete(jid);
      return false;
    }
    dispatch(removeGroupFilters(jid));
    const { activeGroups, me } = getState();
    if (activeGroups[0] === jid) dispatch(toggleActiveGroup(me));
    return true;
  };
