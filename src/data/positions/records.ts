import { isRecord } from '../../core/utils';
import type { ResourceRecord } from './slices';

/** The kind of integration that reports positions, and the name under which its feed is subscribed to and pushed. */
export const INTEGRATION_TYPE = 'location';
export const SUBSCRIPTION_TYPE = 'location_external';

/** One position: "auto" when the device measured it, "manual" when it was set by hand or frozen. */
export type LocationRecord = Pick<
  ResourceRecord,
  'timestamp' | 'mode' | 'source' | 'lon' | 'lat' | 'bearing' | 'speed' | 'accuracy' | 'altitude' | 'isEmergency'
>;

/** What the server has not measured is missing or empty; both would count as 0. */
export const isMeasured = (value: unknown) => value !== null && value !== undefined && value !== '' && Number.isFinite(Number(value));
/** Whether a device is anywhere. Its coordinates may be texts. */
export const hasPlace = ({ lat, lon }: Pick<ResourceRecord, 'lat' | 'lon'>) => isMeasured(lat) && isMeasured(lon);

/** Whether what a device tells of its place can be drawn, or tells that it has none. */
export const isPlace = (fields: unknown): fields is LocationRecord =>
  isRecord(fields) && [fields.lat, fields.lon].every((value) => !value || Number.isFinite(Number(value)));

/** All fields are there, so that laying the record over an older one leaves nothing of it. */
const createLocation = (fields: LocationRecord): Required<LocationRecord> => {
  const { timestamp, mode, source, lon, lat, bearing, speed, accuracy, altitude, isEmergency = false } = fields;
  return { timestamp, mode, source, lon, lat, bearing, speed, accuracy, altitude, isEmergency } as Required<LocationRecord>;
};

const isIsoTime = (text?: string) => {
  const time = Date.parse(text ?? '');
  return !Number.isNaN(time) && new Date(time).toISOString() === text;
};

/** Coordinates are not looked at: a position set to nowhere is valid too. */
const isValid = ({ timestamp, mode, source }: LocationRecord) =>
  isIsoTime(timestamp) && (mode === 'auto' || mode === 'manual') && (source === 'gps' || source === 'user');

export const LocationUtils = { createLocation, isValid };
