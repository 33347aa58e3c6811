/*
 * Does the data work that belongs to a route. prepareRoute compares the target with the route
 * still held in the state, updates the group filter, the remembered folder and the location trails
 * where needed, and has loadShownData fetch what the target shows.
 */
import { isUserJid } from '../../core/jid';
import type { Thunk } from '../../store/access';
import { fetchArchiveData } from '../files/objects';
import { endLocationTrails } from '../positions/slices';
import { fetchActiveGroupData } from '../sets/loading';
import { addToGroupFilter } from '../sets/workspace';
import { isAt, readRoute, ROUTES } from './route';

type OpenFolder = { routeId: string; setJid: string; nodeId: number };

export const FileManagerNavActions = {
  add: (payload: OpenFolder) => ({ type: 'FILE_MANAGER_NAV/UPDATE' as const, payload }),
};

/** The folder that a file tab's route names; a waiting upload's identifier is none. */
const folderOf = (uri: string) => {
  // "/command/files/12" gives 12; without a segment the empty default fails the digit test and
  // gives undefined.
  const [node = ''] = readRoute(uri).segments;
  return /^\d+$/.test(node) ? Number(node) : undefined;
};

/** Loads the files that a screen shows. */
export const loadShownData =
  (uri: string): Thunk =>
  (dispatch) => {
    const shows = (tab: string) => isAt(uri, tab);
    if (shows(ROUTES.chat) || shows(ROUTES.maps) || shows(ROUTES.files)) {
      // The flags stand for maps and chat, so the files tab passes false twice.
      dispatch(fetchActiveGroupData(shows(ROUTES.maps), shows(ROUTES.chat)));
    } else if (shows(ROUTES.archive)) void dispatch(fetchArchiveData());
  };

/** The data work before a change of the route. */
export const prepareRoute =
  (uri: string): Thunk =>
  (dispatch, getState) => {
    const { route, activeGroups, me, groupFilters } = getState();
    const workspace = activeGroups[0];
    const goesTo = (tab: string) => isAt(uri, tab);
    const rememberFolder = (routeId: string, setJid: string) => {
      const nodeId = folderOf(uri);
      // Compared with undefined because 0 is a number that folderOf can return.
      if (nodeId !== undefined) dispatch(FileManagerNavActions.add({ routeId, setJid, nodeId }));
    };

    if (goesTo(ROUTES.chat)) {
      const recipient = readRoute(uri).query.recipient;
      const filter = groupFilters[workspace];
      // A workspace without a filter stays without one, and the check for me avoids adding it
      // twice.
      if (isUserJid(recipient) && filter && !filter.includes(me)) dispatch(addToGroupFilter(workspace, me));
    }
    if (goesTo(ROUTES.files)) rememberFolder(ROUTES.files, workspace);
    if (goesTo(ROUTES.archive)) rememberFolder(ROUTES.archive, me);
    dispatch(loadShownData(uri));
    // Going from one map route to another keeps the trails.
    if (isAt(route, ROUTES.maps) && !goesTo(ROUTES.maps)) dispatch(endLocationTrails());
  };
