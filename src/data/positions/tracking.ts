import isEqual from 'lodash/isEqual';
import pick from 'lodash/pick';
import { sameLogin } from '../../core/loginNumber';
import { TRACKING_AUTO, TRACKING_INCOGNITO, TRACKING_MANUAL, TRACKING_TACTICAL, type ResourceRecord, type TrackingMode } from './slices';
import { myGroups } from '../sets/selectors';
import { myPrimaryResource } from './selectors';
import { dispatch, state, type Thunk } from '../../store/access';
import { noop } from '../../core/utils';
import { i18n } from '../../i18n';
import { Alert } from '../../platform/alert';
import { getBattery } from '../../platform/battery';
import { CrashReporter } from '../../platform/crash';
import { DeviceLocationModule, type DeviceFix, type TrackingOptions } from '../../platform/deviceLocation';
import { androidApiLevel, checkPermission, Permissions, requestPermission } from '../../platform/permissions';
import { createSerial } from '../../platform/serial';
import { LocalDatabase } from '../../net/database';
import { XmppClient } from '../../net/xmpp/client';
import { keepLocation } from './backlog';
import { clearLocation, reportOwnLocation } from './publishing';
import type { LocationRecord } from './records';
import { myFullJid, updateMyLocation, updateMyResource } from './resources';

const settings = () => LocalDatabase.getTable('settings');
const now = () => new Date().toISOString();

export const sendOwnLocation = async (fullJid: string, record: LocationRecord, queueOnFailure = true) => {
  if (XmppClient.sendOwnLocation(record) || !queueOnFailure) return;
  await keepLocation({ full_jid: fullJid, locations: [record] });
};

const batteryFields = async () => {
  const battery = await getBattery().catch(() => undefined);
  return battery && { batteryIsCharging: battery.isCharging, batteryPercent: battery.percent };
};

/** The device has found out where it is. */
const handleLocation =
  ({ lon, lat, bearing, speed, accuracy, altitude }: DeviceFix): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const place = { timestamp: now(), mode: 'auto', source: 'gps', lon, lat, bearing, speed, accuracy, altitude };
    const battery = await batteryFields();
    // Its service may report once more after the log-out.
    if (!getState().me) return;
    dispatch(updateMyLocation(place));
    await sendOwnLocation(myFullJid(getState()), { ...place, ...battery });
  };

/** What the user is told before the system asks, once for each account. */
const QUESTIONS = [
  { permission: Permissions.ACCESS_FINE_LOCATION, since: 0, title: 'common:labels:location', text: 'common:msg:location' },
  {
    permission: Permissions.ACCESS_BACKGROUND_LOCATION,
    since: 29,
    title: 'common:labels:backgroundLocation',
    text: 'common:msg:backgroundLocation',
  },
].filter(({ since }) => androidApiLevel >= since);

const agrees = (title: string, text: string) =>
  new Promise<boolean>((answer) => {
    const buttons = [
      { text: i18n.t('common:actions:noThanks'), onPress: () => answer(false) },
      { text: i18n.t('common:actions:ok'), onPress: () => answer(true) },
    ];
    Alert.alert(i18n.t(title), i18n.t(text), buttons, { cancelable: false });
  });

const askForPermissions = async () => {
  for (const { permission, title, text } of QUESTIONS) {
    const asked = await settings()
      .get(permission)
      .catch(() => undefined);
    if (asked || (await checkPermission(permission)) === 'granted') continue;
    const answer = agrees(title, text);
    settings().set(permission, true).catch(CrashReporter.report);
    if (await answer) await requestPermission(permission);
  }
};

let running: TrackingOptions | undefined;

/** Whatever the answers were: the device knows best what it can deliver. */
const startLocationTracking = async (isFast: boolean, isWanted: () => boolean, anew: boolean) => {
  const { depts, defaultDept } = state();
  const dept = depts[defaultDept];
  if (!dept) throw new Error('Without a department nothing says how often to look for a position');
  const { locationReportFast = 5, locationReportSlow = 60 } = dept;
  const options = {
    interval: (isFast ? locationReportFast : locationReportSlow) * 1000,
    preferredAccuracy: dept.locationReportAccuracyPreferred,
    worstAcceptableAccuracy: dept.locationReportAccuracyWorst,
  };
  if (!anew && isEqual(options, running)) return;
  await askForPermissions();
  if (!isWanted()) return;
  running = options;
  DeviceLocationModule.startLocationTracking(options, noop);
};

