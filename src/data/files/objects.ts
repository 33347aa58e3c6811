import { mapValues, pickBy } from '../../core/utils';
import { createLoader } from '../../net/question';
import { reportFault, unlessDone } from '../../net/request';
import { dispatch, state, type State, type Thunk } from '../../store/access';
import { FeatureLayerActions } from '../drawings/featureLayers';
import { holds } from '../rights/mayDo';
import { fetchFiles, requestItems, type FileListing } from '../sets/itemQuery';
import { setByJid, setByNodeId } from '../sets/selectors';
import type { SetMap } from '../sets/types';
import { attempt } from '../transfers/failure';
import { ARCHIVE_KEY, LOAD_PENDING, LOAD_REQUESTED, setLoadedObjects, setLoadingObjects, setUnloadedObjects } from './objectSlices';
import { liesInBin } from './isInBin';
import { FEATURE_LAYER, QM_WEBCAM } from './objectTypes';
import { askForFiles } from './questions';
import * as requests from './requests';
import { createRights, type Rights } from './rights';
import { indexedObjects } from './selectors';
import { setInitialFiles } from './slices';
import type { ObjectMap, NodeId, ObjectRecord, RetractedNode } from './types';

/** Tells what I may do with each of these objects, once the store holds them as they are given. */
const rightsIn = (state: State, objects: ObjectMap) => {
  // Few objects say something about what lies below them.
  const marked = new Map<NodeId, ObjectRecord>();
  for (const jid in objects) {
    const { nodes = [], is_recycle_bin, is_incident_shared_files, shared_with } = objects[jid];
    if (is_recycle_bin || is_incident_shared_files || shared_with?.length) nodes.forEach(({ nodeId }) => marked.set(nodeId, objects[jid]));
  }
  const { nodeId: places } = indexedObjects(state);
  const objectAt = (node: NodeId) => {
    const known = places.get(node);
    return marked.get(node) ?? (known && objects[known.jid]) ?? known;
  };
  const isForm = (type: string) => state.sitrepTypes[type]?.form_type !== 'form-sitrep';
  return createRights(objectAt, (root) => setByNodeId(state, root), state.permissions, isForm);
};

const isViewable = (rights: Rights = {}) => 'objects.view_object' in rights;

