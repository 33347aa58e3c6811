import { getServerTime } from '../../net/xmpp/time';
import { senderOf } from '../../core/jid';
import { mapValues, pickBy } from '../../core/utils';
import { without } from '../../core/without';
import { slice } from '../../store/slice';
import type { Action } from '../files/actionRules';
import type { ObjectEntry } from '../files/objectIndex';
import type { NodeId } from '../files/types';
import { withoutLeft, type MyAffiliationAction } from '../sets/records';
import type { MessageRecord } from './message';

export type StoredMessage = MessageRecord & {
  /** Written on this device; the server has not sent it back yet. */
  pending?: boolean;
  /** This device has not noted it down yet: it would be lost with the app. */
  unsaved?: boolean;
  /** The server does not want it: why, or "" when it did not say. It stays until it is sent again or taken back. */
  refused?: string;
  /** When it came here, by the server's time. Of what was there at the start nobody knows. */
  arrived?: string;
  /** Its attachment could not be sent. */
  error?: { filename?: string };
};
/** By message id. */
export type Conversation = Record<string, StoredMessage>;

/** One that lies in some set, and what is to become of it there. */
export type StoredAttachment = ObjectEntry & { action: Action; uploadId?: undefined };
/** One that is new. Its upload's number goes once the server has the file: from then on the message publishes it, with all that this says. */
export type NewAttachment = {
  uploadId: string | null;
  name?: string;
  type?: string;
  size?: number;
  uri?: string | null;
  setJid?: string;
  containerType?: string;
  parentNode?: NodeId;
  loc?: { lat?: number | null; lon?: number | null; mappable?: string };
  placeholder?: string;
  isTempFile?: boolean;
} & { [field in 'action' | 'jid' | 'thumbnail']?: undefined };

/** The file that goes out with the next message. */
export type PendingAttachment = (StoredAttachment | NewAttachment) & {
  attachmentId: string;
  /** A message is taking it along. The chat may be left and opened again until it has. */
  isSending?: boolean;
};

type AttachmentChange = NewAttachment | Pick<PendingAttachment, 'isSending'>;

/** Everything that has come together, by conversation, with those that somebody has to read. */
type ReceiveMessages = { type: 'RECEIVE_MESSAGES'; conversations: Record<string, StoredMessage[]>; unread: string[] };

type ChatAction =
  | ReceiveMessages
  | { type: 'ADD_CHAT_MESSAGES'; jid: string; messages: StoredMessage[] }
  | { type: 'CHAT_ATTACHMENT_ERROR'; targetJid: string; id: string; filename?: string }
  | { type: 'REFUSE_CHAT_MESSAGE'; targetJid: string; id: string; reason: string }
  | { type: 'SAVE_CHAT_MESSAGE'; targetJid: string; id: string }
  | { type: 'REMOVE_CHAT_MESSAGE'; targetJid: string; id: string }
  | { type: 'UPDATE_CHAT_MESSAGE_ID'; targetJid: string; oldId: string; newId: string }
  | { type: 'CLEAR_CHAT_MESSAGES'; jid: string }
  | { type: 'CLEAR_ALL_GROUP_MESSAGES'; meJid: string };

type NewMessageAction =
  | ReceiveMessages
  | { type: 'TRACK_NEW_MESSAGE'; groupJid: string }
  | { type: 'CLEAR_NEW_MESSAGES'; jids: string[]; now: string }
  | { type: 'CLEAR_ALL_NEW_MESSAGES'; now: string }
  | MyAffiliationAction;

type ComposerAction =
  | { type: 'FORGET_LAST_ACCOUNT' }
  | { type: 'SET_MESSAGE_DRAFT'; recipientId: string; draft: string }
  | { type: 'SET_PENDING_ATTACHMENT'; recipientId: string; attachment: PendingAttachment }
  | { type: 'UPDATE_PENDING_ATTACHMENT'; recipientId: string; attachmentId: string; attachment: AttachmentChange }
  | { type: 'CLEAR_PENDING_ATTACHMENT'; recipientId: string; attachmentId: string }
  | { type: 'CLEAR_PENDING_ATTACHMENTS'; recipientId: string };

const empty = () => ({});

const stored = (message: StoredMessage): StoredMessage => {
  const { attachment, attachmentInfo } = message;
  if (!attachment) return message;
  const named = typeof attachment === 'string' ? { jid: attachment } : attachment;
  return { ...message, attachment: { ...named, ...attachmentInfo } };
};

/** Two equal messages of one second. So the server's copy is known too: it has an id of its own, and the rest is the same. */
export const isAlike = (written: MessageRecord, { from, body, delay }: MessageRecord) =>
  written.body === body && written.delay === delay && senderOf(from) === written.from;

const withMessages = (conversation: Conversation = {}, messages: StoredMessage[]) => {
  const next = { ...conversation };
  const written = Object.values(conversation).filter(({ pending }) => pending);
  for (const message of messages) {
    const known = message.id in next;
    next[message.id] = stored(message);
    if (known || message.pending) continue;
    const copy = written.findIndex((other) => isAlike(other, message));
    if (copy >= 0) delete next[written.splice(copy, 1)[0].id];
  }
  return next;
};

const changed = (chat: Record<string, Conversation>, jid: string, id: string, change: Partial<StoredMessage>) => {
  const message = chat[jid]?.[id];
  return message ? { ...chat, [jid]: { ...chat[jid], [id]: { ...message, ...change } } } : chat;
};

/** What waits or was refused stays: only here its writer can send it again or take it back. */
const unsentIn = (conversation?: Conversation) => pickBy(conversation, ({ pending }) => !!pending);
const unsentOf = (chat: Record<string, Conversation>) =>
  pickBy(mapValues(chat, unsentIn), (conversation) => Object.keys(conversation).length > 0);

