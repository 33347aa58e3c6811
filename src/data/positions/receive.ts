import { dispatch, state } from '../../store/access';
import type { Pushes } from '../pushes';
import { hasPlace } from './records';
import { batchUpdateResources, myFullJid } from './resources';
import { myPrimaryResource } from './selectors';
import { clearLocation, TRACKING_AUTO, TRACKING_INCOGNITO, TRACKING_MANUAL, type ResourceUpdate } from './slices';
import { notePushed } from './subscriptions';
import { setTrackingMode } from './tracking';

/** Somebody, or I on another screen, has set or taken away my position by hand: the phone must not go on reporting its own. */
const followMyPosition = (push: Pushes['resource']) => {
  const { trackingMode } = state();
  if ('retracted' in push) {
    const mine = myPrimaryResource(state());
    if (mine && hasPlace(mine)) void setTrackingMode(TRACKING_INCOGNITO);
  } else if (push.resource.mode === 'manual' && push.resource.source !== 'gps') {
    if (trackingMode === TRACKING_AUTO || trackingMode === TRACKING_INCOGNITO) void setTrackingMode(TRACKING_MANUAL);
  }
};

export const receiveResources = (pushes: Pushes['resource'][]) => {
  const mine = myFullJid(state());
  const updates: ResourceUpdate[] = [];
  const retracted = new Set<string>();
  for (const push of pushes) {
    notePushed(push);
    if (push.id === mine) followMyPosition(push);
    if ('retracted' in push) retracted.add(push.id);
    else {
      updates.push(push);
      if ('lat' in push.resource) retracted.delete(push.id);
    }
  }
  dispatch(batchUpdateResources(updates));
  for (const id of retracted) dispatch(clearLocation(id));
};
