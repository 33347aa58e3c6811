import { mapValues, pickBy } from '../../core/utils';
import { getServerTime } from '../../net/xmpp/time';
import type { Thunk } from '../../store/access';
import { setContainersState } from '../files/objectSlices';
import { myGroups } from './selectors';

/** Takes the marks of new sets away. What lies in a set that has no cursors yet counts as seen, or it would be announced as new. */
export const clearAllNewGroups = (): Thunk => (dispatch, getState) => {
  const { containerState } = getState();
  const now = new Date(getServerTime()).toISOString();
  const seen = mapValues(
    pickBy(myGroups(getState()), (_, jid) => !containerState[jid]),
    () => ({ objects: now, objectNotifications: now, chatNotifications: now }),
  );
  if (Object.keys(seen).length > 0) dispatch(setContainersState(seen));
  dispatch({ type: 'CLEAR_ALL_NEW_GROUPS' });
};
