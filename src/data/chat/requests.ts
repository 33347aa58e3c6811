import { ApiEndpoints } from '../../net/endpoints';
import { OfflineRequestType, queueRequest } from '../../net/queue';
import { fetchAccepted, post, RequestError } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import { requestOf, type MessageRecord } from './message';

export const ChatApi = {
  /** The message reaches the server when its turn comes. `earlier` says how many were written alike in the same second. */
  send: (message: MessageRecord, earlier?: number) => queueRequest({ type: OfflineRequestType.MESSAGE, message, earlier }),

  /** Completes when the server has the message. */
  sendMessage: async (message: MessageRecord, timeout?: number, signal?: AbortSignal) => {
    const { to, body, attachment, ...others } = requestOf(message);
    const file = typeof attachment === 'object' ? attachment?.jid : attachment;
    const fields = { ...others, text: body, target: to, attachment: file || undefined };
    const headers = { 'Content-Type': 'application/x-www-form-urlencoded' };
    const reply = await fetchAccepted(buildEndpoint(ApiEndpoints.MESSAGING_PUBLISH), post(fields, { headers, signal }), timeout);
    if (reply.success !== true) throw new RequestError('The server did not say whether it has the message');
  },
};
