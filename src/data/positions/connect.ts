import { CrashReporter } from '../../platform/crash';
import { dispatch, state } from '../../store/access';
import type { Step } from '../connection';
import { LocationUtils, type LocationRecord } from './records';
import { myFullJid, updateMyResource } from './resources';
import { myPrimaryResource } from './selectors';
import { TRACKING_INCOGNITO, TRACKING_MANUAL, type ResourceRecord } from './slices';
import { restoreTrackingMode, sendOwnLocation } from './tracking';

export const createMyResource: Step = () => {
  const { resources, defaultDept } = state();
  const id = myFullJid(state());
  const resource = { ...resources[id], full_jid: id, timestamp: new Date().toISOString(), presence: 'online', dept: defaultDept };
  dispatch(updateMyResource({ id, resource }));
};

/** Nobody waits for it: it may ask about permissions. */
export const restoreTracking: Step = ({ isWanted }) => void restoreTrackingMode(isWanted);

const ownLocation = (resource: ResourceRecord, trackingMode: string): LocationRecord & { no_loc?: string } => {
  const { timestamp, source, lat, lon, speed, bearing, altitude, isEmergency } = resource;
  const accuracy = Number.isFinite(Number(resource.accuracy ?? NaN)) ? Number(resource.accuracy) : undefined;
  const mode = source ? (resource.mode ?? (trackingMode === TRACKING_MANUAL ? 'manual' : 'auto')) : 'manual';
  const record = { timestamp, mode, source: source ?? 'user', accuracy, altitude, lat, lon, speed, bearing, isEmergency };
  return lat && lon ? record : { ...record, no_loc: 'True' };
};

/** The server may have forgotten where I am while I was away. */
export const sendMyResource: Step = () => {
  const { trackingMode } = state();
  const mine = myPrimaryResource(state());
  // A phone that has just been started has yet to learn where its owner was, and must not take that from everybody's map.
  if (!mine || (!mine.source && trackingMode !== TRACKING_INCOGNITO)) return;
  const record = ownLocation(mine, trackingMode);
  if (LocationUtils.isValid(record)) sendOwnLocation(mine.full_jid, record, false).catch(CrashReporter.report);
};
