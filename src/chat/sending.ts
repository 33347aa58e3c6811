import { getAlias } from '../core/alias';
import { uuid } from '../core/utils';
import * as Chat from '../data/chat/actions';
import { Message, type Attachment, type MessageType } from '../data/chat/message';
import { setByJid } from '../data/sets/selectors';
import { getXmppDate } from '../net/xmpp/time';
import { dispatch, state } from '../store/access';
import type { Recipient } from './recipients';

type Kind = { type?: MessageType; targetMessageId?: string; attachment?: Attachment };

/** A message of mine as it is written now. */
export const createMessage = ({ jid, broadcast }: Recipient, body: string, kind: Kind = {}) => {
  const { type = broadcast ? 'broadcast' : 'text', targetMessageId, attachment } = kind;
  const { me, myResource, users } = state();
  const toAlias = getAlias(setByJid(state(), jid)) || undefined;
  const from = `${me}/${myResource}`;
  return new Message(uuid(), type, jid, toAlias, from, getAlias(users[me]), body, getXmppDate(), attachment, null, targetMessageId);
};

export const sendMessage = (recipient: Recipient, body: string, kind?: Kind) => {
  dispatch(Chat.sendMessage(recipient.jid, createMessage(recipient, body, kind)));
};
