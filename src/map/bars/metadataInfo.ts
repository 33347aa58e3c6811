/*
 * Turns one metadata entry into what is needed to show it: a data object, a label and, for
 * features of a layer, a flag that the data are attributes. describe picks a lookup by the entry's
 * type. Features are found through their layer and id, the other kinds by the entry's first
 * metadata id. A lookup that finds nothing leaves data undefined.
 */
import pick from 'lodash/pick';
import { weakMapMemoize } from 'reselect';
import { bareJid, nameOrJid } from '../../core/jid';
import type { ResourceRecord } from '../../data/positions/slices';
import type { State } from '../../store/access';
import type { MetadataEntry } from '../../ui/windows';

export const MetadataType = {
  FeatureLayer: 'featureLayer',
  ExternalLocation: 'externalLocation',
  Resource: 'resource',
  Annotation: 'annotation',
} as const;

/** Of several only the first is shown. */
export type MetadataInfo = { features: readonly MetadataEntry[] };

type Described = { data?: object; label?: string; isAttributes?: boolean };

/** What a device itself has told, for want of more. */
export const metadataFromResource = weakMapMemoize(({ full_jid, lat, lon, bearing, speed }: ResourceRecord) => ({
  id: full_jid,
  latitude: lat,
  longitude: lon,
  bearing,
  speed,
}));

/**
 * Cuts at the first mark only: "a_b_c" with "_" gives "a" and "b_c". Without the mark the whole
 * text is the first half and the second is empty.
 */
const halves = (text: string, mark: string) => {
  const at = text.indexOf(mark);
  return at < 0 ? [text, ''] : [text.slice(0, at), text.slice(at + 1)];
};

const nameOf = ({ users }: State, jid?: string) => jid && nameOrJid(users[bareJid(jid)], jid);

const ofFeature = (state: State, { id, label, feature, layer }: Extract<MetadataEntry, { type: 'featureLayer' }>): Described => {
  // A function, so that the store is searched just for layers that are not remote. A remote
  // feature brings its properties in the entry itself.
  const stored = () => state.featureLayers[layer.id]?.data?.features?.find((other: { id?: string }) => other.id === id);
  return { data: (layer.remote ? feature : stored())?.properties, label, isAttributes: true };
};

const ofLocation = ({ metadata, integrations }: State, key: string): Described => {
  const [integration, item] = halves(key, '_');
  const record = metadata[key];
  // A record stored under the full key wins over the integration's item. If it has no label, the
  // part of the key after the first underscore serves.
  return record ? { data: record, label: record.label || item } : { data: integrations[integration]?.[item], label: item };
};

const ofResource = (state: State, key: string): Described => {
  const resource = state.resources[key];
  // Stored metadata comes first. The fallback is memoized by record, so an unchanged resource
  // yields the same object.
  const data = state.metadata[key] ?? (resource && metadataFromResource(resource));
  return { data, label: nameOf(state, key) };
};

const ofAnnotation = (state: State, key: string): Described => {
  const [whiteboard, id] = halves(key, '#');
  const properties = state.whiteboards[whiteboard]?.features?.[id]?.properties;
  if (!properties) return { label: id };
  const people = { createdBy: nameOf(state, properties.createdBy), modifiedBy: nameOf(state, properties.modifiedBy) };
  const known = pick(properties, ['type', 'label', 'notes', 'createdAt', 'createdBy', 'modifiedAt', 'modifiedBy']);
  // people is spread last, so that names replace the raw ids that pick has copied into known.
  return { data: { id, ...known, ...people }, label: properties.label || id };
};

export const describe = (state: State, entry?: MetadataEntry): Described => {
  switch (entry?.type) {
    case MetadataType.FeatureLayer:
      return ofFeature(state, entry);
    case MetadataType.ExternalLocation:
      return ofLocation(state, entry.metadataIds[0]);
    case MetadataType.Resource:
      return ofResource(state, entry.metadataIds[0]);
    case MetadataType.Annotation:
      return ofAnnotation(state, entry.metadataIds[0]);
    default:
      return {};
  }
};
