/*
 * Carries drawing changes and deletions to the server by way of the offline queue. Each handler
 * waits for `knowWhatWaits`, asks the server and reports the result through `noteAnswer`. A
 * refusal shows a message, notes the failure and loads the whiteboard again. When a request cannot
 * be stored, `sendUnkept` takes over and keeps trying from memory.
 */
import once from 'lodash/once';
import { flashRefusal } from '../../core/flashMessage';
import { sameLogin } from '../../core/loginNumber';
import { i18n } from '../../i18n';
import { changeRequest, OfflineRequestType, queuedRequests, registerHandler, waitingRequests, type Handler } from '../../net/queue';
import { untilAnswered } from '../../net/question';
import { isRefusal, RequestError } from '../../net/request';
import { createSerial } from '../../platform/serial';
import { dispatch } from '../../store/access';
import { failureText, tellUnkept } from '../transfers/failure';
import { reloadWhiteboard } from './actions';
import type { AnnotationFeature } from './feature';
import { isNewest, knowWhatWaits, noteAnswer } from './unsent';
import { WhiteboardApi } from './whiteboardApi';

/** The drawing is again what it is for everybody else. */
const takeBack = (jid: string, id: string, feature?: AnnotationFeature) => {
  noteAnswer(jid, id, false, feature);
  void dispatch(reloadWhiteboard(jid));
};

const { FEATURE, FEATURE_DELETE } = OfflineRequestType;

type Update = { jid: string; geoJson: AnnotationFeature };
type Deletion = { jid: string; featureId: string };

type Change = { jid: string } & Partial<Update & Deletion>;
/**
 * An update carries its id inside the drawing, a deletion by itself. One of the two has to be
 * there, which the `!` relies on.
 */
const idOf = ({ geoJson, featureId = geoJson?.id }: Change) => featureId!;
const isSame = (one: Change, other: Change) => one.jid === other.jid && idOf(one) === idOf(other);

const inTurn = createSerial();

/**
 * What this device has no room to note down is sent at once, and until there is an answer as long as the app lives. An older change that
 * lies in the queue goes first: sent later, it would win.
 */
const sendUnkept = async ({ refused }: Handler, change: Change, send: () => Promise<unknown>, unkept: unknown) => {
  // Each attempt asks this again: after another login, or once the same drawing has been changed
  // anew, the change is neither sent nor reported as refused.
  const current = sameLogin();
  const isWanted = () => current() && isNewest(change.jid, idOf(change), change.geoJson);
  const tell = once(() => tellUnkept(unkept));
  const sendIfWanted = async () => {
    if (!isWanted()) return;
    try {
      // The error counts as a missing answer, not as a refusal, so the change is tried again until
      // the older one has left the queue.
      if ((await queuedRequests()).some(({ request }) => isSame(request, change))) throw new RequestError('An older change waits');
      await send();
    } catch (error) {
      if (!isRefusal(error)) tell();
      throw error;
    }
  };
  await untilAnswered(() => inTurn(sendIfWanted), isWanted).catch((error) => {
    if (isWanted()) refused!(change, failureText(error));
  });
};

const updateRequests = { update: WhiteboardApi.update };
const deletionRequests = { deleteFeature: WhiteboardApi.deleteFeature };

const features: Handler<Update, typeof updateRequests> = {
  about: ({ jid, geoJson }) => `${jid} ${geoJson.id}`,
  /** Only the newest state of a drawing goes out: on a slow line others would be shown all that somebody has tried, minutes late. */
  admit: async (update) => {
    // Deletions are looked at too. After update, deletion, update of one drawing the last entry is
    // the deletion, so the new update is queued behind it instead of being merged into the first.
    const drawings = (await waitingRequests()).filter(({ type }) => type === FEATURE || type === FEATURE_DELETE);
    const last = drawings.filter(({ request }) => isSame(request, update)).at(-1);
    if (last?.type !== FEATURE) return update;
    // The waiting update takes over the new content, and `undefined` keeps a second request from
    // being queued.
    await changeRequest(last, update);
    return undefined;
  },
  unkept: (update, send, failure) => sendUnkept(features, update, send, failure),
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
  unkept: (deletion, send, failure) => sendUnkept(featureDeletes, deletion, send, failure),
  requests: deletionRequests,
  process: async ({ jid, featureId }, ask) => {
    await knowWhatWaits();
    await ask.deleteFeature(jid, featureId);
    noteAnswer(jid, featureId, true);
  },
  refused: ({ jid, featureId }, reason) => {
    flashRefusal(i18n.t('common:err:deleteFail', { name: i18n.t('wb:annotations') }), reason);
    // Without a drawing, the noted refusal is that of a deletion.
    takeBack(jid, featureId);
  },
};

export const registerDrawingQueue = () => {
  registerHandler(FEATURE, features);
  registerHandler(FEATURE_DELETE, featureDeletes);
};
