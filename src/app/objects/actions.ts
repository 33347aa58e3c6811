import { fetchFiles, requestItems, type FileListing } from '../../net/rest/itemQuery';
import { CrashReporter } from '../../platform/crash';
import { setInitialFiles } from '../files/slices';
import { sameLogin } from '../loginNumber';
import { FEATURE_LAYER, QM_WEBCAM } from '../objectTypes';
import { indexedObjects, setsByJid, setsByNodeId } from '../selectors';
import type { State, Thunk } from '../store/access';
import { mapValues, pickBy } from '../utils';
import { FeatureLayerActions } from '../whiteboards/featureLayers';
import * as requests from './requests';
import { createRights, type Rights } from './rights';
import {
  ARCHIVE_KEY,
  LOAD_ERROR,
  LOAD_REQUESTED,
  setLoadedObjects,
  setLoadingObjects,
  type ObjectMap,
  type ObjectNode,
  type ObjectRecord,
} from './slices';

/** What I may do with each of these objects, once the store holds them as they are given. */
const rightsOf = (state: State, objects: ObjectMap) => {
  const index = indexedObjects({ ...state, objects: { ...state.objects, ...objects } });
  const isForm = (type: string) => state.sitrepTypes[type]?.form_type !== 'form-sitrep';
  return mapValues(objects, createRights(index, setsByNodeId(state), state.permissions, isForm));
};

const isViewable = (rights: Rights = {}) => 'objects.view_object' in rights;

const fetchLayers =
  (objects: ObjectMap, rights: Record<string, Rights>): Thunk =>
  (dispatch, getState) => {
    if (!getState().capabilities.Objects?.FeatureData) return;
    const layers = Object.keys(objects).filter((jid) => objects[jid].type === FEATURE_LAYER && isViewable(rights[jid]));
    if (layers.length > 0) void dispatch(FeatureLayerActions.fetch(layers));
  };

/** The address of a camera is escaped once more than others; one that cannot be read stays as it came. */
const cameraAddress = (uri?: string | null) => {
  try {
    return (uri && decodeURIComponent(uri)) || uri;
  } catch {
    return uri;
  }
};

/** Brings objects into the store, with what I may do with each. Hand in all that came together: it is one change. */
export const updateObjects =
  (objects: ObjectMap = {}): Thunk =>
  (dispatch, getState) => {
    const stored = getState().objects;
    const rights = rightsOf(
      getState(),
      mapValues(objects, (object, jid) => (stored[jid] ? { ...stored[jid], ...object } : object)),
    );
    const results = mapValues(objects, (object, jid) => {
      const result = { ...object, permissions: rights[jid] };
      return object.type === QM_WEBCAM ? { ...result, uri: cameraAddress(object.uri) } : result;
    });
    dispatch({ type: 'UPDATE_OBJECTS', objects: results });
    dispatch(fetchLayers(results, rights));
  };

/** My role in a set has changed, and with it what I may do with everything that lies there. */
export const updateRights =
  (setJid: string): Thunk =>
  (dispatch, getState) => {
    const state = getState();
    const { rootNodeId, archiveNodeId } = setsByJid(state)[setJid] ?? {};
    const { rootNodeId: places } = indexedObjects(state);
    const jids = [rootNodeId, archiveNodeId].flatMap((root) => places[root ?? ''] ?? []).map(({ jid }) => jid);
    const objects = Object.fromEntries(jids.map((jid) => [jid, state.objects[jid]]));
    const rights = rightsOf(state, objects);
    dispatch({ type: 'UPDATE_OBJECT_RIGHTS', rights });
    const unseen = pickBy(objects, ({ permissions }) => !isViewable(permissions));
    dispatch(fetchLayers(unseen, rights));
  };

const mayView = ({ permissions }: State, setJid: string, container: 'share' | 'archive') =>
  'objects.view_container' in (permissions[setJid]?.[container] ?? {});

