import type { MessageRecord, MessageRequest } from './chat/message';
import { chatAttachmentError } from './chat/actions';
import { flashMessage } from '../core/flashMessage';
import { sameLogin } from '../core/loginNumber';
import { publishObject, type PublishRecord } from './files/requests';
import { dispatch } from '../store/access';
import { isEqual, pickBy } from '../core/utils';
import type { AnnotationFeature } from './drawings/feature';
import { WhiteboardApi } from './drawings/whiteboardApi';
import { LocalDatabase } from '../net/database';
import { ProfileApi } from './account/profileApi';
import type { RequestError } from '../net/request';
import { ChatApi } from './chat/requests';
import { ANSWER_TIMEOUT, locked, OfflineRequestType, registerHandler, type Handler } from '../net/queue';

const messages: Handler<{ message: MessageRequest }> = {
  process: async ({ message }) => {
    const current = sameLogin();
    const { success, reason } = await ChatApi.sendMessage(message);
    if (success) return 'done';
    if (!reason) return 'again';
    if (current()) flashMessage(reason);
    return 'done';
  },
};

/** Whatever the server answers, it will not answer otherwise next time. */
const untilAnswered = async (request: Promise<unknown>) => {
  try {
    await request;
  } catch (error) {
    if ((error as RequestError).reason === 'network') return 'wait';
  }
  return 'done';
};

const features: Handler<{ jid: string; geoJson: AnnotationFeature }> = {
  process: async ({ jid, geoJson }) => untilAnswered(WhiteboardApi.update(jid, geoJson)),
};

const featureDeletes: Handler<{ jid: string; featureId: string }> = {
  process: async ({ jid, featureId }) => untilAnswered(WhiteboardApi.deleteFeature(jid, featureId)),
};

/** A message as the chat wrote it, which goes out with the object as its attachment. */
type Publication = { publish: { object: PublishRecord }; message?: MessageRecord & { broadcast?: true } };

const publications: Handler<Publication> = {
  process: async ({ publish: { object }, message }, isOurs) => {
    const current = sameLogin();
    const reply = await publishObject(object, ANSWER_TIMEOUT);
    if (!reply) return 'wait';
    const attachment = reply.result2?.[0]?.json?.jid;
    if (message && attachment && isOurs()) {
      const { to, body, delay, type, broadcast = type === 'broadcast' || undefined } = message;
      await ChatApi.send({ to, body, delay, broadcast, attachment });
    }
    if (!attachment && current()) {
      if (reply.reason) flashMessage(reply.reason);
      if (message) dispatch(chatAttachmentError(message.to, message.id, object.name));
    }
    return 'done';
  },
};

/** User → what has been edited and not accepted yet. */
const edits = () => LocalDatabase.getTable('profileUpdate');

const profiles: Handler<{ data: { jid: string; props: Record<string, unknown> } }> = {
  admit: async (request) => {
    const { jid, props } = request.data;
    await edits().set(jid, { ...(await edits().get(jid)), ...props });
    return request;
  },
  process: async ({ data: { jid } }, isOurs) => {
    const sent = await edits().get(jid);
    if (!sent) return 'done';
    if (!(await ProfileApi.updateProfile(jid, sent, ANSWER_TIMEOUT))) return 'again';
    // What has been edited meanwhile goes with the row that it brought.
    await locked(async () => {
      const left = pickBy(await edits().get(jid), (value, field) => !isEqual(value, sent[field]));
      if (!isOurs()) return;
      if (Object.keys(left).length > 0) await edits().set(jid, left);
      else await edits().delete(jid);
    });
    return 'done';
  },
};

export const registerQueueHandlers = () => {
  registerHandler(OfflineRequestType.MESSAGE, messages);
  registerHandler(OfflineRequestType.FEATURE, features);
  registerHandler(OfflineRequestType.FEATURE_DELETE, featureDeletes);
  registerHandler(OfflineRequestType.PUBLISH, publications);
  registerHandler(OfflineRequestType.PROFILE_UPDATE, profiles);
};
