import { flashRefusal } from '../../core/flashMessage';
import { i18n } from '../../i18n';
import { changeRequest, OfflineRequestType, registerHandler, waitingRequests, type Handler } from '../../net/queue';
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

const { FEATURE, FEATURE_DELETE } = OfflineRequestType;

type Update = { jid: string; geoJson: AnnotationFeature };
type Deletion = { jid: string; featureId: string };

const features: Handler<Update> = {
  about: ({ jid, geoJson }) => `${jid} ${geoJson.id}`,
  /** Only the newest state of a drawing goes out: on a slow line others would be shown all that somebody has tried, minutes late. */
  admit: async (update) => {
    const isSame = ({ jid, geoJson, featureId = geoJson?.id }: Partial<Update & Deletion>) =>
      jid === update.jid && featureId === update.geoJson.id;
    const drawings = (await waitingRequests()).filter(({ type }) => type === FEATURE || type === FEATURE_DELETE);
    const last = drawings.filter(({ request }) => isSame(request)).at(-1);
    if (last?.type !== FEATURE) return update;
    await changeRequest(last, update);
    return undefined;
  },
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

const featureDeletes: Handler<Deletion> = {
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
  registerHandler(FEATURE, features);
  registerHandler(FEATURE_DELETE, featureDeletes);
};
