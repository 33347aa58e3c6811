import { ChatApi } from './requests';
import { CrashReporter } from '../../platform/crash';
import { alarmFor, alarmForMissedCalls, hasAlarmed, isFromThisDevice, isRecent } from '../alerts/alarms';
import { checkPanicButton } from '../alerts/panicButton';
import { bareJid, isDeptJid, isSet, isUserJid } from '../../core/jid';
import { createNotification, NOTIFICATION_NEW_MESSAGE } from '../alerts/notifications';
import { ServiceRegistry } from '../services';
import { failureText } from '../transfers/failure';
import { hasConnection } from '../account/slices';
import { getServerTime } from '../../net/xmpp/time';
import type { State, Thunk } from '../../store/access';
import { cameSince } from '../news/messages';
import { isPossibleCall, isUnseen, type MessageRecord } from './message';
import { isAlike, type PendingAttachment, type StoredMessage } from './slices';

/** Every one-to-one conversation lies under my own JID. */
export const conversationOf = (jid: string, me: string) => (isUserJid(jid) ? me : jid);

/** Hand in all messages that came together: it is one change. */
export const addChatMessages =
  (jid: string, messages: StoredMessage[]): Thunk =>
  (dispatch, getState) => {
    dispatch({ type: 'ADD_CHAT_MESSAGES', jid: conversationOf(jid, getState().me), messages });
  };

/** Shows a message at once, and sends it when there is a connection. */
export const sendMessage =
  (jid: string, written: MessageRecord): Thunk =>
  (dispatch, getState) => {
    const { chat, me } = getState();
    const alike = Object.values(chat[conversationOf(jid, me)] ?? {}).filter((other) => other.to === written.to && isAlike(written, other));
    dispatch(addChatMessages(jid, [{ ...written, pending: true, unsaved: true }]));
    void dispatch(keepMessage(written, alike.length));
  };

/** From now on a message outlives the app. When the device cannot note it down, its writer is told. */
export const keepMessage =
  (message: MessageRecord, earlier?: number): Thunk<Promise<void>> =>
  async (dispatch) => {
    try {
      await ChatApi.send(message, earlier);
    } catch (error) {
      CrashReporter.report(error);
      dispatch(refuseMessage(message, failureText(error)));
      return;
    }
    dispatch(markSaved(message));
  };

export const markSaved =
  ({ to, id }: MessageRecord): Thunk =>
  (dispatch, getState) => {
    dispatch({ type: 'SAVE_CHAT_MESSAGE', targetJid: conversationOf(to, getState().me), id });
  };

/** The server does not want a message that was written here, or the device cannot keep it. */
export const refuseMessage =
  ({ to, id }: MessageRecord, reason: string): Thunk =>
  (dispatch, getState) => {
    dispatch({ type: 'REFUSE_CHAT_MESSAGE', targetJid: conversationOf(to, getState().me), id, reason });
  };

/** Takes back only what the chat shows. */
export const hideUnsentMessage =
  ({ to, id }: MessageRecord): Thunk =>
  (dispatch, getState) => {
    dispatch({ type: 'REMOVE_CHAT_MESSAGE', targetJid: conversationOf(to, getState().me), id });
  };

/** Notes when a message of somebody else has come. One that is told again keeps its time. */
const withArrival = (state: State) => {
  const now = new Date(getServerTime()).toISOString();
  return (conversation: string, message: MessageRecord, isNew = true): StoredMessage => {
    const known = state.chat[conversation]?.[message.id];
    const arrived = known ? known.arrived : isNew && !isFromThisDevice(message, state) && now;
    return arrived ? { ...message, arrived } : message;
  };
};

export type History = [jid: string, messages: MessageRecord[]];

