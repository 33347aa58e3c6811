import isEqual from 'lodash/isEqual';
import { sameLogin } from '../../core/loginNumber';
import { OfflineRequestType, queuedRequests } from '../../net/queue';
import { createQuestions } from '../../net/question';
import { state } from '../../store/access';
import { Feature, type AnnotationFeature } from './feature';
import { featureItem } from './featureXml';
import type { WhiteboardRecord } from './slices';

/** How a drawing was left on this device; without a feature it was deleted. */
type Change = {
  feature?: AnnotationFeature;
  isSent?: true;
  /** It had been deleted here so often before, and the server has still to tell of that. */
  deletions?: number;
};

const keyOf = (jid: string, id: string) => `${jid} ${id}`;

/** The newest change of each drawing, until the server has told it back. */
let changes = new Map<string, Change>();
/** What changes on a whiteboard, here or by others. */
const drawings = createQuestions();
let restored: Promise<void> | undefined;
let current = sameLogin();

/** Nobody's changes go on under another log-in; those that wait on the device come back from there. */
const forgetOthers = () => {
  if (current()) return;
  [changes, restored, current] = [new Map(), undefined, sameLogin()];
};

const changeAfter = (old?: Change, feature?: AnnotationFeature): Change => ({
  feature,
  deletions: (old?.deletions ?? 0) + (old && !old.feature ? 1 : 0),
});

/** A change has been made here. */
export const noteChange = (jid: string, id: string, feature?: AnnotationFeature) => {
  forgetOthers();
  changes.set(keyOf(jid, id), changeAfter(changes.get(keyOf(jid, id)), feature));
  drawings.tell(keyOf(jid, id));
};

/** Whether nothing has been done with the drawing here since this change, which the server does not have yet. */
export const isNewest = (jid: string, id: string, feature?: AnnotationFeature) => {
  const change = changes.get(keyOf(jid, id));
  return !!change && !change.isSent && change.feature === feature;
};

const contentOf = (feature?: AnnotationFeature) => {
  if (!feature) return undefined;
  const { modifiedAt, modifiedBy, createdAt, createdBy, ...properties } = feature.properties;
  return { geometry: feature.geometry, properties };
};
/** A drawing as the server tells it back: it keeps what it is sent, and adds who and when. */
export const asTold = (own: AnnotationFeature): AnnotationFeature => {
  const item = featureItem(own);
  return (item && Feature.fromXML(item)?.toObject()) ?? own;
};
const isSame = (told?: AnnotationFeature, own?: AnnotationFeature) => isEqual(contentOf(told), contentOf(own && asTold(own)));

/** The server has accepted a change, or refused it: then its own state counts again. */
export const noteAnswer = (jid: string, id: string, isAccepted: boolean, feature?: AnnotationFeature) => {
  const change = changes.get(keyOf(jid, id));
  if (!change) return;
  // What has been drawn since is still to come. And nobody will be told of a deletion that was refused.
  if (JSON.stringify(change.feature) !== JSON.stringify(feature)) {
    if (change.deletions && !feature && !isAccepted) change.deletions -= 1;
    return;
  }
  if (isAccepted) change.isSent = true;
  else changes.delete(keyOf(jid, id));
};

const isByMe = (feature?: AnnotationFeature) => {
  const { me, myResource } = state();
  return feature?.properties.modifiedBy === `${me}/${myResource}`;
};

/** Whether to believe a push. The echo of an earlier change, or what others did before ours arrives, would take ours back. */
export const isNews = (jid: string, id: string, feature?: AnnotationFeature) => {
  forgetOthers();
  const change = changes.get(keyOf(jid, id));
  // What has been brought back since must not go once more.
  if (!feature && change?.deletions) {
    change.deletions -= 1;
    return false;
  }
  const isMine = isByMe(feature);
  const isBelieved = !change || isSame(feature, change.feature) || (!!change.isSent && !isMine);
  if (isBelieved) {
    changes.delete(keyOf(jid, id));
    drawings.tell(keyOf(jid, id));
  }
  return isBelieved;
};

/** What shows here, with who has changed it and when: of an echo that is not believed, that much is true. */
export const withOrigin = (jid: string, echo?: AnnotationFeature): AnnotationFeature | undefined => {
  const shown = state().whiteboards[jid]?.features?.[echo?.id ?? ''];
  if (!shown || !echo || !isByMe(echo)) return undefined;
  const { modifiedAt, modifiedBy, createdAt, createdBy } = echo.properties;
  return { ...shown, properties: { ...shown.properties, modifiedAt, modifiedBy, createdAt, createdBy } };
};

/** After a restart only the queue knows what has been drawn. */
const restore = async () => {
  const { FEATURE, FEATURE_DELETE } = OfflineRequestType;
  const found = new Map<string, Change>();
  const add = (key: string, feature?: AnnotationFeature) => found.set(key, changeAfter(found.get(key), feature));
  for (const { type, request } of await queuedRequests()) {
    if (request.refusal !== undefined) continue;
    if (type === FEATURE) add(keyOf(request.jid, request.geoJson.id), request.geoJson);
    if (type === FEATURE_DELETE) add(keyOf(request.jid, request.featureId));
  }
  for (const [key, change] of found) if (!changes.has(key)) changes.set(key, change);
};

/** Before a row leaves the queue, and before a whiteboard is asked for: what nobody has noted would stay for good, or be lost. */
export const knowWhatWaits = () => {
  forgetOthers();
  if (restored) return restored;
  const work = restore();
  restored = work;
  // What failed may work the next time; until then no drawing could go out.
  work.catch(() => restored === work && (restored = undefined));
  return work;
};

/**
 * Asks for a whiteboard, and lays over the answer all that the server did not know when it gave it. An answer that cannot be read gives an
 * empty record.
 */
export const askForWhiteboard = async (
  jid: string,
  request: () => Promise<WhiteboardRecord | undefined>,
): Promise<WhiteboardRecord | undefined> => {
  await knowWhatWaits();
  const ofThis = (keys: Iterable<string>) => [...keys].filter((key) => key.startsWith(keyOf(jid, '')));
  for (const key of ofThis(changes.keys())) if (changes.get(key)!.isSent) changes.delete(key);
  const { answer, newer } = await drawings.ask(request(), (whiteboard) => (whiteboard ? [jid] : []));
  // A later question has been answered sooner.
  if (newer.has(jid)) return undefined;
  if (!answer) return {};
  const shown = state().whiteboards[jid]?.features ?? {};
  const features = { ...answer.features };
  for (const key of ofThis([...newer, ...changes.keys()])) {
    const id = key.slice(keyOf(jid, '').length);
    const feature = changes.has(key) ? changes.get(key)!.feature : shown[id];
    if (feature) features[id] = feature;
    else delete features[id];
  }
  return { ...answer, features };
};
