import { flashRefusal } from '../../core/flashMessage';
import { sameLogin } from '../../core/loginNumber';
import { uuid } from '../../core/utils';
import { addChatMessages, hideUnsentMessage, markSaved, setPendingAttachment } from '../../data/chat/actions';
import type { NewAttachment, PendingAttachment, StoredAttachment } from '../../data/chat/slices';
import { ACTION, type Action } from '../../data/files/actionRules';
import { FileSystem } from '../../data/files/fileSystem';
import type { ObjectEntry } from '../../data/files/objectIndex';
import { nounOf } from '../../data/files/objectTypes';
import { setByJid } from '../../data/sets/selectors';
import { pendingChatSubmits } from '../../data/transfers/pendingChatSubmits';
import { i18n } from '../../i18n';
import { OfflineRequestType, queueRequest } from '../../net/queue';
import { dispatch, state } from '../../store/access';
import type { Recipient } from '../recipients';
import { createMessage, sendMessage } from '../sending';

const { t } = i18n;

/** What can become of a stored file that somebody picks for a message. */
const CHAT_ACTIONS = new Set<Action>([ACTION.COPY, ACTION.SHARE_EDIT, ACTION.SHARE_READ_ONLY, ACTION.SELECT]);

const rootOf = (jid: string) => setByJid(state(), jid)?.rootNodeId;

export const canAttach = (jid: string) => FileSystem.canPublishTo(jid, rootOf(jid));

export const canSelect = (object: ObjectEntry, jid: string) =>
  ACTION.SELECT in FileSystem.getActions(object, jid, rootOf(jid) ?? 0, CHAT_ACTIONS);

/** Makes a stored file the attachment of the next message. Tells whether it did: the question what is to be done may be closed. */
export const attachStoredFile = async (object: ObjectEntry, jid: string) => {
  const { action } = await FileSystem.showOptionsForFile(object, jid, rootOf(jid) ?? 0, CHAT_ACTIONS);
  if (action) dispatch(setPendingAttachment(jid, { ...object, action, attachmentId: uuid() }));
  return !!action;
};

const NAMES: Partial<Record<Action, () => string>> = {
  [ACTION.COPY]: () => t('common:actions:copy'),
  [ACTION.SHARE_EDIT]: () => t('common:actions:shareType', { type: t('common:labels:canEdit') }),
  [ACTION.SHARE_READ_ONLY]: () => t('common:actions:shareType', { type: t('common:labels:readOnly') }),
  [ACTION.SELECT]: () => t('common:actions:select'),
};

/** First the file has to be where the recipient finds it. */
const sendStored = async (recipient: Recipient, text: string, attachment: StoredAttachment) => {
  const { action, name: filename, type } = attachment;
  const current = sameLogin();
  let sent: string | undefined;
  const onSuccess = (jid?: string) => {
    sent = jid;
  };
  const onFailure = (reason: string) => {
    const kind = t(nounOf(type));
    flashRefusal(t('common:err:fileSystemFailure', { filename, type: kind, action: NAMES[action]?.() ?? '' }), reason);
  };
  const always = () => ({ action, forAll: true });
  const root = rootOf(recipient.jid) ?? 0;
  await FileSystem.send(recipient.jid, root, [attachment], new Set([action]), { onSuccess, onFailure }, always);
  // It would go out in the name of whoever has signed in since.
  if (!sent || !current()) return false;
  sendMessage(recipient, text, { attachment: sent });
  return true;
};

/** The message goes out once the server has the file: with its upload, or with what the upload has left behind. */
const sendUploaded = async (recipient: Recipient, text: string, chosen: PendingAttachment & NewAttachment) => {
  // The upload may have ended since the screen was drawn. It would not look for a message any more.
  const now = state().pendingAttachments[recipient.jid]?.find(({ attachmentId }) => attachmentId === chosen.attachmentId);
  const { isSending, ...attachment } = now ?? chosen;
  const { uploadId, uri } = attachment;
  if (!uploadId && !uri) return false;
  const message = createMessage(recipient, text, { attachment: { uploadId: uploadId ?? undefined } });
  dispatch(addChatMessages(recipient.jid, [{ ...message, pending: true, unsaved: true }]));
  try {
    if (uploadId) await pendingChatSubmits.submit(uploadId, message);
    else await queueRequest({ type: OfflineRequestType.PUBLISH, publish: { object: attachment }, message });
  } catch (error) {
    // The device could not write it down. The file and its text stay where they are, to be sent again.
    dispatch(hideUnsentMessage(message));
    throw error;
  }
  dispatch(markSaved(message));
  return true;
};

/** Sends a text with its file, once. Tells whether both are on their way. */
export const sendAttachment = (recipient: Recipient, text: string, attachment: PendingAttachment): Promise<boolean> =>
  attachment.action ? sendStored(recipient, text, attachment) : sendUploaded(recipient, text, attachment);
