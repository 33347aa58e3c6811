/*
 * Tells the request queue how to send chat messages and publish files, and what to show when the
 * server refuses. After an earlier try, both handlers first look whether the server already has
 * the thing, so that it does not arrive twice. A file that carries a message passes through both:
 * its publication returns a message request with the new attachment. Since the log-in can change
 * during a wait, `process` checks it before it touches the store.
 */
import { flashRefusal } from '../../core/flashMessage';
import { sameLogin } from '../../core/loginNumber';
import { i18n } from '../../i18n';
import { ANSWER_TIMEOUT, OfflineRequestType, registerHandler, type Handler } from '../../net/queue';
import { isRefusal, RequestError } from '../../net/request';
import { dispatch } from '../../store/access';
import { removePlaceholder } from '../files/actions';
import { findPublished, livingFolder } from '../files/published';
import { publishObject, type PublishRecord } from '../files/requests';
import { requestItems } from '../sets/itemQuery';
import { flashUploadFailure } from '../transfers/failure';
import { addChatMessages, chatAttachmentError, hideUnsentMessage, refuseMessage } from './actions';
import { findArrived } from './arrived';
import type { MessageRecord } from './message';
import { ChatApi } from './requests';

const messageRequests = { requestItems, sendMessage: ChatApi.sendMessage };
const publicationRequests = { requestItems, publishObject };

const messages: Handler<{ message: MessageRecord; earlier?: number }, typeof messageRequests> = {
  about: ({ message }) => message.to,
  requests: messageRequests,
  process: async ({ message, earlier, wasTried }, ask) => {
    const current = sameLogin();
    // A first try skips the search and sends at once. `earlier` counts the messages written alike
    // in the same second.
    const arrived = wasTried && (await findArrived(ask.requestItems, message, earlier));
    if (!arrived) return ask.sendMessage(message);
    // The server has the message, so nothing is left to send; only the store of another log-in
    // must not get it.
    if (!current()) return undefined;
    dispatch(addChatMessages(message.to, arrived));
    // A log-in that broke off may have brought the server's copy before this one was shown again.
    dispatch(hideUnsentMessage(message));
  },
  refused: ({ message }, reason) => {
    flashRefusal(i18n.t('common:msg:failedToSendMessage'), reason);
    dispatch(refuseMessage(message, reason));
    return true;
  },
};

/** A message that is written with the object goes out with it as its attachment. */
const publications: Handler<{ publish: { object: PublishRecord }; message?: MessageRecord }, typeof publicationRequests> = {
  // The message's set goes first, so the publication and the message it turns into are about the
  // same one.
  about: ({ publish, message }) => message?.to ?? publish.object.setJid,
  requests: publicationRequests,
  process: async ({ publish: { object }, message, wasTried }, ask) => {
    const current = sameLogin();
    const arrived = wasTried && (await findPublished(ask.requestItems, object));
    // Anything falsy becomes undefined, so that `??=` publishes only when no earlier copy was
    // found.
    let published = arrived || undefined;
    try {
      published ??= (await ask.publishObject(object, ANSWER_TIMEOUT)).result2?.[0]?.json;
    } catch (error) {
      // Only a refusal leads to a look for another folder. If the object was meant for folder A
      // and `livingFolder` gives B, a new publication for B is returned with the same message; if
      // it gives A again, or the failure was no refusal, the error goes on.
      const parentNode = isRefusal(error) ? await livingFolder(ask.requestItems, object) : object.parentNode;
      if (parentNode === object.parentNode) throw error;
      return { type: OfflineRequestType.PUBLISH, publish: { object: { ...object, parentNode } }, message };
    }
    // Only the placeholder depends on the log-in; the message that follows is returned either way.
    if (object.placeholder && current()) dispatch(removePlaceholder(object.placeholder));
    const attachment = published?.jid;
    if (!message) return undefined;
    // An answer can succeed and still name no object. Without this error the message would go out
    // without its file.
    if (!attachment) throw new RequestError('An object without a name', { status: 200, reason: i18n.t('common:err:fileUploadFailed') });
    // It takes the place of the publication: whatever happens now, the object is not published again.
    return { type: OfflineRequestType.MESSAGE, message: { ...message, attachment } };
  },
  refused: ({ publish: { object }, message }, reason) => {
    flashUploadFailure(object.name, reason);
    // The file is not coming, so its folder must not go on showing it as on its way.
    if (object.placeholder) dispatch(removePlaceholder(object.placeholder));
    if (!message) return !!object.placeholder;
    dispatch(chatAttachmentError(message.to, message.id, object.name));
    dispatch(refuseMessage(message, reason));
    return true;
  },
};

/**
 * Both are registered together because a publication can hand over a request of the other type.
 */
export const registerChatQueue = () => {
  registerHandler(OfflineRequestType.MESSAGE, messages);
  registerHandler(OfflineRequestType.PUBLISH, publications);
};
