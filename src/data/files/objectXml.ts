/*
 * Builds the XML items with which an object is published or shared. objectItem puts name, type and
 * location first and then the payload that the type selects from PAYLOADS, while shareItem only
 * refers to an object by its JID. Both return what element builds and keep no state.
 */
import { element } from '../drawings/element';
import { XmlNamespace } from '../drawings/namespace';
import {
  BOOKMARK,
  FEATURE_LAYER,
  forKinds,
  QM_GMS,
  QM_RAPID_SOS,
  QM_SITREP,
  QM_TEAM_LIST,
  QM_TRANSCRIPT,
  QM_WEBCAM,
  QM_WHITEBOARD,
} from './objectTypes';

/** What is published into a set's container; the type decides which of its fields go into the item. */
export type ObjectItemModel = {
  name?: string;
  type?: string;
  loc?: { lat?: number | null; lon?: number | null; mappable?: string };
  uri?: string | null;
  [field: string]: any;
};

export type ShareItemModel = { objectJid: string; fromJid: string; fromContainer: string; [field: string]: unknown };

/**
 * Zero is a value, as a latitude of 0 lies on the equator; null, undefined and an empty string
 * give no element.
 */
const text = (name: string, value?: string | number | null) => (value || value === 0 ? element(name, {}, value) : undefined);
const json = (name: string, xmlns: string, value: unknown) => element(name, { xmlns }, JSON.stringify(value));

type Payload = (model: ObjectItemModel) => ReturnType<typeof text> | ReturnType<typeof text>[];
const fileOnly: Payload = ({ uri }) => text('uri', uri);

const PAYLOADS = forKinds<Payload>({
  [BOOKMARK]: ({ subType, url, params }) => json('bm', XmlNamespace.Bookmark, { sub_type: subType, url, params }),
  // A uri alone is written as a plain element. A whiteboard, projection or format, or a missing
  // uri, calls for the JSON, from which JSON.stringify drops undefined fields.
  [FEATURE_LAYER]: ({ uri, whiteboard, projection, format }) =>
    whiteboard || projection || format || !uri
      ? json('fl', XmlNamespace.FeatureLayer, {
          uri: uri ?? undefined,
          wb_jid: whiteboard,
          projection_ref: projection,
          file_format: format,
        })
      : text('uri', uri),
  [QM_GMS]: ({ data }) => [text('is_gms', 'true'), json('gms', XmlNamespace.Gms, data)],
  // The whole model goes in, so name, type and location stand in the JSON as well as in their own
  // elements.
  [QM_SITREP]: (model) => json('sr', XmlNamespace.Sitrep, model),
  [QM_TEAM_LIST]: ({ data }) => json('tl', XmlNamespace.TeamList, data ?? {}),
  [QM_WHITEBOARD]: ({ uri }) =>
    uri
      ? element(
          'wb',
          { xmlns: XmlNamespace.Whiteboard },
          element('layers', {}, element('layer', { base: true, type: 'image' }, text('uri', uri))),
        )
      : undefined,
  [QM_RAPID_SOS]: fileOnly,
  [QM_WEBCAM]: fileOnly,
  [QM_TRANSCRIPT]: fileOnly,
});

/**
 * A type without a row, such as application/pdf, carries its uri or, like a folder that has none,
 * nothing.
 */
const createPayload = (model: ObjectItemModel) => (PAYLOADS.get(model.type) ?? fileOnly)(model);

export const objectItem = (model: ObjectItemModel) => {
  const { name, type, loc } = model;
  const location = [text('latitude', loc?.lat), text('longitude', loc?.lon), text('mappable', loc?.mappable)];
  return element(
    'item',
    {},
    element('object', { xmlns: XmlNamespace.Base }, text('name', name), text('type', type), location, createPayload(model)),
  );
};

export const shareItem = ({ objectJid, fromJid, fromContainer }: ShareItemModel) =>
  element('item', { id: `object:${objectJid}`, src: `${fromJid}/${fromContainer}` });