const fetchLayers =
  (objects: ObjectRecord[]): Thunk =>
  (dispatch, getState) => {
    if (!getState().capabilities.Objects?.FeatureData) return;
    const layers = objects.filter(({ type, permissions }) => type === FEATURE_LAYER && isViewable(permissions)).map(({ jid }) => jid);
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

/**
 * The record as the store keeps it. Twenty thousand can come at once, and a copy that grows by new fields takes much longer than
 * one that begins with them; they are set again because the given record may hold them too.
 */
const completed = (object: ObjectRecord, old: ObjectRecord | undefined, permissions: Rights, synced: number): ObjectRecord => {
  const data = { ...old?.data, ...object.data };
  const _read = !(old && '_read' in old);
  const record: ObjectRecord = { permissions, data, retracted: false, synced, _read, ...old, ...object };
  record.permissions = permissions;
  record.data = data;
  record.retracted = false;
  record.synced = synced;
  record._read = _read;
  if (object.type === QM_WEBCAM) record.uri = cameraAddress(object.uri);
  if (object.is_incident_shared_files) record.name = 'Incident Resources';
  return record;
};

/**
 * Brings objects into the store, with what I may do with each. Hand in all that came together: it is one change. `synced` tells how
 * often the connection had been lost when the server was asked for them.
 */
export const updateObjects =
  (objects: ObjectMap = {}, synced?: number): Thunk =>
  (dispatch, getState) => {
    const { objects: stored, lostConnections } = getState();
    const rightsOf = rightsIn(getState(), objects);
    const results: ObjectMap = {};
    const layers: ObjectRecord[] = [];
    for (const jid in objects) {
      const old = stored.get(jid);
      const object = objects[jid];
      results[jid] = completed(object, old, rightsOf(old ? { ...old, ...object } : object), synced ?? lostConnections);
      if (object.type === FEATURE_LAYER) layers.push(results[jid]);
    }
    dispatch({ type: 'UPDATE_OBJECTS', objects: results });
    dispatch(fetchLayers(layers));
  };

/** The objects that lie in a set. */
export const objectsIn = (state: State, setJid: string) => {
  const { rootNodeId, archiveNodeId } = setByJid(state, setJid) ?? {};
  const { rootNodeId: places } = indexedObjects(state);
  return [rootNodeId, archiveNodeId].flatMap((root) => places.get(root) ?? []).map(({ jid }) => jid);
};

/** My role in a set has changed, and with it what I may do with everything that lies there, or has lain there for me. */
export const updateRights =
  (jids: string[]): Thunk =>
  (dispatch, getState) => {
    const state = getState();
    const known = jids.filter((jid) => state.objects.get(jid));
    if (known.length === 0) return;
    const objects = Object.fromEntries(known.map((jid) => [jid, state.objects.get(jid)!]));
    const rights = mapValues(objects, rightsIn(state, objects));
    dispatch({ type: 'UPDATE_OBJECT_RIGHTS', rights });
    const unseen = Object.values(objects).filter(({ permissions }) => !isViewable(permissions));
    dispatch(fetchLayers(unseen.map((object) => ({ ...object, permissions: rights[object.jid] }))));
  };

/** These folders have been shared, or are so no more: that decides what may be done with all that lies in them, too. */
export const updateRightsBelow =
  (jids: string[]): Thunk =>
  (dispatch, getState) => {
    const { parentNodeId: folders } = indexedObjects(getState());
    const found = new Set(jids);
    // A set also visits what is added on the way.
    for (const jid of found) {
      const nodes = getState().objects.get(jid)?.nodes ?? [];
      nodes.forEach(({ nodeId }) => folders.get(nodeId)?.forEach((entry) => found.add(entry.jid)));
    }
    dispatch(updateRights([...found]));
  };

/** Of what becomes of the files in other sets this phone is never told. */
const hearsOf = ({ permissions, objectsLoading }: State, set: string) =>
  set in permissions || !!objectsLoading[set] || !!objectsLoading[set + ARCHIVE_KEY];

/** Takes places out of the store. An object goes with the last of which this phone is told. */
export const dropPlaces =
  (nodes: RetractedNode[]): Thunk =>
  (dispatch, getState) => {
    const state = getState();
    const gone = new Set(nodes.map(([nodeId]) => nodeId));
    const unheard = [...new Set(nodes.map(([, [jid]]) => jid))].flatMap((jid): RetractedNode[] => {
      const left = state.objects.get(jid ?? '')?.nodes?.filter(({ nodeId }) => !gone.has(nodeId)) ?? [];
      return left.some(({ owner }) => hearsOf(state, owner)) ? [] : left.map(({ nodeId, owner }) => [nodeId, [jid, owner]]);
    });
    dispatch({ type: 'RETRACT_NODES', payload: { nodes: [...nodes, ...unheard] } });
  };

export const mayView = (state: State, setJid: string, container: 'share' | 'archive') =>
  holds(state, setJid, container, 'objects.view_container');

/** Loads everything below some folders of a container. */
export const updateFolderContents =
  (owner: string, container: 'share' | 'archive', folders: ObjectRecord[]): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (!mayView(getState(), owner, container)) return;
    const places = indexedObjects(getState()).nodeId;
    const nodes = folders.flatMap(({ nodes: own = [] }) => own.find((node) => node.owner === owner)?.nodeId ?? []);
    const viewable = nodes.filter((node) => isViewable(places.get(node)?.permissions));
    if (viewable.length === 0) return;

    const termOf = (node: NodeId) => `files(nodeId=${node},recursive)`;
    const terms = Object.fromEntries(viewable.map((node) => [termOf(node), 1 as const]));
    const { answer, current, newer } = await askForFiles(requestItems({ [owner]: terms }), ...viewable);
    // A later question has been answered sooner.
    if (newer.has(container === 'archive' ? owner + ARCHIVE_KEY : owner)) return;
    const entry = answer.query?.[owner];
    const objects: ObjectMap = {};
    for (const node of viewable) {
      const listed: unknown = newer.has(node) || entry?.[termOf(node)];
      // A folder that may not be read holds an error instead of its list.
      if (Array.isArray(listed)) for (const object of current(listed)) objects[object.jid] = object;
    }
    dispatch(updateObjects(objects));
  };

