import partition from 'lodash/partition';
import pick from 'lodash/pick';
import sortBy from 'lodash/sortBy';
import { wait } from '../../core/utils';
import { i18n } from '../../i18n';
import { askAgain, createLoader } from '../../net/question';
import { isRefusal, RequestError, reportFault } from '../../net/request';
import { Alert } from '../../platform/alert';
import { dispatch, type State, type Thunk } from '../../store/access';
import { ARCHIVE_KEY, LOAD_COMPLETED, LOAD_ERROR, LOAD_REQUESTED, setLoadingObjects, setUnloadedObjects } from '../files/objectSlices';
import { fetchArchiveData, mayView, setsWithArchives, storeListing } from '../files/objects';
import { setTrackedNodes } from '../files/slices';
import type { ObjectNode } from '../files/types';
import { newInListing, unmarkGone } from '../news/files';
import { failureText, refusalText } from '../transfers/failure';
import { notice } from '../view/notice';
import { setLoadingSpinner } from '../view/slices';
import { fetchFiles, requestItems } from './itemQuery';
import { setByJid, setsByJid } from './selectors';
import type { SetMap } from './types';
import { updateOtherGroups, updateOtherGroupsError, updateOtherGroupsSuccess } from './workspace';
import { activeGroupFilters } from './workspaceSelectors';

const hasFailed = ({ objectsLoading }: State) =>
  Object.entries(objectsLoading).some(([key, progress]) => progress === LOAD_ERROR && !key.endsWith(ARCHIVE_KEY));

/** The question begins while a finger is still on the tab. A dialog that came below it would take the press away. */
const PRESS_MS = 300;

/** Sets whose files somebody waits for → whether they have been told that these do not come. The app asks for some by itself, too. */
const awaited = new Map<string, boolean>();

const loadFiles =
  (jids: string[]): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const before = getState();
    const isPressed = wait(PRESS_MS);
    dispatch(setLoadingObjects(Object.fromEntries(jids.map((jid) => [jid, LOAD_REQUESTED]))));
    try {
      const listing = await fetchFiles(pick(setsByJid(before), jids));
      dispatch(setTrackedNodes(newInListing(listing, jids, { ...getState(), containerState: before.containerState })));
      dispatch(storeListing(listing, false, before.lostConnections));
      dispatch(unmarkGone(listing.listed));
      if (!hasFailed(getState())) Alert.withdraw(i18n.t('common:err:cantLoadFiles'));
    } catch (error) {
      dispatch(setUnloadedObjects(jids));
      const untold = jids.filter((jid) => awaited.has(jid) && (isRefusal(error) || !awaited.get(jid)));
      if (untold.length === 0) throw error;
      untold.forEach((jid) => awaited.set(jid, true));
      await isPressed;
      if (hasFailed(getState())) Alert.alert(i18n.t('common:err:cantLoadFiles'), failureText(error));
      throw error;
    }
  };

const load = createLoader((jids) => dispatch(loadFiles(jids)));

/** Loads the files of those of the given sets whose share containers are not loaded yet. A silent call covers nothing when it fails. */
export const fetchGroupData =
  (sets: Record<string, unknown>, silent = false): Thunk<Promise<void>> =>
  async (_, getState) => {
    const { objectsLoading } = getState();
    const known = setsByJid(getState());
    // A department has no share container, and asking for one would cost the others their files.
    const missing = Object.keys(sets).filter((jid) => known[jid]?.rootNodeId && objectsLoading[jid] !== LOAD_COMPLETED);
    const joined = silent ? [] : missing.filter((jid) => !awaited.has(jid));
    joined.forEach((jid) => awaited.set(jid, false));
    // The app may pause between two attempts of its own.
    if (joined.some((jid) => objectsLoading[jid] === LOAD_ERROR)) askAgain();
    // Whoever waits for them has been told.
    await load(missing).catch(reportFault);
    joined.forEach((jid) => awaited.delete(jid));
  };

/**
 * Loads the listings of the containers in which an object lies, as far as I may read them. Only these tell where it has gone while there
 * was no connection, and which of the folders above it is the bin. Nobody has asked to see them, so a failure is not told.
 */
export const fetchListingsOf =
  (jid: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const state = getState();
    const isArchived = ({ owner, tree_path: path }: ObjectNode) => setByJid(state, owner)?.archiveNodeId === path.at(-1);
    const [archived, shared] = partition(state.objects.get(jid)?.nodes, isArchived);
    const readable = shared.filter(({ owner }) => mayView(state, owner, 'share'));
    // Others never count as loaded, and mine would be asked for again each time.
    const archives = setsWithArchives(state);
    const isUnlisted = archived.some(({ owner }) => owner in archives && state.objectsLoading[owner + ARCHIVE_KEY] !== LOAD_COMPLETED);
    await Promise.all([
      dispatch(fetchGroupData(Object.fromEntries(readable.map(({ owner }) => [owner, true])), true)),
      isUnlisted && dispatch(fetchArchiveData()),
    ]);
  };

/** Loads the files that the active workspace shows: its own, those laid over its map, and those of the sets shown with it. */
export const fetchActiveGroupData =
  (withOverlays = false, withFilters = false): Thunk =>
  (dispatch, getState) => {
    const state = getState();
    const [active] = state.activeGroups;
    const overlays = state.whiteboardViews[active]?.otherGroupOverlays?.files ?? {};
    const jids = [
      ...(active ? [active] : []),
      ...(withOverlays ? Object.keys(overlays) : []),
      ...(withFilters ? activeGroupFilters(state) : []),
    ];
    void dispatch(fetchGroupData(Object.fromEntries(jids.map((jid) => [jid, true]))));
  };

/** On the next turn, so that the dialog from which the work was begun closes first. */
const spin =
  (loading: boolean): Thunk<Promise<void>> =>
  async (dispatch) => {
    await new Promise((resolve) => setTimeout(resolve));
    dispatch(setLoadingSpinner(loading));
  };

/** The groups of a department that are not among the known ones. A silent call covers nothing. */
export const getOtherGroups =
  (knownSets: Record<string, unknown>, deptJid: string, silent = false): Thunk<Promise<void>> =>
  async (dispatch) => {
    if (!silent) {
      void dispatch(spin(true));
      dispatch(updateOtherGroups());
    }
    try {
      const { groups = {} } = await requestItems({ [deptJid]: { groups: 1 } });
      const others = Object.values(groups as SetMap).filter(({ jid }) => !(jid in knownSets));
      dispatch(updateOtherGroupsSuccess(sortBy(others, ({ name = '' }) => name.toLowerCase())));
    } catch (error) {
      dispatch(notice(refusalText(error as RequestError)));
      dispatch(updateOtherGroupsError());
    } finally {
      if (!silent) void dispatch(spin(false));
    }
  };
