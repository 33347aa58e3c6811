import { addFixListener, intervalOf, reportFix, type TrackingOptions } from './locationTypes';

export type { DeviceFix, TrackingOptions } from './locationTypes';

const longestSearchMs = 30_000;

let rounds: ReturnType<typeof setInterval> | undefined;
let search: { finish(): void; end(): void } | undefined;

/** Looks for a position until a good one comes; when the time is over the latest that can be accepted counts. */
const startSearch = (patienceMs: number, { preferredAccuracy, worstAcceptableAccuracy }: Omit<TrackingOptions, 'interval'>) => {
  search?.finish();
  const source = globalThis.navigator?.geolocation;
  if (!source) return;
  let latest: GeolocationCoordinates | undefined;
  const end = () => {
    source.clearWatch(watch);
    clearTimeout(timer);
    search = undefined;
  };
  const finish = () => {
    end();
    if (latest) reportFix(latest);
  };
  const watch = source.watchPosition(
    ({ coords }) => {
      if (coords.accuracy > (worstAcceptableAccuracy ?? Infinity)) return;
      latest = coords;
      if (coords.accuracy <= (preferredAccuracy ?? Infinity)) finish();
    },
    ({ code, PERMISSION_DENIED }) => code === PERMISSION_DENIED && end(),
    { enableHighAccuracy: true },
  );
  const timer = setTimeout(finish, patienceMs);
  search = { finish, end };
};

const stop = () => {
  clearInterval(rounds);
  search?.end();
};

/** Positions of this device, as long as the page is open. */
export const DeviceLocationModule = {
  addListener: addFixListener,

  /** Starting it again changes the interval. */
  startLocationTracking(wanted: TrackingOptions, callback: () => void) {
    stop();
    const interval = intervalOf(wanted);
    const round = () => startSearch(Math.min(interval, longestSearchMs), wanted);
    round();
    rounds = setInterval(round, interval);
    callback();
  },

  stopLocationTracking(callback: () => void) {
    stop();
    callback();
  },

  /** One position now. Somebody asks for it, so the first one counts, however rough it is. */
  checkInLocation() {
    startSearch(longestSearchMs, {});
  },
};