/** Loads everything below some folders of a container. */
export const updateFolderContents =
  (owner: string, container: 'share' | 'archive', folders: ObjectRecord[]): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (!mayView(getState(), owner, container)) return;
    const places = indexedObjects(getState()).nodeId;
    const nodes = folders.flatMap(({ nodes: own = [] }) => own.find((node) => node.owner === owner)?.nodeId ?? []);
    const viewable = nodes.filter((node) => isViewable(places[node]?.permissions));
    if (viewable.length === 0) return;

    const terms = Object.fromEntries(viewable.map((node) => [`files(nodeId=${node},recursive)`, 1 as const]));
    const current = sameLogin();
    const entry = (await requestItems({ [owner]: terms })).query?.[owner];
    if (!current()) return;
    const objects: ObjectMap = {};
    for (const term of Object.keys(terms)) {
      const listed: unknown = entry?.[term];
      // A folder that may not be read holds an error instead of its list.
      if (!Array.isArray(listed)) continue;
      try {
        for (const object of listed as ObjectRecord[]) objects[object.jid] = object;
      } catch (error) {
        CrashReporter.report(error);
      }
    }
    dispatch(updateObjects(objects));
  };

/** What has been deleted since the connection was last lost is missing from the listing, and leaves the store. */
const retractMissing =
  (roots: (number | undefined)[]): Thunk =>
  (dispatch, getState) => {
    const { rootNodeId: places } = indexedObjects(getState());
    const missing = roots.flatMap((root) => places[root ?? ''] ?? []).filter(({ synced, pending }) => synced === false && !pending);
    const nodes = missing.map(({ nodeId, jid, owner }: ObjectNode & ObjectRecord) => [nodeId, [jid, owner]]);
    if (nodes.length > 0) dispatch({ type: 'RETRACT_NODES', payload: { nodes } });
  };

/** Brings the full listings of some containers into the store: the share containers of sets, or their archives. */
export const storeListing =
  ({ files, timestamps, listed }: FileListing, archive = false): Thunk =>
  (dispatch, getState) => {
    const known = getState().files;
    const folders = mapValues(files, (objects, folder) => [...new Set([...(known[folder] ?? []), ...objects.map(({ jid }) => jid)])]);
    const objects = Object.fromEntries(Object.values(files).flatMap((list) => list.map((object) => [object.jid, object])));
    const keys = archive ? Object.fromEntries(Object.entries(timestamps).map(([jid, time]) => [jid + ARCHIVE_KEY, time])) : timestamps;

    dispatch(setLoadedObjects(keys));
    dispatch(setInitialFiles(folders));
    dispatch(updateObjects(objects));
    const sets = setsByJid(getState());
    dispatch(retractMissing(listed.map((jid) => sets[jid]?.[archive ? 'archiveNodeId' : 'rootNodeId'])));
  };

/** Loads my own archive and those of my site and my department. */
export const fetchArchiveData = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const state = getState();
  const mine = [state.me, state.defaultSite, state.defaultDept];
  const sets = pickBy(setsByJid(state), (_, jid) => mine.includes(jid) && mayView(state, jid, 'archive'));
  if (Object.keys(sets).length === 0) return;

  const loading = (progress: number) =>
    setLoadingObjects(Object.fromEntries(Object.keys(sets).map((jid) => [jid + ARCHIVE_KEY, progress])));
  const current = sameLogin();
  dispatch(loading(LOAD_REQUESTED));
  try {
    const listing = await fetchFiles(sets, true);
    if (current()) dispatch(storeListing(listing, true));
  } catch {
    if (current()) dispatch(loading(LOAD_ERROR));
  }
};

export const objectDelete =
  (jids: string[], trueDelete = false): Thunk<Promise<void>> =>
  () =>
    requests.objectDelete(jids, trueDelete);

export const objectMeta =
  (jid: string, properties: Record<string, unknown>): Thunk<Promise<void>> =>
  () =>
    requests.objectMeta(jid, properties);

export const objectRestore =
  (jids: string[]): Thunk<Promise<void>> =>
  () =>
    requests.objectRestore(jids);
