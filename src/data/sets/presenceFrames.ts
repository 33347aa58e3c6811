/*
 * Both handlers turn XMPP items into plain objects for push, and return early when a frame is not
 * theirs: one looks for a presence element, the other at the node name.
 */
import { first } from '../../core/xml';
import { all, attribute, isJid, jsonOf, need, secondPart, type Handler } from '../../net/xmpp/elements';
import { push } from '../pushes';

export const presenceHandler: Handler = (items) => {
  if (!first(items, 'presence')) return;
  for (const item of all(items, 'item')) {
    const id = attribute(item, 'id');
    const resource = { full_jid: id, presence: attribute(first(item, 'presence'), 'type'), dept: attribute(first(item, 'dept'), 'id') };
    // An item without a JID is passed over; the loop goes on.
    if (isJid(id)) push('resource', { id, resource });
  }
};

/** Whether a lone worker is well. */
export const vigilanceHandler: Handler = (items, node) => {
  if (!node.startsWith('ostrevan:vigilance')) return;
  const item = need(items, 'item');
  push('vigilance', { jid: secondPart(attribute(item, 'id')), state: jsonOf(item).state });
};
