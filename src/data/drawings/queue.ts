import { flashRefusal } from '../../core/flashMessage';
import { i18n } from '../../i18n';
import { changeRequest, OfflineRequestType, registerHandler, waitingRequests, type Handler } from '../../net/queue';
import { dispatch } from '../../store/access';
import { reloadWhiteboard } from './actions';
import type { AnnotationFeature } from './feature';
import { knowWhatWaits, noteAnswer } from './unsent';
import { WhiteboardApi } from './whiteboardApi';

/** The drawing is again what it is for everybody else. */
const takeBack = (jid: string, id: string, feature?: AnnotationFeature) => {
  noteAnswer(jid, id, false, feature);
  void dispatch(reloadWhiteboard(jid));
};

const { FEATURE, FEATURE_DELETE } = OfflineRequestType;

type Update = { jid: string; geoJson: AnnotationFeature };
type Deletion = { jid: string; featureId: string };

const updateRequests = { update: WhiteboardApi.update };
const deletionRequests = { deleteFeature: WhiteboardApi.deleteFeature };

const features: Handler<Update, typeof updateRequests> = {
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
  requests: updateRequests,
  process: async ({ jid, geoJson }, ask) => {
    await knowWhatWaits();
    await ask.update(jid, geoJson);
    noteAnswer(jid, geoJson.id, true, geoJson);
  },
  refused: ({ jid, geoJson }, reason) => {
    flashRefusal(i18n.t('common:err:updateFail', { name: geoJson.properties.label || i18n.t('wb:annotations') }), reason);
    takeBack(jid, geoJson.id, geoJson);
  },
};

const featureDeletes: Handler<Deletion, typeof deletionRequests> = {
  about: ({ jid, featureId }) => `${jid} ${featureId}`,
  requests: deletionRequests,
  process: async ({ jid, featureId }, ask) => {
    await knowWhatWaits();
    await ask.deleteFeature(jid, featureId);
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
