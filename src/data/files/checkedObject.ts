import { numberFrom } from '../../core/numbers';
import { isRecord } from '../../core/utils';
import { isJid } from '../../net/xmpp/elements';
import type { ObjectNode, ObjectRecord, ShareEntry } from './types';

/** Screens sort, search and cut these. */
const TEXTS = [
  'type',
  'uri',
  'thumbnail',
  'created',
  'modified',
  'creator',
  'modified_by',
  'sitreptype',
  'sitrep_status',
  'status_color',
  'bookmark_url',
  'sub_type',
] as const satisfies (keyof ObjectRecord)[];
const NUMBERS = ['longitude', 'latitude', 'width', 'height', 'version'] as const satisfies (keyof ObjectRecord)[];
const RECORDS = [
  'shared_by_info',
  'data',
  'params',
  'gms_data',
  'rapidsos_data',
  'featureslayerobject_data',
] as const satisfies (keyof ObjectRecord)[];

const isNode = (node: unknown): node is ObjectNode =>
  isRecord(node) && Array.isArray(node.tree_path) && node.tree_path.length > 0 && isJid(node.owner);
const isShare = (share: unknown): share is ShareEntry => isRecord(share) && isJid(share.shared_with) && typeof share.role === 'string';

/**
 * A file or folder as the app can rely on it, wherever it comes from: one odd value must take no list down. Nothing for what names
 * no object. In place, since an organisation has tens of thousands of them.
 */
export const checkedObject = (given: unknown): ObjectRecord | undefined => {
  if (!isRecord(given) || !isJid(given.jid) || given.name === undefined || given.name === null) return undefined;
  if (typeof given.name !== 'string') given.name = typeof given.name === 'object' ? '' : String(given.name);
  for (const field of TEXTS) if (given[field] && typeof given[field] !== 'string') given[field] = null;
  for (const field of NUMBERS) if (given[field]) given[field] = numberFrom(given[field]);
  for (const field of RECORDS) if (given[field] !== undefined && !isRecord(given[field])) delete given[field];
  if (given.nodes !== undefined) given.nodes = Array.isArray(given.nodes) ? given.nodes.filter(isNode) : [];
  if (given.shared_with !== undefined) given.shared_with = Array.isArray(given.shared_with) ? given.shared_with.filter(isShare) : [];
  return given as ObjectRecord;
};

export const checkedObjects = (given: unknown): ObjectRecord[] =>
  Array.isArray(given) ? given.flatMap((object) => checkedObject(object) ?? []) : [];
