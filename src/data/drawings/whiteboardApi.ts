import debounce from 'lodash/debounce';
import type { WhiteboardRecord } from './slices';
import { flushBeforeLogOut } from '../../core/delayedSaves';
import { DOMParser, first, type Element } from '../../core/xml';
import { OfflineRequestType, queueRequest } from '../../net/queue';
import { ApiEndpoints } from '../../net/endpoints';
import { fetchAccepted, fetchApi, fetchWrapper, get, post, withQuery } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import { tellUnkept } from '../transfers/failure';
import { Feature, type AnnotationFeature } from './feature';
import { Item } from './item';
import { noteChange } from './unsent';

const META = 'wb#meta';
/** A larger picture would not fit on a phone's screen. */
const LARGEST_SIDE = 1080;

const readFeature = (item: Element): [string, AnnotationFeature][] => {
  try {
    const feature = Feature.fromXML(item)?.toObject();
    return feature ? [[feature.id, feature]] : [];
  } catch {
    return [];
  }
};

const readImages = (items: Element): Partial<WhiteboardRecord> => {
  const imageLayers = Array.from(items.getElementsByTagName('uri')).map((uri) => {
    const side = (name: string) => parseInt(uri.getAttribute(name) ?? '', 10);
    if (!uri.textContent) throw new Error('An image layer without its address');
    return { height: side('height'), width: side('width'), uri: uri.textContent };
  });
  let chosen = { width: 0, height: 0, uri: undefined as string | undefined };
  for (const layer of imageLayers) {
    const fits = layer.width <= LARGEST_SIDE && layer.height <= LARGEST_SIDE;
    if (fits && (layer.width > chosen.width || layer.height > chosen.height)) chosen = layer;
  }
  return { imageLayers, imageUrl: chosen.uri, imageWidth: chosen.width, imageHeight: chosen.height };
};

const readMeta = (meta: Element, items: Element): Partial<WhiteboardRecord> => {
  const extent = first(meta, 'extent');
  if (!extent) throw new Error('A whiteboard without its extent');
  const [x1, y1, x3, y3] = ['x1', 'y1', 'x3', 'y3'].map((corner) => Number(extent.getAttribute(corner)));
  return { extent: [x1, y1, x3, y3], ...readImages(items) };
};

/** The whiteboard that a document holds; nothing when it cannot be read. Drawings that cannot be read are left out. */
export const parseWhiteboard = (text: string): WhiteboardRecord | undefined => {
  const items = first(new DOMParser().parseFromString(text), 'items');
  if (!items) return undefined;
  const node = items.getAttribute('node') ?? '';
  const all = Array.from(items.getElementsByTagName('item'));
  const meta = all.find((item) => item.getAttribute('id') === META);
  try {
    return {
      node,
      jid: node.split(':')[1],
      ...(meta && readMeta(meta, items)),
      features: Object.fromEntries(all.flatMap((item) => (item === meta ? [] : readFeature(item)))),
    };
  } catch {
    return undefined;
  }
};

/** Completes when the server has accepted it. */
const write = async (path: string, fields: Record<string, string>) => void (await fetchAccepted(buildEndpoint(path), post(fields)));

const featureItem = (feature: AnnotationFeature) => new Item.Builder('Feature', feature).build();

type Edit = { (feature: AnnotationFeature): void; cancel: () => void; flush: () => void };

/** Edits that wait for quiet, by whiteboard and drawing. */
const edits = new Map<string, Edit>();
const editKey = (jid: string, featureId: string) => `${jid} ${featureId}`;
flushBeforeLogOut({ flush: () => edits.forEach((edit) => edit.flush()) });

type GeocodeQuery = { address?: string; lat?: number; lon?: number; list?: boolean | number; radius?: number; bbox?: unknown };

export const WhiteboardApi = {
  get: async (jid: string): Promise<WhiteboardRecord | undefined> => {
    const { body } = await fetchWrapper<string>(withQuery(buildEndpoint(ApiEndpoints.WHITEBOARD_GET), { jid }), get(), 'text');
    return parseWhiteboard(body);
  },

  update: async (jid: string, feature: AnnotationFeature) =>
    write(ApiEndpoints.WHITEBOARD_FEATURE_UPDATE, { jid, item: featureItem(feature) }),

  lockAnnotation: async (jid: string, feature: AnnotationFeature, lock: boolean) => {
    const locked = { ...feature, properties: { ...feature.properties, lock, unlock: !lock } };
    const fields = { jid, lock, unlock: !lock, item: featureItem(locked) };
    await fetchApi(buildEndpoint(ApiEndpoints.WHITEBOARD_FEATURE_LOCK), post(fields)).catch(() => undefined);
  },

  deleteFeature: (jid: string, featureId: string) => write(ApiEndpoints.WHITEBOARD_FEATURE_REMOVE, { jid, item: featureId }),

  /** A drawing that is being dragged goes out once it has come to rest. */
  queueFeatureUpdate: (jid: string, feature: AnnotationFeature) => {
    if (!feature.geometry) return;
    noteChange(jid, feature.id, feature);
    const key = editKey(jid, feature.id);
    const send = (geoJson: AnnotationFeature) => {
      edits.delete(key);
      queueRequest({ type: OfflineRequestType.FEATURE, jid, geoJson }).catch(tellUnkept);
    };
    const edit = edits.get(key) ?? debounce(send, 100);
    edits.set(key, edit);
    edit(feature);
  },

  /** An edit that still waits would bring the drawing back. */
  queueFeatureDelete: (jid: string, featureId: string) => {
    noteChange(jid, featureId);
    edits.get(editKey(jid, featureId))?.cancel();
    edits.delete(editKey(jid, featureId));
    queueRequest({ type: OfflineRequestType.FEATURE_DELETE, jid, featureId }).catch(tellUnkept);
  },

  importFeatureLayer: async (targetJid: string, layerJid: string) => {
    const fields = { target_jid: targetJid, object_jid: layerJid };
    return (await fetchWrapper(buildEndpoint(ApiEndpoints.WHITEBOARD_IMPORT_ANNOTATIONS), post(fields))).body;
  },

  /** Places by their address, or the address of a place. */
  geocode: ({ address = '', lat, lon, list = false, radius, bbox }: GeocodeQuery) => {
    const hasPlace = !Number.isNaN(Number(lat ?? NaN)) && !Number.isNaN(Number(lon ?? NaN));
    const search = { list, address, location: JSON.stringify({ lat, lon }), bbox: JSON.stringify(bbox), radius };
    const fields = address ? search : { list, ...(hasPlace && { lat, lon }) };
    return fetchWrapper(buildEndpoint(ApiEndpoints.GEOCODE_SEARCH), post(fields));
  },

  rapidSOSApi: async (callerId: string, target: string, integrationId: string) => {
    const path = `/integration/${encodeURIComponent(integrationId)}/location`;
    return (await fetchWrapper(withQuery(buildEndpoint(path), { caller_id: callerId, target }), get())).body;
  },
};
