import { addFixListener, intervalOf, reportFix, type TrackingOptions } from './locationTypes';

export type { DeviceFix, TrackingOptions } from './locationTypes';

const longestSearchMs = 30_000;

let options: TrackingOptions | undefined;
let rounds: ReturnType<typeof setInterval> | undefined;
let endSearch = () => {};

/** Looks for a position until one is good enough, and reports the best one when the time is over. */
const search = (patienceMs: number, { preferredAccuracy = Infinity, worstAcceptableAccuracy = Infinity }: Partial<TrackingOptions>) => {
  endSearch();
  const source = globalThis.navigator?.geolocation;
  if (!source) return;
  let best: GeolocationCoordinates | undefined;
  const finish = () => {
    endSearch();
    if (best && best.accuracy <= worstAcceptableAccuracy) reportFix(best);
  };
  const watch = source.watchPosition(
    ({ coords }) => {
      if (!best || coords.accuracy <= best.accuracy) best = coords;
      if (best.accuracy <= preferredAccuracy) finish();
    },
    ({ code, PERMISSION_DENIED }) => code === PERMISSION_DENIED && endSearch(),
    { enableHighAccuracy: true },
  );
  const timer = setTimeout(finish, patienceMs);
  endSearch = () => {
    source.clearWatch(watch);
    clearTimeout(timer);
  };
};

const stop = () => {
  clearInterval(rounds);
  endSearch();
};

/** Positions of this device, as long as the page is open. */
export const DeviceLocationModule = {
  addListener: addFixListener,

  /** Starting it again changes the interval. */
  startLocationTracking(wanted: TrackingOptions, callback: () => void) {
    stop();
    options = wanted;
    const interval = intervalOf(wanted);
    const round = () => search(Math.min(interval, longestSearchMs), wanted);
    round();
    rounds = setInterval(round, interval);
    callback();
  },

  stopLocationTracking(callback: () => void) {
    stop();
    callback();
  },

  /** One position now. Somebody asks for it, so the best one counts, however rough it is. */
  checkInLocation() {
    search(longestSearchMs, { preferredAccuracy: options?.preferredAccuracy });
  },
};
