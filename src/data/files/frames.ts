/*
 * Turns the items of an incoming message into pushes for the rest of the app. Objects are read
 * from the text of their child elements, checked, and passed on as files; retractions go to
 * drawings, resources or files, depending on the node they came from. Both handlers return without
 * a push when the items hold nothing of their kind.
 */
import type { Element } from '../../core/xml';
import { all, attribute, need, refuse, secondPart, textsOf, type Handler } from '../../net/xmpp/elements';
import { isWhiteboard } from '../drawings/frames';
import { push } from '../pushes';
import { checkedObject } from './checkedObject';
import { QM_SITREP } from './objectTypes';
import type { ObjectRecord } from './types';

const readObject = (element: Element): ObjectRecord => {
  const text = textsOf(element);
  const textOrNull = (name: string) => text(name) ?? null;
  // The test is on the text, so "0" gives 0, while a missing or empty element gives null and not
  // the 0 that Number('') would give.
  const number = (name: string) => (text(name) ? Number(text(name)) : null);
  const flag = (name: string) => text(name) === 'True';
  const json = (name: string, otherwise?: unknown) => (text(name) ? JSON.parse(text(name)!) : otherwise);
  // Leaves the key out altogether when there is no text. With an undefined value instead, a field
  // of the same name from extradata would be overwritten.
  const optional = (name: string, value: unknown) => (text(name) ? { [name]: value } : {});
  // "True" and "False" become booleans further down; any other word is kept as text.
  const mappable = text('mappable') ?? 'False';

  // Later fields win over earlier ones of the same name.
  const object = checkedObject({
    jid: attribute(element, 'id'),
    type: text('type') ?? '',
    name: text('name') ?? refuse('an object without a name'),
    uri: textOrNull('uri'),
    created: textOrNull('created'),
    creator: textOrNull('creator'),
    modified: textOrNull('modified'),
    modified_by: textOrNull('modified_by'),
    sitreptype: textOrNull('sitreptype'),
    sitrep_status: textOrNull('sitrep_status'),
    longitude: number('longitude'),
    latitude: number('latitude'),
    mappable: { True: true, False: false }[mappable] ?? mappable,
    thumbnail: textOrNull('thumbnail'),
    shared_with: json('shared_with_info', []),
    shared_by_info: json('shared_by_info', {}),
    nodes: json('nodes', []),
    min_required_clearance_level: number('min_required_clearance_level') ?? 0,
    ...optional('bookmark_url', text('bookmark_url')?.trim()),
    ...json('extradata'),
    ...optional('gms_data', json('gms_data')),
    ...optional('rapidsos_data', json('rapidsos_data')),
    version: number('version') ?? 0,
    protected: attribute(element, 'protected') === 'True',
    is_inbox: flag('is_inbox'),
    is_recycle_bin: flag('is_recycle_bin'),
    is_incident_shared_files: flag('is_incident_shared_files'),
    is_gms_folder: flag('is_gms_folder'),
    is_default_map: flag('is_default_map'),
  });
  // An object needs at least one place, because nodes falls back to an empty list when the element
  // is missing.
  return object?.nodes?.length ? object : refuse('an object that is nowhere');
};

export const objectHandler: Handler = (items, node) => {
  if (all(items, 'object').length === 0) return;
  // All items are read before the first push. If the JSON in one of them cannot be parsed, this
  // throws and none of the batch is passed on.
  const objects = all(items, 'item').map((item) => readObject(need(item, 'object')));
  for (const object of objects) {
    push('file', { node, object });
    if (object.type === QM_SITREP) push('sitrep', object);
  }
};

/** Gone are a drawing, the position of a device, or files, as the node says. */
export const retractsHandler: Handler = (items, node) => {
  const ids = all(items, 'retract').map((element) => attribute(element, 'id'));
  if (ids.length === 0) return;
  // Here the node names the drawing and the id what was removed from it; only the first id is
  // passed on.
  if (isWhiteboard(node)) push('drawing', { jid: secondPart(node), removed: ids[0] });
  else if (node === 'ostrevan:loc') push('resource', { id: secondPart(ids[0]), retracted: true });
  else push('file', { retracted: ids.map(Number) });
};
