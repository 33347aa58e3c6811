import { Accuracy, getCurrentPositionAsync, startLocationUpdatesAsync, stopLocationUpdatesAsync, type LocationObject } from 'expo-location';
import { defineTask } from 'expo-task-manager';
import { i18n } from '../i18n';
import { AppState } from './appState';
import { Background } from './background';
import { CrashReporter } from './crash';
import { addFixListener, intervalOf, reportFix, type TrackingOptions } from './locationTypes';

export type { DeviceFix, TrackingOptions } from './locationTypes';

const task = 'deviceLocation';

let options: TrackingOptions | undefined;
/** It never comes when the app had no permission yet as it was asked for, or the phone's positions were off. */
let hasCome = false;
/** The system lets the service begin only while the app is seen. */
let hasService = false;

defineTask<{ locations: LocationObject[] }>(task, async ({ data, error }) => {
  // The system goes on with it after the app has ended, and would start it again and again while nobody is signed in.
  if (!options) {
    await stopLocationUpdatesAsync(task).catch(() => undefined);
    return Background.stopPositions();
  }
  const worst = options.worstAcceptableAccuracy ?? Infinity;
  hasCome ||= !error;
  const fix = error ? undefined : data.locations.findLast(({ coords }) => (coords.accuracy ?? 0) <= worst);
  if (fix) reportFix(fix.coords);
});

const start = async (wanted: TrackingOptions) => {
  hasCome = false;
  hasService = AppState.current() === 'active';
  const foregroundService = { notificationTitle: 'Quelmira', notificationBody: i18n.t('mobile:showsLocation') };
  await startLocationUpdatesAsync(task, {
    accuracy: Accuracy.Highest,
    timeInterval: intervalOf(wanted),
    distanceInterval: 0,
    // Without it one that runs stays, and only the pace changes.
    ...(hasService && { foregroundService }),
  }).catch(() => undefined);
};

AppState.add((state) => {
  if (state === 'active' && options && !(hasCome && hasService)) void start(options);
});

/** Positions of this device. A service with a notification keeps them coming while the app is in the background. */
export const DeviceLocationModule = {
  addListener: addFixListener,

  /** Starting it again changes the interval. */
  startLocationTracking(wanted: TrackingOptions, callback: () => void) {
    options = wanted;
    start(wanted).then(callback);
  },

  stopLocationTracking(callback: () => void) {
    options = undefined;
    // It fails when nothing was started.
    stopLocationUpdatesAsync(task).then(callback, callback);
  },

  /** One position now. Somebody asks for it, so it counts however rough it is. */
  checkInLocation() {
    getCurrentPositionAsync({ accuracy: Accuracy.High }).then(({ coords }) => reportFix(coords), CrashReporter.report);
  },
};
