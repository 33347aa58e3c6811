/*
 * Passes a published report on as a 'sitrep' push, and refuses one whose jid is no address.
 */
import { isJid, jsonOf, need, refuse, type Handler } from '../../net/xmpp/elements';
import { push } from '../pushes';

export const sitrepHandler: Handler = (items, node) => {
  if (node !== 'sitrep:publish') return;
  const sitrep = jsonOf(need(items, 'item'));
  push('sitrep', isJid(sitrep?.jid) ? sitrep : refuse('a report without an address'));
};
