import { LocalDatabase } from '../../net/database';
import { CrashReporter } from '../../platform/crash';
import type { State, Thunk } from '../../store/access';
import { syncResourceUsers } from '../sets/sync';
import { LocationUtils, type LocationRecord } from './records';
import { myPrimaryResource } from './selectors';
import type { ResourceUpdate } from './slices';
import { trailResources } from './trails';

/** My own user on this device. */
export const myFullJid = ({ me, myResource }: State) => `${me}/${myResource}`;

const storeResources =
  (resources: ResourceUpdate[]): Thunk =>
  (dispatch) => {
    dispatch({ type: 'BATCH_UPDATE_RESOURCES', resources });
    dispatch(trailResources(resources));
    dispatch(syncResourceUsers(resources));
  };

export const updateMyResource =
  (update: ResourceUpdate): Thunk =>
  (dispatch, getState) => {
    if (update.id === myFullJid(getState())) dispatch(storeResources([update]));
  };

/** Moves me, and remembers the place: the server's copy of it may be older. */
export const updateMyLocation =
  (fields: LocationRecord): Thunk =>
  (dispatch, getState) => {
    const mine = myPrimaryResource(getState());
    if (!mine) return;
    const location = LocationUtils.createLocation(fields);
    LocalDatabase.getTable('settings').set('location', location).catch(CrashReporter.report);
    dispatch(updateMyResource({ id: mine.full_jid, resource: { ...mine, ...location } }));
  };

/** Stores what the server tells of devices. Where this one is it knows best itself, unless I was placed by hand elsewhere. */
export const batchUpdateResources =
  (updates: ResourceUpdate[]): Thunk =>
  (dispatch, getState) => {
    const mine = myFullJid(getState());
    const others = updates.filter(({ id }) => id !== mine);
    for (const { id, resource } of updates) {
      if (id === mine && resource.mode === 'manual') dispatch(updateMyLocation(resource));
    }
    if (others.length > 0) dispatch(storeResources(others));
  };
