/*
 * Turns the items of incoming frames into plain records and pushes them on: where devices are, a
 * request for the own position, and what outside services report together with its metadata. Each
 * handler checks for itself whether a frame or its node concerns it, and otherwise pushes nothing.
 */
import { first, type Element } from '../../core/xml';
import { all, attribute, isJid, jsonOf, secondPart, textsOf, type Handler } from '../../net/xmpp/elements';
import { push } from '../pushes';
import { isPlace, SUBSCRIPTION_TYPE } from './records';

/** Some numbers stay the texts that they came as. */
const readLocation = (item: Element) => {
  const text = textsOf(item);
  // These two have no default: when they are missing or empty, the record gets no such key at all.
  const [altitude, timestamp] = [text('alt'), text('timestamp')];
  return {
    full_jid: secondPart(attribute(item, 'id')),
    mode: text('mode') ?? 'auto',
    source: text('source') ?? 'gps',
    lat: Number(text('lat') ?? 0),
    lon: Number(text('lon') ?? 0),
    accuracy: text('accuracy') ?? '0',
    ...(altitude && { altitude }),
    speed: text('speed') ?? '0',
    bearing: text('bearing') ?? '0',
    isEmergency: text('is_emergency') === 'True',
    ...(timestamp && { timestamp }),
  };
};

export const locationHandler: Handler = (items) => {
  if (first(items, 'geoloc')) {
    for (const resource of all(items, 'item').map(readLocation)) {
      // An item that fails is left out alone; the others of the frame still go on.
      if (isPlace(resource) && isJid(resource.full_jid)) push('resource', { id: resource.full_jid, resource });
    }
  } else if (secondPart(attribute(first(items, 'report'), 'xmlns')) === 'loc') push('locationRequest', true);
};

/** What belongs to nobody must not spoil what comes together with it. */
const recordsBy = (key: string, items: Element) => {
  // Records that are missing or lack the key are dropped; of two with the same key the later one
  // stays.
  const records = all(items, 'item').map(jsonOf);
  return Object.fromEntries(records.flatMap((record) => (record?.[key] ? [[record[key], record]] : [])));
};

/** What outside services report, such as the positions of boats. */
export const integrationHandler: Handler = (items, node) => {
  // The third part of the node is the id, as text: `ostrevan:integration:7:…` gives '7'.
  const [, , integrationId, type] = node.split(':');
  if (!node.startsWith('ostrevan:integration') || type !== SUBSCRIPTION_TYPE) return;
  push('externalLocations', { integrationId, resources: recordsBy('full_jid', items) });
};

export const metadataHandler: Handler = (items, node) => {
  if (node === 'ostrevan:ext_loc_metadata') push('metadata', recordsBy('id', items));
};
