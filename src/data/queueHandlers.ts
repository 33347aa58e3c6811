import { flashRefusal } from '../core/flashMessage';
import { sameLogin } from '../core/loginNumber';
import { isEqual, pickBy } from '../core/utils';
import { i18n } from '../i18n';
import { LocalDatabase } from '../net/database';
import { ANSWER_TIMEOUT, locked, OfflineRequestType, registerHandler, type Handler } from '../net/queue';
import { isRefusal } from '../net/request';
import { ProfileApi } from './account/profileApi';
import { registerChatQueue } from './chat/queue';
import type { AnnotationFeature } from './drawings/feature';
import { WhiteboardApi } from './drawings/whiteboardApi';

const features: Handler<{ jid: string; geoJson: AnnotationFeature }> = {
  about: ({ jid, geoJson }) => `${jid} ${geoJson.id}`,
  process: ({ jid, geoJson }) => WhiteboardApi.update(jid, geoJson),
  refused: ({ geoJson }, reason) =>
    flashRefusal(i18n.t('common:err:updateFail', { name: geoJson.properties.label || i18n.t('wb:annotations') }), reason),
};

const featureDeletes: Handler<{ jid: string; featureId: string }> = {
  about: ({ jid, featureId }) => `${jid} ${featureId}`,
  process: ({ jid, featureId }) => WhiteboardApi.deleteFeature(jid, featureId),
  refused: (_, reason) => flashRefusal(i18n.t('common:err:deleteFail', { name: i18n.t('wb:annotations') }), reason),
};

/** User → what has been edited and not accepted yet. */
const edits = () => LocalDatabase.getTable('profileUpdate');

/** What has been edited while the others were on their way goes with the row that it brought. */
const forgetEdits = (jid: string, sent: Record<string, unknown>, isOurs: () => boolean) =>
  locked(async () => {
    const left = pickBy(await edits().get(jid), (value, field) => !isEqual(value, sent[field]));
    if (!isOurs()) return;
    if (Object.keys(left).length > 0) await edits().set(jid, left);
    else await edits().delete(jid);
  });

const profiles: Handler<{ data: { jid: string; props: Record<string, unknown> } }> = {
  about: ({ data }) => `profile ${data.jid}`,
  admit: async (request) => {
    const { jid, props } = request.data;
    await edits().set(jid, { ...(await edits().get(jid)), ...props });
    return request;
  },
  process: async ({ data: { jid } }, isOurs) => {
    const current = sameLogin();
    const sent = await edits().get(jid);
    if (!sent) return;
    try {
      await ProfileApi.sendProfile(jid, sent, ANSWER_TIMEOUT);
    } catch (error) {
      // Or every later edit would be refused with them.
      if (isRefusal(error) && current()) await forgetEdits(jid, sent, isOurs);
      throw error;
    }
    await forgetEdits(jid, sent, isOurs);
  },
  refused: (_, reason) => flashRefusal(i18n.t('mobile:unableToSaveProfile'), reason),
};

export const registerQueueHandlers = () => {
  registerChatQueue();
  registerHandler(OfflineRequestType.FEATURE, features);
  registerHandler(OfflineRequestType.FEATURE_DELETE, featureDeletes);
  registerHandler(OfflineRequestType.PROFILE_UPDATE, profiles);
};
