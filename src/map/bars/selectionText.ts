/*
 * Builds the texts shown for something selected: its title, who changed it last, and a list of
 * labelled facts. Title and facts share one test, isPosition, for a resource met with the
 * navigation tool; for these, coordinates and measured values come from the resource record
 * instead of the drawing. Tool, record and time are all passed in by the caller.
 */
import dayjs from 'dayjs';
import relativeTime from 'dayjs/plugin/relativeTime';
import { nameOrJid } from '../../core/jid';
import { formatLatLon, formatNumber } from '../../core/utils';
import { FeatureType } from '../../data/drawings/kinds';
import type { AnnotationFeature } from '../../data/drawings/feature';
import { TOOL_TYPE } from '../../data/drawings/tools';
import { hasPlace, isMeasured } from '../../data/positions/records';
import type { ResourceRecord } from '../../data/positions/slices';
import type { SetRecord } from '../../data/sets/types';
import { i18n } from '../../i18n';

// Adds from() to dayjs objects, without which modifiedLine could not phrase its time.
dayjs.extend(relativeTime);

/** What is shown: a drawing as it is stored, or something else as the page has told of it. */
export type Shown = AnnotationFeature & { label?: string; layer?: { type: number } };

/**
 * In lower case, because titleOf lowers each property name before it looks here: "Name" and
 * "styleUrl" both match.
 */
const TITLES = new Set(['name', 'label', 'id', 'styleurl']);

const isPosition = (tool: string, { id, properties }: Shown) =>
  tool === TOOL_TYPE.NAVIGATION && properties.type === FeatureType.RESOURCE && !!id;

export const titleOf = (tool: string, shown: Shown, resource?: ResourceRecord): string => {
  // A resource with a place is titled by its coordinates, even if it has a label.
  if (resource && isPosition(tool, shown) && hasPlace(resource)) return formatLatLon(Number(resource.lat), Number(resource.lon));
  if (shown.label) return shown.label;
  // The first match in the order of the properties wins, not the order of TITLES: { id: 7, name:
  // 'Pump' } gives "7".
  const key = Object.keys(shown.properties).find((name) => TITLES.has(name.toLowerCase()));
  return key ? String(shown.properties[key] ?? '') : '';
};

/** Who changed a drawing last, and how long ago by the server's time. It may have been since then, but not in the future. */
export const modifiedLine = ({ modifiedBy, modifiedAt }: Shown['properties'], now: number, user?: SetRecord) => {
  if (!modifiedBy || !modifiedAt) return undefined;
  // Measured against the given time, not the device's clock. A change stamped 5 seconds after now
  // is cut back to now.
  return i18n.t('wb:modifiedInfo', { name: nameOrJid(user, modifiedBy), time: dayjs(Math.min(Date.parse(modifiedAt), now)).from(now) });
};

export type InformationItem = { id: string; label: string; content: string };

/**
 * field names the property read from the resource. Accuracy keeps one decimal, the others none.
 */
const MEASURES = [
  { id: 'orientation', label: 'common:labels:orientation', field: 'bearing', unit: '°', decimals: 0 },
  { id: 'speed', label: 'common:labels:speed', field: 'speed', unit: 'm/s', decimals: 0 },
  { id: 'altitude', label: 'common:labels:altitude', field: 'altitude', unit: 'm', decimals: 0 },
  { id: 'accuracy', label: 'common:labels:accuracy', field: 'accuracy', unit: 'm', decimals: 1 },
] as const;

/** The facts about the one thing that is selected. */
export const informationOf = (tool: string, shown: Shown, resource?: ResourceRecord): InformationItem[] => {
  const { address, notes } = shown.properties;
  const t = i18n.t;
  const items: InformationItem[] = [];
  if (address) items.push({ id: 'address', label: t('wb:address'), content: address });
  if (notes) items.push({ id: 'notes', label: t('common:labels:notes'), content: notes });
  // Anything but a position ends here, with its address and notes at most.
  if (!resource || !isPosition(tool, shown)) return items;

  const missing = t('common:labels:na_abbr');
  const isPlaced = hasPlace(resource);
  // The split relies on formatLatLon joining the two numbers with a comma and a space. Without a
  // place both show the abbreviation for a missing value.
  const [lat, lon] = isPlaced ? formatLatLon(Number(resource.lat), Number(resource.lon)).split(', ') : [missing, missing];
  return [
    ...items,
    { id: 'lat', label: t('factoryAdmin:configuration:lat'), content: lat },
    { id: 'lon', label: t('factoryAdmin:configuration:long'), content: lon },
    ...MEASURES.map(({ id, label, field, unit, decimals }) => ({
      id,
      label: t(label),
      content: isMeasured(resource[field]) ? formatNumber(Number(resource[field]), unit, decimals) : missing,
    })),
  ];
};
