import { all, attribute, need, refuse, splitNode, type Handler } from '../../net/xmpp/elements';
import { state } from '../../store/access';
import { push } from '../pushes';
import type { QuickText } from '../sets/types';
import { Message, messageVersion, readPush } from './message';

const CONNECTING = new Set(['connecting', 'success']);

/** Others are heard before the server's settings have come. A call for help that is so early must not pass for a text. */
const versionNow = () => (CONNECTING.has(state().authentication.status) ? Message.VERSION_EMERGENCY_PREFIX : messageVersion(state()));

export const messagingHandler: Handler = (items, node) => {
  if (splitNode(node).kind !== 'chat') return;
  // It may name its conversation, and must not spoil what comes together with it.
  push('message', readPush(versionNow(), need(items, 'message')) ?? refuse('a message from nobody'));
};

/** Always the whole list. */
export const quickTextHandler: Handler = (items, node) => {
  if (splitNode(node).kind !== 'quicktext') return;
  const byOrder: Record<string, QuickText> = {};
  for (const element of all(items, 'quicktext')) {
    byOrder[attribute(element, 'order')] = { text: element.textContent ?? '', abbr: attribute(element, 'abbrev') };
  }
  push('quickTexts', Object.values(byOrder));
};