export const stopLocationTracking = () => {
  running = undefined;
  DeviceLocationModule.stopLocationTracking(noop);
};

const ownLocation = async (record: ResourceRecord, timestamp?: string) => ({
  timestamp,
  mode: 'manual',
  source: 'gps',
  ...pick(record, 'accuracy', 'lat', 'lon', 'speed', 'bearing'),
  ...(await batteryFields()),
});

/** My last position stays where I have been, as if I had set it. */
export const sendManualMode = async () => {
  const mine = myPrimaryResource(state());
  if (!mine) return;
  if (mine.lat) dispatch(updateMyResource({ id: mine.full_jid, resource: { ...mine, mode: 'manual', source: 'gps' } }));
  await reportOwnLocation(await ownLocation(mine, now()));
};

/** The position that was set by hand holds until the device has found one. */
const sendTransitionToAutomaticMode = async () => {
  const mine = myPrimaryResource(state());
  if (!mine) return;
  dispatch(updateMyResource({ id: mine.full_jid, resource: { ...mine, mode: 'auto', accuracy: -1, timestamp: now() } }));
  if (mine.lat) await reportOwnLocation(await ownLocation(mine, mine.timestamp));
};

const isTactical = () => Object.values(myGroups(state())).some(({ mode }) => mode === 'tactical');

const isTracked = (mode: TrackingMode) => mode === TRACKING_AUTO || mode === TRACKING_TACTICAL;

const applyMode = async (mode: TrackingMode, isWanted: () => boolean, isChosen: boolean) => {
  const isFast = mode === TRACKING_TACTICAL || (mode === TRACKING_AUTO && isTactical());
  if (isTracked(mode)) {
    if (state().trackingMode === TRACKING_MANUAL) void sendTransitionToAutomaticMode();
    await startLocationTracking(isFast, isWanted, isChosen);
    if (!isWanted()) return;
  } else {
    stopLocationTracking();
    const mine = myFullJid(state());
    if (mode === TRACKING_INCOGNITO && state().resources[mine]) {
      // At once: when the server withdraws it, that must not look like a wish from another screen.
      dispatch({ type: 'CLEAR_LOCATION', id: mine });
      void clearLocation(mine);
    }
  }
  dispatch({ type: 'SET_TACTICAL_MODE', mode: isFast });
  if (isChosen) dispatch({ type: 'SET_TRACKING_MODE', mode });
};

const inTurn = createSerial();
let choices = 0;

const change = (work: (isWanted: () => boolean) => Promise<void>) => {
  const choice = choices;
  const current = sameLogin();
  return inTurn(() => work(() => choice === choices && current())).catch(CrashReporter.report);
};

/** One change at a time, since each may ask the user; one that a newer choice has overtaken has no effect. */
export const setTrackingMode = (mode: TrackingMode) => {
  choices += 1;
  return change(async (isWanted) => {
    if (isWanted()) await applyMode(mode, isWanted, true);
  });
};

/** At a connect the account's last choice holds again. It is no new one: what somebody chooses meanwhile counts. */
export const restoreTrackingMode = (isConnecting: () => boolean) =>
  change(async (isWanted) => {
    if (isWanted() && isConnecting()) await applyMode(state().trackingMode, isWanted, true);
  });

/** Sets that I have joined or left, or that have changed, may want to know more or less often where I am. */
export const checkTrackingMode = () =>
  change(async (isWanted) => {
    const { trackingMode } = state();
    if (isWanted() && isTracked(trackingMode)) await applyMode(trackingMode, isWanted, false);
  });

/** Somebody wants to know where I am now. */
export const forceLocationUpdate = () => {
  if (state().trackingMode !== TRACKING_MANUAL) DeviceLocationModule.checkInLocation();
};

DeviceLocationModule.addListener('deviceLocationReceived', (fix) => void dispatch(handleLocation(fix)).catch(CrashReporter.report));
