import { createListeners } from './subscription';

/** One position in degrees; what the device does not know is 0. */
export interface DeviceFix {
  lon: number;
  lat: number;
  bearing: number;
  speed: number;
  accuracy: number;
  altitude: number;
}

export interface TrackingOptions {
  /** Milliseconds between two positions. */
  interval: number;
  /** Metres: a position this good is taken at once, one that is worse than the second value never. */
  preferredAccuracy?: number | null;
  worstAcceptableAccuracy?: number | null;
}

/** A department may leave open how often its members report. */
export const intervalOf = ({ interval }: TrackingOptions) => interval || 60_000;

interface Coordinates {
  longitude: number;
  latitude: number;
  heading: number | null;
  speed: number | null;
  accuracy: number | null;
  altitude: number | null;
}

const fixes = createListeners<DeviceFix>();

export const reportFix = ({ longitude, latitude, heading, speed, accuracy, altitude }: Coordinates) =>
  fixes.emit({
    lon: longitude,
    lat: latitude,
    // A browser gives not-a-number for the heading of somebody who stands still.
    bearing: heading || 0,
    speed: speed ?? 0,
    accuracy: accuracy ?? 0,
    altitude: altitude ?? 0,
  });

export const addFixListener = (name: 'deviceLocationReceived', listener: (fix: DeviceFix) => void) => fixes.add(listener);
