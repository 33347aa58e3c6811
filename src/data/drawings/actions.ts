import { noop } from '../../core/utils';
import { without } from '../../core/without';
import { i18n } from '../../i18n';
import { createFollower, createLoader } from '../../net/question';
import { dispatch, type Thunk } from '../../store/access';
import { endLocationTrail } from '../positions/slices';
import { isValidLocation, storeLocations } from '../positions/trails';
import { fetchGroupData } from '../sets/loading';
import { notice } from '../view/notice';
import type { AnnotationFeature, FeatureProperties } from './feature';
import { LayerConfig } from './layers';
import { updateWhiteboard, type WhiteboardView } from './slices';
import { askForWhiteboard } from './unsent';
import { WhiteboardApi } from './whiteboardApi';

/** What people draw and the server keeps; everything else on a map is only shown. */
export const DrawableFeatureTypes = LayerConfig.ANNOTATION_TYPES;

const isDrawable = ({ properties }: FeatureChange) => DrawableFeatureTypes.has(properties?.type);

const loadWhiteboard =
  (jid: string): Thunk<Promise<void>> =>
  async (dispatch) => {
    const whiteboard = await askForWhiteboard(jid, () => WhiteboardApi.get(jid));
    if (!whiteboard) return;
    dispatch(updateWhiteboard(jid, whiteboard));
    // Whoever shows it asks again with the next connection; until then it would pass for one without drawings.
    if (!whiteboard.features) dispatch(notice(i18n.t('mobile:fetchingWhiteboardFailed')));
  };

const load = createLoader(([jid]) => dispatch(loadWhiteboard(jid)));
const follow = createFollower(([jid]) => dispatch(loadWhiteboard(jid)));

/** Loads a whiteboard with all that is drawn on it. A map without its warnings would pass for the truth, so it is asked for until it is there. */
export const getWhiteboard =
  (jid: string): Thunk<Promise<void>> =>
  (dispatch) =>
    // What the server refuses is not to be seen.
    load([jid]).catch(() => void dispatch(updateWhiteboard(jid, {})));

/** An answer that is on its way may be older than what has just happened to this whiteboard. */
export const reloadWhiteboard =
  (jid: string): Thunk<Promise<void>> =>
  () =>
    follow([jid]).catch(noop);

/** A drawing, or only those of its parts that have changed. */
export type FeatureChange = { id: string; geometry?: AnnotationFeature['geometry']; properties?: FeatureProperties };

/** Shows changed drawings at once, and sends them when there is a connection. */
export const updateFeatures =
  (jid: string, changes: FeatureChange[]): Thunk =>
  (dispatch, getState) => {
    const stored = getState().whiteboards[jid]?.features ?? {};
    const features = changes
      .map((change) => {
        const old = stored[change.id];
        return { ...old, ...change, properties: { ...old?.properties, ...change.properties } } as AnnotationFeature;
      })
      .filter(isDrawable);
    if (features.length === 0) return;
    dispatch({ type: 'UPDATE_FEATURES', jid, features: Object.fromEntries(features.map((feature) => [feature.id, feature])) });
    features.forEach((feature) => WhiteboardApi.queueFeatureUpdate(jid, feature));
  };

export const removeFeatures =
  (jid: string, features: FeatureChange[]): Thunk =>
  (dispatch) => {
    dispatch({ type: 'REMOVE_FEATURES', jid, features: features.map(({ id }) => id) });
    features.filter(isDrawable).forEach(({ id }) => WhiteboardApi.queueFeatureDelete(jid, id));
  };

export const lockFeature =
  (jid: string, featureId: string, lock: boolean): Thunk<Promise<void>> =>
  async (_, getState) => {
    const feature = getState().whiteboards[jid]?.features?.[featureId];
    if (feature) await WhiteboardApi.lockAnnotation(jid, feature, lock);
  };

/** Changes what a map or an image shows, on this device. */
export const updateWhiteboardView =
  (jid: string, props: WhiteboardView): Thunk =>
  (dispatch) => {
    const overlaid = props.otherGroupOverlays?.files;
    if (overlaid) void dispatch(fetchGroupData(overlaid));
    dispatch({ type: 'UPDATE_WHITEBOARD_VIEW', jid, props });
  };

/** Begins to draw the way of a device on a map, or ends it. */
export const toggleTrackingTrails =
  (jid: string, fullJid: string): Thunk =>
  (dispatch, getState) => {
    const { locations, whiteboardViews, resources } = getState();
    const trails = whiteboardViews[jid]?.trackingTrails ?? {};
    if (trails[fullJid]) {
      dispatch(endLocationTrail(fullJid));
      dispatch(updateWhiteboardView(jid, { trackingTrails: without(trails, fullJid) }));
      return;
    }
    const last = locations[fullJid]?.at(-1);
    const fix = resources[fullJid];
    let begin = last?.timestamp ?? new Date().toISOString();
    // Where one trail has ended the next one begins.
    if (isValidLocation(fix) && (!last || fix.timestamp > last.timestamp || (last.trailEnd && fix.timestamp === last.timestamp))) {
      const { lat, lon, timestamp } = fix;
      dispatch(storeLocations({ [fullJid]: [{ lat: Number(lat), lon: Number(lon), timestamp }] }));
      begin = timestamp;
    }
    dispatch(updateWhiteboardView(jid, { trackingTrails: { ...trails, [fullJid]: begin } }));
  };
