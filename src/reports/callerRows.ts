/*
 * Turns what is known about an emergency caller into labelled rows. basicRows gives the same six
 * rows for every caller, with a translated "not available" where a fact is missing. additionalRows
 * walks data of unknown shape and gives one row per entry, a group's own row directly before those
 * of its members. There level tells how deep a row lies, and root names the top group above it.
 */
import { formatLatLon, isRecord } from '../core/utils';
import { METERS_PER_UNIT } from '../data/drawings/measuring';
import type { SetRecord } from '../data/sets/types';
import { i18n } from '../i18n';
import type { InformationRow } from '../ui/InformationBlock';
import { urlify } from '../ui/urlify';

/** What the emergency-data service tells about a caller. */
export type CallerData = {
  latitude?: number;
  longitude?: number;
  caller_name?: string;
  rg_address?: string;
  rg_exact_location?: string;
  /** Milliseconds since 1970. */
  location_time?: number | string;
  /** In metres. */
  uncertainty_radius?: number;
  additional_data?: unknown;
};

/**
 * Undefined and 0 come back as they are, and basicRows then shows them as not available. 10 gives
 * "32.8ft" for 'US' and "10.0m" without units.
 */
const radius = (metres: number | undefined, units?: SetRecord['prefUnits']) =>
  metres && `${(metres * METERS_PER_UNIT[units ?? 'metric']).toFixed(1)}${units === 'US' ? 'ft' : 'm'}`;

export const basicRows = (caller: CallerData, units?: SetRecord['prefUnits']): InformationRow[] => {
  const { latitude, longitude } = caller;
  // A missing time is parsed to NaN, which is falsy, so the row says not available instead of
  // showing an invalid date.
  const time = parseInt(String(caller.location_time), 10);
  const facts = {
    'wb:locationTime': time && new Date(time).toLocaleString(),
    'wb:callerName': caller.caller_name,
    'wb:address': caller.rg_address,
    'wb:exactLocation': caller.rg_exact_location,
    'common:labels:location': latitude && longitude && formatLatLon(Number(latitude), Number(longitude)),
    'wb:locationAccuracy': radius(caller.uncertainty_radius, units),
  };
  return Object.entries(facts).map(([label, value]) => ({ label: i18n.t(label), value: value || i18n.t('common:labels:na'), level: 0 }));
};

/** "additional_info" and "emergencyContact" are read as words. */
const nameOf = (key: string) => key.replace('_', ' ').replace(/[A-Z]/g, ' $&').trim();

/** Groups of a list count from 1, its other entries from 0. */
const labelOf = (key: string, isInList: boolean, isGroup: boolean) => (isInList ? String(Number(key) + (isGroup ? 1 : 0)) : nameOf(key));

/** Whatever else the service knows, as a tree of any depth. */
export const additionalRows = (data: unknown, level = 1, root?: string): InformationRow[] =>
  Object.entries(data ?? {}).flatMap(([key, value]) => {
    // An empty list or record is no group: it falls through to the missing values below.
    const isGroup = (isRecord(value) || Array.isArray(value)) && Object.keys(value).length > 0;
    const label = labelOf(key, Array.isArray(data), isGroup);
    // The label of the topmost group is handed down unchanged: in { deep: { notes: { at_home: null
    // } } } both "notes" and "at home" get the root "deep".
    if (isGroup) return [{ label, value: '', level, root }, ...additionalRows(value, level + 1, root ?? label)];
    const isMissing = value === null || value === undefined || value === '' || typeof value === 'object';
    if (isMissing) return [{ label, value: i18n.t('common:labels:na'), level, root }];
    // A text at level 1 stays as it is; only deeper ones go through urlify.
    return [{ label, value: level > 1 && typeof value === 'string' ? urlify(value) : String(value), level, root }];
  });
