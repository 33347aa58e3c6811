import { Item } from '../drawings/item';
import type { ObjectItemModel, ShareItemModel } from './objectXml';
import { ApiEndpoints } from '../../net/endpoints';
import { fetchAccepted, fetchWrapper, get, NO_LIMIT, post } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import { checkedObjects } from './checkedObject';
import type { Sharing } from './sharing';
import type { NodeId, ObjectRecord } from './types';

type Fields = Parameters<typeof post>[0];

const ask = async <T>(path: string, fields: Fields) => (await fetchWrapper<T>(buildEndpoint(path), post(fields))).body;
const change = <T>(path: string, fields: Fields, timeout?: number) => fetchAccepted<T>(buildEndpoint(path), post(fields), timeout);
/** For whole folders: it lasts as long as it lasts. */
const changeAll = (path: string, fields: Fields) => change(path, fields, NO_LIMIT);

/** Names none that are gone. */
export const objectsInfo = async (jids: string[]) => {
  const query = jids.map((jid) => `object_jid=${encodeURIComponent(jid)}`).join('&');
  const path = ApiEndpoints.OBJECTS_INFO + (query && `?${query}`);
  const { body } = await fetchWrapper<{ result?: unknown } | null>(buildEndpoint(path), get({ headers: { Accept: '*/*' } }));
  return checkedObjects(body?.result);
};

export const copyObject = (source: NodeId, target: NodeId) =>
  change<{ object_jid: string }>(ApiEndpoints.OBJECT_COPY, { source_node_id: source, target_node_id: target });

export const moveObject = (source: NodeId, target: NodeId) =>
  change(ApiEndpoints.OBJECT_MOVE, { source_node_id: source, target_node_id: target });

export const objectDuplicate = (nodeId: NodeId) => change(ApiEndpoints.OBJECT_DUPLICATE, { nodeId });

export const objectShare = (object: string, receiver: string, type: Sharing, owner: string, destination?: NodeId) =>
  change(ApiEndpoints.OBJECT_SHARE, {
    object_jid: object,
    share_to_jid: receiver,
    sharing_type: type,
    object_owner_jid: owner,
    destination_node_id: destination,
  });

export const objectShareRole = (object: string, target: string, type: Sharing) =>
  changeAll(ApiEndpoints.OBJECT_PERMISSIONS, { object_jid: object, target_jid: target, sharing_type: type });

export const objectUnshare = (object: string, target: string) =>
  changeAll(ApiEndpoints.OBJECT_UNSHARE, { object_jid: object, unshare_target_jid: target });

export const objectClearance = (object: string, level: number) =>
  changeAll(ApiEndpoints.OBJECT_CLEARANCE, { object_jid: object, clearance_level: level });

export const objectDelete = (jids: string[], trueDelete = false) =>
  changeAll(ApiEndpoints.OBJECT_DELETE, { items: JSON.stringify(jids), true_delete: trueDelete ? 1 : 0 });

export const objectRestore = (jids: string[]) => changeAll(ApiEndpoints.OBJECT_RESTORE, { items: JSON.stringify(jids) });

export const objectMeta = (jid: string, properties: Record<string, unknown>) =>
  changeAll(ApiEndpoints.OBJECT_META, { target: jid, data: JSON.stringify(properties) });

type FeatureLayerReply = { jid: string; geojson_data: any; style_options: any; original_file_format: string };

export const getFeatureLayer = (jid: string) => fetchWrapper<FeatureLayerReply>(buildEndpoint(ApiEndpoints.FEATURE_LAYER), post({ jid }));

/** The layer as a KMZ file, which lies at a path of the server. */
export const exportFeatureLayer = (jid: string) => ask<{ url: string }>(ApiEndpoints.FEATURE_LAYER_EXPORT, { object_jid: jid });

/** Packs folders into a zip file; the answer comes long before that is done. */
export const startBulkExport = async (nodeIds: NodeId[]) => {
  const body = `target_node_ids=${JSON.stringify(nodeIds)}`;
  const headers = { Accept: 'application/json', 'Content-Type': 'application/json' };
  const url = buildEndpoint(ApiEndpoints.OBJECTS_BULK_EXPORT);
  return (await fetchWrapper<{ task_id: string }>(url, post(undefined, { headers, body }))).body.task_id;
};

export const updateBookmark = (jid: string, name: string, subType: string, url: string, params: unknown) =>
  change(ApiEndpoints.OBJECT_BOOKMARK_UPDATE, {
    target_jid: jid,
    name,
    sub_type: subType,
    bookmark_url: url,
    params: JSON.stringify(params),
  });

export const queryGms = (fields: Fields) => ask<{ result: Record<string, any> }>(ApiEndpoints.GMS_QUERY, fields);
export const updateGms = (jid: string) => ask<{ result: Record<string, any> }>(ApiEndpoints.GMS_UPDATE, { jid });

/** An object with the container and the folder that it goes to. */
type Target = { setJid: string; containerType?: string; parentNode?: NodeId };
export type PublishRecord = ObjectItemModel & Target;
export type PublishReply = { success?: boolean; reason?: string; result?: string[]; result2?: { json?: ObjectRecord }[] };

const publication = ({ setJid, containerType = 'share', parentNode }: Target, item: string) => ({
  set: setJid,
  container: containerType,
  node: parentNode,
  item,
});

/** Publishes what the app has made itself. */
export const publishQmObject = (target: Target, item: string) =>
  change<PublishReply>(ApiEndpoints.OBJECT_PUBLISH, publication(target, item));

/** Lays an object of one set into the container of another; it stays where it is, too. */
export const shareObject = ({
  setJid,
  toContainer,
  node = 'inbox',
  ...object
}: ShareItemModel & { setJid: string; toContainer?: string; node?: NodeId }) =>
  changeAll(
    ApiEndpoints.OBJECT_PUBLISH,
    publication({ setJid, containerType: toContainer, parentNode: node }, new Item.Builder('Share', object as ShareItemModel).build()),
  );

export const publishObject = (object: PublishRecord, timeout = NO_LIMIT) =>
  change<PublishReply>(ApiEndpoints.OBJECT_PUBLISH, publication(object, new Item.Builder('Object', object).build()), timeout);
