import { flashRefusal } from '../core/flashMessage';
import { i18n } from '../i18n';
import { OfflineRequestType, registerHandler, type Handler } from '../net/queue';
import { dispatch } from '../store/access';
import { registerChatQueue } from './chat/queue';
import type { AnnotationFeature } from './drawings/feature';
import { WhiteboardApi } from './drawings/whiteboardApi';
import { getSitrep } from './reports/actions';
import { registerReports } from './reports/queue';
import { registerSitrepLoader } from './reports/receive';
import { reportRequests } from './reports/requests';
import { registerProfileQueue } from './sets/profileQueue';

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

export const registerQueueHandlers = () => {
  registerChatQueue();
  registerHandler(OfflineRequestType.FEATURE, features);
  registerHandler(OfflineRequestType.FEATURE_DELETE, featureDeletes);
  registerProfileQueue();
  registerReports({ ...reportRequests, reload: (jid) => dispatch(getSitrep(jid)) });
  registerSitrepLoader(getSitrep);
};
