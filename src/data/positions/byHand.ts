/*
 * Lets the user set or withdraw the own position. Both actions change the store first, then switch
 * tracking to manual and publish, without waiting for either.
 */
import type { Thunk } from '../../store/access';
import * as publisher from './publishing';
import { myFullJid, updateMyLocation } from './resources';
import { myPrimaryResource } from './selectors';
import { TRACKING_MANUAL } from './slices';
import { setTrackingMode } from './tracking';

const byHand = () => ({ timestamp: new Date().toISOString(), mode: 'manual', source: 'user', bearing: 0, speed: 0 });

/** I am nowhere, until I place myself or the device may report again. */
export const clearLocation = (): Thunk => (dispatch, getState) => {
  const id = myFullJid(getState());
  // Without a record there is nothing to blank, but the withdrawal below still goes out.
  if (getState().resources[id]) dispatch(updateMyLocation({ ...byHand(), lon: undefined, lat: undefined }));
  void setTrackingMode(TRACKING_MANUAL);
  void publisher.clearLocation(id);
};

/** I place myself on the map. */
export const deadReckonMe =
  ([lon, lat]: [number, number]): Thunk =>
  (dispatch, getState) => {
    // Without an own device there is nothing to place, and the tracking mode stays as it is.
    const mine = myPrimaryResource(getState());
    if (!mine) return;
    dispatch(updateMyLocation({ ...byHand(), lon, lat, accuracy: 1 }));
    void setTrackingMode(TRACKING_MANUAL);
    void publisher.deadReckon(mine.full_jid, [lon, lat]);
  };