/** Messages that have been read back, each under its conversation. `held` are those that there were before the connection was lost. */
export const addHistories =
  (histories: History[], held: State['chat'] = {}): Thunk =>
  (dispatch, getState) => {
    const { me } = getState();
    const conversations: Record<string, StoredMessage[]> = {};
    const arrive = withArrival(getState());
    for (const [jid, messages] of histories) {
      const conversation = conversationOf(jid, me);
      const came = new Set(cameSince(held[conversation], messages));
      const all = messages.map((message) => arrive(conversation, message, came.has(message)));
      if (all.length > 0) (conversations[conversation] ??= []).push(...all);
    }
    if (Object.keys(conversations).length > 0) dispatch({ type: 'RECEIVE_MESSAGES', conversations, unread: [] });
  };

/** Of a burst, each kind of recipient that the notification settings tell apart is announced once. */
const announce =
  (recipients: Set<string>): Thunk =>
  (dispatch, getState) => {
    const { me, activeGroups } = getState();
    const kindOf = (jid: string) => (isDeptJid(jid) ? 'dept' : jid === me || jid === activeGroups[0] ? jid : 'other');
    const kinds = new Map([...recipients].map((jid) => [kindOf(jid), jid]));
    for (const recipient of kinds.values()) dispatch(createNotification(NOTIFICATION_NEW_MESSAGE, { recipient }));
  };

/** Messages that the server has pushed, by others or as echoes of my own. Hand in all that came together: it is one change. */
export const notifyMessages =
  (messages: MessageRecord[]): Thunk =>
  (dispatch, getState) => {
    const before = getState();
    const { chat, emergencyAlert, me } = before;
    const conversations: Record<string, StoredMessage[]> = {};
    const [recipients, unread] = [new Set<string>(), new Set<string>()];
    // An old one is what a server sends again, unless it comes in the middle of a session: then its sender had no connection until now.
    const isNews = (message: MessageRecord) => isRecent(message) || hasConnection(before);
    const arrive = withArrival(before);
    for (const message of messages) {
      const { to, from, type } = message;
      const conversation = conversationOf(isSet({ jid: to }) ? to : bareJid(from), me);
      (conversations[conversation] ??= []).push(arrive(conversation, message));
      // Some servers send their last item again at each connect, after a restart too.
      const isKnown = !!chat[conversation]?.[message.id] || (type === 'emergency' && hasAlarmed(before, message));
      if (isKnown || isUnseen(message) || isFromThisDevice(message, before)) continue;
      unread.add(conversation);
      if (!emergencyAlert.enabled || type !== 'emergency') recipients.add(conversationOf(to, me));
      else if (isNews(message)) dispatch(alarmFor(message, conversation));
    }
    dispatch(announce(recipients));
    dispatch({ type: 'RECEIVE_MESSAGES', conversations, unread: [...unread] });
    // One that somebody's look at the history has brought first is known, and has not alarmed.
    if (messages.some(({ type }) => type === 'emergency')) dispatch(alarmForMissedCalls());
    const possibleCalls = messages.filter((message) => isPossibleCall(message) && isNews(message) && !isFromThisDevice(message, before));
    if (possibleCalls.length > 0) dispatch(checkPanicButton(possibleCalls));
  };

export const notifyMessage = (message: MessageRecord) => notifyMessages([message]);

/** The file of a message could not be sent. */
export const chatAttachmentError =
  (targetJid: string, id: string, filename?: string): Thunk =>
  (dispatch, getState) => {
    dispatch({ type: 'CHAT_ATTACHMENT_ERROR', targetJid: conversationOf(targetJid, getState().me), id, filename });
  };

/** A recipient has one file waiting; the upload of the one before ends. */
export const setPendingAttachment =
  (recipientId: string, attachment: PendingAttachment): Thunk =>
  (dispatch, getState) => {
    const uploadId = getState().pendingAttachments[recipientId]?.[0]?.uploadId;
    if (uploadId) ServiceRegistry.Upload.cancel(uploadId).catch(() => undefined);
    dispatch({ type: 'SET_PENDING_ATTACHMENT', recipientId, attachment });
  };
