import { i18n } from '../../i18n';
import type { RequestError } from '../../net/request';
import type { State, Thunk } from '../../store/access';
import { FeatureLayerType } from '../files/objectTypes';
import { failureText } from '../transfers/failure';
import type { SetRecord } from '../sets/types';
import { notice } from '../view/notice';
import { setLoadingSpinner } from '../view/slices';
import { updateWhiteboardView } from './actions';
import { WhiteboardApi } from './whiteboardApi';

const { XLSX, XLS, CSV, ANNOTATIONS, KML, KMZ, GPX, SHP, GEOJSON } = FeatureLayerType;
/** Tables hold places only, which not every server can draw. */
const PLACEMARK_IMPORT_WHITELIST = new Set<string>([XLSX, XLS, CSV]);
const FEATURE_LAYER_IMPORT_WHITELIST = new Set<string>([ANNOTATIONS, KML, KMZ, GPX, SHP, GEOJSON]);

/** Whether a layer from this source can become drawings of a map. */
export const isImportable = (source: string = '', { capabilities }: Pick<State, 'capabilities'>) =>
  PLACEMARK_IMPORT_WHITELIST.has(source) ? !!capabilities.Objects?.ImportPlacemarkAnnotations : FEATURE_LAYER_IMPORT_WHITELIST.has(source);

const GENERAL = new Set(['annotationImport:error:annotations_creation_error', 'annotationImport:error:service_internal']);
const EMPTY = 'annotationImport:error:noAnnotations';

const importFailure = (error: unknown, object: string, target?: string) => {
  const { key = '', translationData } = error as RequestError;
  if (GENERAL.has(key)) return i18n.t('common:err:importIntoFailure', { object, target });
  if (key === EMPTY) return i18n.t(key, { name: object });
  return key && i18n.exists(key) ? i18n.t(key, translationData) : failureText(error);
};

type Layer = { jid: string; name: string };

/** Has the server draw a layer on a set's map, where it need not lie as a layer any more. Who shows it hears so before. */
export const importFeatureLayer =
  (set: SetRecord | undefined, { jid, name }: Layer, onLeave?: () => void): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (!set?.map) return;
    const target = set.jid === getState().me ? i18n.t('common:labels:myWorkspace') : set.name;
    dispatch(setLoadingSpinner(true));
    try {
      await WhiteboardApi.importFeatureLayer(set.map, jid);
    } catch (error) {
      dispatch(notice(importFailure(error, name, target)));
      return;
    } finally {
      dispatch(setLoadingSpinner(false));
    }
    dispatch(notice(i18n.t('common:msg:importStarted', { object: name, target })));
    const shown = getState().whiteboardViews[set.jid]?.featureLayerObjects ?? [];
    if (!shown.includes(jid)) return;
    onLeave?.();
    dispatch(updateWhiteboardView(set.jid, { featureLayerObjects: shown.filter((other) => other !== jid) }));
  };
