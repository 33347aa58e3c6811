import { queuedRequests, reviseRequest, startQueue, type Queued } from '../../net/queue';
import { getXmppDate } from '../../net/xmpp/time';
import type { Thunk } from '../../store/access';
import { addChatMessages, conversationOf } from './actions';
import type { MessageRecord } from './message';
import type { StoredMessage } from './slices';

/** Those of earlier versions do not know what the chat has shown. */
const messageOf = ({ request }: Queued): MessageRecord | undefined => (request.message?.id ? request.message : undefined);
const isRowOf =
  ({ id }: StoredMessage) =>
  (queued: Queued) =>
    messageOf(queued)?.id === id;

/** Shows again what was written here before a restart or a log-out and has not gone out: it waits, or it was refused. */
export const showQueuedMessages = (): Thunk<Promise<void>> => async (dispatch) => {
  for (const queued of await queuedRequests()) {
    const message = messageOf(queued);
    if (message) dispatch(addChatMessages(message.to, [{ ...message, pending: true, refused: queued.request.refusal }]));
  }
};

/** A refused message goes out as if it were written now. One that waits has its next try at once. */
export const sendMessageAgain =
  (message: StoredMessage): Thunk<Promise<void>> =>
  async (dispatch) => {
    if (message.refused === undefined) return startQueue();
    const { refused, error, ...written } = { ...message, delay: getXmppDate() };
    dispatch(addChatMessages(message.to, [written]));
    await reviseRequest(isRowOf(message), (request) => ({ ...request, message: { ...request.message, delay: written.delay } }));
  };

/** A message that has not gone out, or was refused, is forgotten. Should the server have it after all, it shows as everybody sees it. */
export const takeBackMessage =
  (message: StoredMessage): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    await reviseRequest(isRowOf(message), () => undefined);
    dispatch({ type: 'REMOVE_CHAT_MESSAGE', targetJid: conversationOf(message.to, getState().me), id: message.id });
  };
