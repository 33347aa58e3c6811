import { flashRefusal } from '../../core/flashMessage';
import { i18n } from '../../i18n';
import { OfflineRequestType, registerHandler, type Handler } from '../../net/queue';
import { dispatch } from '../../store/access';
import { getWhiteboard } from './actions';
import type { AnnotationFeature } from './feature';
import { knowWhatWaits, noteAnswer } from './unsent';
import { WhiteboardApi } from './whiteboardApi';

/** The drawing is again what it is for everybody else. */
const takeBack = (jid: string, id: string, feature?: AnnotationFeature) => {
  noteAnswer(jid, id, false, feature);
  void dispatch(getWhiteboard(jid, true));
};

const features: Handler<{ jid: string; geoJson: AnnotationFeature }> = {
  about: ({ jid, geoJson }) => `${jid} ${geoJson.id}`,
  process: async ({ jid, geoJson }) => {
    await knowWhatWaits();
    await WhiteboardApi.update(jid, geoJson);
    noteAnswer(jid, geoJson.id, true, geoJson);
  },
  refused: ({ jid, geoJson }, reason) => {
    flashRefusal(i18n.t('common:err:updateFail', { name: geoJson.properties.label || i18n.t('wb:annotations') }), reason);
    takeBack(jid, geoJson.id, geoJson);
  },
};

const featureDeletes: Handler<{ jid: string; featureId: string }> = {
  about: ({ jid, featureId }) => `${jid} ${featureId}`,
  process: async ({ jid, featureId }) => {
    await knowWhatWaits();
    await WhiteboardApi.deleteFeature(jid, featureId);
    noteAnswer(jid, featureId, true);
  },
  refused: ({ jid, featureId }, reason) => {
    flashRefusal(i18n.t('common:err:deleteFail', { name: i18n.t('wb:annotations') }), reason);
    takeBack(jid, featureId);
  },
};

export const registerDrawingQueue = () => {
  registerHandler(OfflineRequestType.FEATURE, features);
  registerHandler(OfflineRequestType.FEATURE_DELETE, featureDeletes);
};
