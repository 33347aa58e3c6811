import { getAlias } from '../core/alias';
import { uuid } from '../core/utils';
import * as Chat from '../data/chat/actions';
import { writeMessage, type Attachment, type MessageType } from '../data/chat/message';
import { uploadOf } from '../data/chat/outbox';
import { setByJid } from '../data/sets/selectors';
import { getXmppDate, toXmppDate } from '../net/xmpp/time';
import { dispatch, state } from '../store/access';
import type { Recipient } from './recipients';

type Kind = { type?: MessageType; targetMessageId?: string; attachment?: Attachment };

/** The chat goes by seconds. What is written in the same one as a message that still waits for its file comes after it. */
const writtenAt = (jid: string) => {
  const now = getXmppDate();
  const conversation = Object.values(state().chat[Chat.conversationOf(jid, state().me)] ?? {});
  const waiting = conversation.filter((message) => message.pending && message.delay >= now && uploadOf(message)).map(({ delay }) => delay);
  return waiting.length > 0 ? toXmppDate(Date.parse(waiting.sort().at(-1)!) + 1000) : now;
};

/** A message of mine as it is written now. */
export const createMessage = ({ jid, broadcast }: Recipient, body: string, kind: Kind = {}) => {
  const { type = broadcast ? 'broadcast' : 'text', targetMessageId, attachment } = kind;
  const { me, myResource, users } = state();
  return writeMessage({
    id: uuid(),
    type,
    to: jid,
    toAlias: getAlias(setByJid(state(), jid)) || undefined,
    from: `${me}/${myResource}`,
    fromAlias: getAlias(users[me]),
    body,
    delay: writtenAt(jid),
    attachment,
    targetMessageId,
  });
};

export const sendMessage = (recipient: Recipient, body: string, kind?: Kind) => {
  dispatch(Chat.sendMessage(recipient.jid, createMessage(recipient, body, kind)));
};
