import { Item } from '../drawings/item';
import type { ObjectItemModel } from './objectXml';
import { ApiEndpoints } from '../../net/endpoints';
import { fetchWithTimeout, fetchWrapper, post } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import type { ObjectRecord } from './types';

type Fields = Parameters<typeof post>[0];

/** How it went shows in the pushes that follow. */
const tell = async (path: string, fields: Fields) => {
  await fetchWithTimeout(buildEndpoint(path), post(fields)).catch(() => undefined);
};

export const objectDelete = (jids: string[], trueDelete = false) =>
  tell(ApiEndpoints.OBJECT_DELETE, { items: JSON.stringify(jids), true_delete: trueDelete ? 1 : 0 });

export const objectRestore = (jids: string[]) => tell(ApiEndpoints.OBJECT_RESTORE, { items: JSON.stringify(jids) });

export const objectMeta = (jid: string, properties: Record<string, unknown>) =>
  tell(ApiEndpoints.OBJECT_META, { target: jid, data: JSON.stringify(properties) });

type FeatureLayerReply = { jid: string; geojson_data: any; style_options: any; original_file_format: string };

export const getFeatureLayer = (jid: string) => fetchWrapper<FeatureLayerReply>(buildEndpoint(ApiEndpoints.FEATURE_LAYER), post({ jid }));

/** An object with the container and the folder that it goes to. */
export type PublishRecord = ObjectItemModel & { setJid: string; containerType?: string; parentNode?: string | number };
export type PublishReply = { success?: boolean; reason?: string; result?: string[]; result2?: { json?: ObjectRecord }[] };

/** Gives the answer, a refusal too, and nothing when there is none. */
export const publishObject = async (object: PublishRecord, timeout?: number): Promise<PublishReply | undefined> => {
  const item = new Item.Builder('Object', object).build();
  const fields = { set: object.setJid, container: object.containerType ?? 'share', node: object.parentNode, item };
  try {
    const { status, body } = await fetchWithTimeout(buildEndpoint(ApiEndpoints.OBJECT_PUBLISH), post(fields), timeout);
    return status === 200 || status === 400 ? JSON.parse(body) : undefined;
  } catch {
    return undefined;
  }
};