/** Set → its messages. Every one-to-one conversation lies under my own JID. */
export const chat = slice<Record<string, Conversation>, ChatAction>(
  {},
  {
    ADD_CHAT_MESSAGES: (current, { jid, messages }) => ({ ...current, [jid]: withMessages(current[jid], messages) }),
    RECEIVE_MESSAGES: (current, { conversations }) => ({
      ...current,
      ...mapValues(conversations, (messages, jid) => withMessages(current[jid], messages)),
    }),
    CHAT_ATTACHMENT_ERROR: (current, { targetJid, id, filename }) => changed(current, targetJid, id, { error: { filename } }),
    REFUSE_CHAT_MESSAGE: (current, { targetJid, id, reason }) => changed(current, targetJid, id, { refused: reason }),
    SAVE_CHAT_MESSAGE: (current, { targetJid, id }) => changed(current, targetJid, id, { unsaved: false }),
    REMOVE_CHAT_MESSAGE: (current, { targetJid, id }) => ({ ...current, [targetJid]: without(current[targetJid] ?? {}, id) }),
    UPDATE_CHAT_MESSAGE_ID: (current, { targetJid, oldId, newId }) => {
      const message = current[targetJid]?.[oldId];
      if (!message) return current;
      return { ...current, [targetJid]: { ...without(current[targetJid], oldId), [newId]: { ...message, id: newId, pending: false } } };
    },
    CLEAR_CHAT_MESSAGES: (current, { jid }) => ({ ...current, [jid]: unsentIn(current[jid]) }),
    CLEAR_ALL_GROUP_MESSAGES: (current, { meJid }) => ({ ...unsentOf(current), ...pickBy(current, (_, jid) => jid === meJid) }),
    CLEAR_STATE: empty,
  },
);

/** The conversations with unread messages. */
export const newMessages = slice<Record<string, true>, NewMessageAction>(
  {},
  {
    TRACK_NEW_MESSAGE: (current, { groupJid }) => ({ ...current, [groupJid]: true }),
    RECEIVE_MESSAGES: (current, { unread }) =>
      unread.every((jid) => current[jid]) ? current : { ...current, ...Object.fromEntries(unread.map((jid) => [jid, true as const])) },
    CLEAR_NEW_MESSAGES: (current, { jids }) => jids.reduce<Record<string, true>>(without, current),
    UPDATE_MY_AFFILIATION: withoutLeft,
    CLEAR_ALL_NEW_MESSAGES: empty,
    CLEAR_STATE: empty,
  },
);

/** What has been typed for each recipient and not sent. */
export const messageDrafts = slice<Record<string, string>, ComposerAction>(
  {},
  {
    SET_MESSAGE_DRAFT: (current, { recipientId, draft }) => ({ ...current, [recipientId]: draft }),
    FORGET_LAST_ACCOUNT: empty,
  },
);

export const pendingAttachments = slice<Record<string, PendingAttachment[]>, ComposerAction>(
  {},
  {
    SET_PENDING_ATTACHMENT: (current, { recipientId, attachment }) => ({ ...current, [recipientId]: [attachment] }),
    UPDATE_PENDING_ATTACHMENT: (current, { recipientId, attachmentId, attachment }) => ({
      ...current,
      [recipientId]: (current[recipientId] ?? []).map((old) =>
        old.attachmentId === attachmentId ? ({ ...old, ...attachment } as PendingAttachment) : old,
      ),
    }),
    CLEAR_PENDING_ATTACHMENT: (current, { recipientId, attachmentId }) => ({
      ...current,
      [recipientId]: (current[recipientId] ?? []).filter((old) => old.attachmentId !== attachmentId),
    }),
    CLEAR_PENDING_ATTACHMENTS: (current, { recipientId }) => ({ ...current, [recipientId]: [] }),
    CLEAR_STATE: empty,
  },
);

const action = <A extends ChatAction | NewMessageAction | ComposerAction>(record: A) => record;

export const updateChatMessageId = (targetJid: string, oldId: string, newId: string) =>
  action({ type: 'UPDATE_CHAT_MESSAGE_ID', targetJid, oldId, newId });
export const clearChatMessages = (jid: string) => action({ type: 'CLEAR_CHAT_MESSAGES', jid });
export const clearAllGroupMessages = (meJid: string) => action({ type: 'CLEAR_ALL_GROUP_MESSAGES', meJid });

/** It is held against the server's times, and a phone's clock may be ahead of them. */
const now = () => new Date(getServerTime()).toISOString();

export const trackNewMessage = (groupJid: string) => action({ type: 'TRACK_NEW_MESSAGE', groupJid });
export const clearNewMessages = (jids: string[]) => action({ type: 'CLEAR_NEW_MESSAGES', jids, now: now() });
export const clearAllNewMessages = () => action({ type: 'CLEAR_ALL_NEW_MESSAGES', now: now() });

export const setMessageDraft = (recipientId: string, draft: string) => action({ type: 'SET_MESSAGE_DRAFT', recipientId, draft });
export const updatePendingAttachment = (recipientId: string, attachmentId: string, attachment: AttachmentChange) =>
  action({ type: 'UPDATE_PENDING_ATTACHMENT', recipientId, attachmentId, attachment });
export const clearPendingAttachment = (recipientId: string, attachmentId: string) =>
  action({ type: 'CLEAR_PENDING_ATTACHMENT', recipientId, attachmentId });
export const clearPendingAttachments = (recipientId: string) => action({ type: 'CLEAR_PENDING_ATTACHMENTS', recipientId });
