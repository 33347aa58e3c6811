import { ChatApi } from './requests';
import { CrashReporter } from '../../platform/crash';
import { EmergencyAlertActions } from '../alerts/emergencyAlert';
import { bareJid, isSet, isUserJid } from '../../core/jid';
import { createNotification, NOTIFICATION_NEW_MESSAGE } from '../alerts/notifications';
import { ServiceRegistry } from '../services';
import type { Thunk } from '../../store/access';
import type { Message, MessageRecord } from './message';
import { isAlike, trackNewMessage, type PendingAttachment, type StoredMessage } from './slices';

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
  (jid: string, message: Message): Thunk =>
  (dispatch, getState) => {
    const { chat, me } = getState();
    const written = message.toObject();
    const alike = Object.values(chat[conversationOf(jid, me)] ?? {}).filter((other) => other.to === written.to && isAlike(written, other));
    dispatch(addChatMessages(jid, [{ ...written, pending: true }]));
    ChatApi.send(written, alike.length).catch(CrashReporter.report);
  };

/** The server does not want a message that was written here. */
export const refuseMessage =
  ({ to, id }: MessageRecord, reason: string): Thunk =>
  (dispatch, getState) => {
    dispatch({ type: 'REFUSE_CHAT_MESSAGE', targetJid: conversationOf(to, getState().me), id, reason });
  };

/** Messages that the server has pushed, by others or as echoes of my own. Hand in all that came together: it is one change. */
export const notifyMessages =
  (messages: MessageRecord[]): Thunk =>
  (dispatch, getState) => {
    const { emergencyAlert, me, myResource, newMessages } = getState();
    const conversations = new Map<string, MessageRecord[]>();
    const [recipients, unread] = [new Set<string>(), new Set<string>()];
    for (const message of messages) {
      const { to, from, type } = message;
      const conversation = conversationOf(isSet({ jid: to }) ? to : bareJid(from), me);
      const added = conversations.get(conversation);
      if (added) added.push(message);
      else conversations.set(conversation, [message]);
      if (from.endsWith(`${me}/${myResource}`)) continue;
      unread.add(conversation);
      if (emergencyAlert.enabled && type === 'emergency') {
        // Without a place to go to, nobody could respond, and the alarm would never end.
        dispatch(EmergencyAlertActions.alert(to || conversation, from));
        ServiceRegistry.Notification.startEmergencyAlarm();
      } else recipients.add(conversationOf(to, me));
    }
    for (const recipient of recipients) dispatch(createNotification(NOTIFICATION_NEW_MESSAGE, { recipient }));
    for (const conversation of unread) if (!(conversation in newMessages)) dispatch(trackNewMessage(conversation));
    for (const [conversation, added] of conversations) dispatch(addChatMessages(conversation, added));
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