/** Brings the full listings of some containers into the store: the share containers of sets, or their archives. */
export const storeListing =
  ({ files, timestamps, listed }: FileListing, archive = false, synced?: number): Thunk =>
  (dispatch, getState) => {
    const state = getState();
    const asked = synced ?? state.lostConnections;
    const objects: ObjectMap = {};
    const folders: Record<string, string[]> = {};
    for (const folder in files) {
      const jids = new Set(state.files[folder]);
      for (const object of files[folder]) {
        jids.add(object.jid);
        objects[object.jid] = object;
      }
      folders[folder] = [...jids];
    }
    const keys = archive ? Object.fromEntries(Object.entries(timestamps).map(([jid, time]) => [jid + ARCHIVE_KEY, time])) : timestamps;
    // What has turned out to be out of date since the question has still to be loaded.
    const loaded = pickBy(keys, (_, key) => state.objectsLoading[key] !== LOAD_PENDING);

    // What has been deleted since the connection was last lost is missing from the listing.
    const { rootNodeId: places } = indexedObjects(state);
    const unlisted = listed
      .flatMap((jid) => places.get(setByJid(state, jid)?.[archive ? 'archiveNodeId' : 'rootNodeId']) ?? [])
      .filter(({ jid, pending }) => !pending && !(jid in objects));
    const missing = unlisted
      .filter(({ synced = asked }) => synced < asked)
      .map(({ nodeId, jid, owner }): RetractedNode => [nodeId, [jid, owner]]);

    dispatch(setLoadedObjects(loaded));
    dispatch(setInitialFiles(folders));
    if (missing.length > 0) dispatch(dropPlaces(missing));
    dispatch(updateObjects(objects, asked));
    // What has been pushed meanwhile can lie in a recycle bin that only the listing has told of.
    dispatch(updateRights(unlisted.map(({ jid }) => jid)));
  };

/** I myself, my site and my department, as far as I may read their archives. */
export const setsWithArchives = (state: State) => {
  const sets: SetMap = {};
  for (const jid of [state.me, state.defaultSite, state.defaultDept]) {
    const set = setByJid(state, jid);
    if (set && mayView(state, jid, 'archive')) sets[jid] = set;
  }
  return sets;
};

const loadArchives: Thunk<Promise<void>> = async (dispatch, getState) => {
  const state = getState();
  const sets = setsWithArchives(state);
  if (Object.keys(sets).length === 0) return;

  const keys = Object.keys(sets).map((jid) => jid + ARCHIVE_KEY);
  dispatch(setLoadingObjects(Object.fromEntries(keys.map((key) => [key, LOAD_REQUESTED]))));
  try {
    dispatch(storeListing(await fetchFiles(sets, true), true, state.lostConnections));
  } catch (error) {
    dispatch(setUnloadedObjects(keys));
    throw error;
  }
};

const load = createLoader(() => dispatch(loadArchives));

/** Loads my own archive and those of my site and my department. The archive's tab tells of a failure. */
export const fetchArchiveData = (): Thunk<Promise<void>> => () => load(['mine']).catch(reportFault);

/** How many of them the server still has, in the bins and elsewhere. */
const countLeft = async (jids: string[]) => {
  const left = await requests.objectsInfo(jids);
  const binned = left.filter((object) => liesInBin(object, indexedObjects(state()))).length;
  return { binned, others: left.length - binned };
};
export const objectDelete = (jids: string[], isFinal = false) =>
  attempt(() =>
    unlessDone(requests.objectDelete(jids, isFinal), async () => {
      const { binned, others } = await countLeft(jids);
      return others === 0 && !(isFinal && binned);
    }),
  );
export const objectRestore = (jids: string[]) =>
  attempt(() => unlessDone(requests.objectRestore(jids), async () => (await countLeft(jids)).others === jids.length));
export const objectMeta = (jid: string, properties: Record<string, unknown>) => attempt(() => requests.objectMeta(jid, properties));
