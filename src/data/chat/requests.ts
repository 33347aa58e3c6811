import type { MessageRequest } from './message';
import { ApiEndpoints } from '../../net/endpoints';
import { fetchWithTimeout, post, RequestError } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import { ANSWER_TIMEOUT, OfflineRequestType, queueRequest } from '../../net/queue';

export type ChatReply = { success?: boolean; reason?: string };

const ANSWERED = new Set([200, 400, 403]);

export const ChatApi = {
  /** The message reaches the server when its turn comes; an urgent one is the next. */
  send: (message: MessageRequest, isUrgent?: boolean) => queueRequest({ type: OfflineRequestType.MESSAGE, message }, isUrgent),

  sendMessage: async ({ delay, body, to, broadcast, attachment }: MessageRequest): Promise<ChatReply> => {
    const url = buildEndpoint(ApiEndpoints.MESSAGING_PUBLISH);
    const jid = typeof attachment === 'object' ? attachment?.jid : attachment;
    const fields = { delay, text: body, target: to, broadcast: broadcast || undefined, attachment: jid || undefined };
    const headers = { 'Content-Type': 'application/x-www-form-urlencoded' };
    const reply = await fetchWithTimeout(url, post(fields, { headers }), ANSWER_TIMEOUT);
    if (!ANSWERED.has(reply.status)) throw new RequestError(`${url} ${reply.status}`, { status: reply.status });
    return JSON.parse(reply.body);
  },
};
