import { OfflineRequestType, queuedRequests, reviseRequest, startQueue, type Queued } from '../../net/queue';
import { getXmppDate } from '../../net/xmpp/time';
import type { Thunk } from '../../store/access';
import { removePlaceholder } from '../files/actions';
import { ServiceRegistry } from '../services';
import { pendingChatSubmits } from '../transfers/pendingChatSubmits';
import { arriving } from '../transfers/queueUpload';
import { fileUploads } from '../transfers/uploadTask';
import { addChatMessages, hideUnsentMessage, keepMessage } from './actions';
import type { MessageRecord } from './message';
import type { StoredMessage } from './slices';

/** Those of earlier versions do not know what the chat has shown. */
const messageOf = ({ request }: Queued): MessageRecord | undefined => (request.message?.id ? request.message : undefined);
const isRowOf =
  ({ id }: StoredMessage) =>
  (queued: Queued) =>
    messageOf(queued)?.id === id;

/** Shows again what was written here before a restart or a log-out and has not gone out: it waits, for its file too, or was refused. */
export const showQueuedMessages = (): Thunk<Promise<void>> => async (dispatch) => {
  const rows = await queuedRequests();
  const uploads = new Set([...arriving, ...Object.keys(await fileUploads().getDict())]);
  for (const queued of rows) {
    const message = messageOf(queued);
    if (message) dispatch(addChatMessages(message.to, [{ ...message, pending: true, refused: queued.request.refusal }]));
    if (queued.type === OfflineRequestType.UPLOAD) uploads.add(queued.request.id);
  }
  for (const [upload, message] of Object.entries(await pendingChatSubmits.all())) {
    const isWaiting = uploads.has(upload);
    // The app has ended: either its file had just taken it along, or that had not been copied yet and is lost.
    const isTaken = rows.some(isRowOf(message));
    if (isTaken || !isWaiting) await pendingChatSubmits.cancel(upload);
    if (!isTaken) dispatch(addChatMessages(message.to, [{ ...message, pending: true, error: isWaiting ? undefined : {} }]));
  }
};

/** The upload for which a message waits. */
export const uploadOf = ({ attachment }: StoredMessage) => (typeof attachment === 'object' && attachment?.uploadId) || undefined;

/** A refused message goes out as if it were written now. One that waits, or its file, has its next try at once. */
export const sendMessageAgain =
  (message: StoredMessage): Thunk<Promise<void>> =>
  async (dispatch) => {
    const upload = uploadOf(message);
    if (message.refused === undefined) return upload ? ServiceRegistry.Upload.resume(upload) : startQueue();
    const { refused, error, pending, unsaved, ...written } = { ...message, delay: getXmppDate() };
    dispatch(addChatMessages(message.to, [{ ...written, pending, unsaved }]));
    if (unsaved) return dispatch(keepMessage(written));
    await reviseRequest(isRowOf(message), (request) => ({ ...request, message: { ...request.message, delay: written.delay } }));
  };

/** A message that has not gone out, or was refused, is forgotten. Should the server have it after all, it shows as everybody sees it. */
export const takeBackMessage =
  (message: StoredMessage): Thunk<Promise<void>> =>
  async (dispatch) => {
    const upload = uploadOf(message);
    // Its file would take it along with the next connection.
    if (upload) await ServiceRegistry.Upload.cancel(upload);
    await reviseRequest(isRowOf(message), ({ publish }) => {
      // In its folder the file stands as one that is on its way.
      if (publish?.object.placeholder) dispatch(removePlaceholder(publish.object.placeholder));
      return undefined;
    });
    dispatch(hideUnsentMessage(message));
  };
