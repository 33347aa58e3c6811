import { CrashReporter } from '../../platform/crash';
import { isUserJid } from '../../core/jid';
import { fetchArchiveData } from '../files/objects';
import { endLocationTrails } from '../positions/slices';
import { ROUTES } from './route';
import { addToGroupFilter } from '../sets/actions';
import { fetchActiveGroupData } from '../sets/loading';
import { dispatch, state, type Thunk } from '../../store/access';

type OpenFolder = { routeId: string; setJid: string; nodeId: number };

export const FileManagerNavActions = {
  add: (payload: OpenFolder) => ({ type: 'FILE_MANAGER_NAV/UPDATE' as const, payload }),
};

/** The folder that a file tab's route names; a waiting upload's identifier is none. */
const folderOf = (uri: string) => {
  const part = uri.split('?')[0].split('/')[3] ?? '';
  return /^\d+$/.test(part) ? Number(part) : undefined;
};

/** Does the data work that the target needs, then remembers the present route and goes there. */
export const setRoute =
  (uri: string): Thunk<true> =>
  (dispatch, getState) => {
    const { route, activeGroups, me, groupFilters } = getState();
    const workspace = activeGroups[0];
    const goesTo = (tab: string) => uri.startsWith(tab);
    const rememberFolder = (routeId: string, setJid: string) => {
      const nodeId = folderOf(uri);
      if (nodeId !== undefined) dispatch(FileManagerNavActions.add({ routeId, setJid, nodeId }));
    };

    if (goesTo(ROUTES.chat)) {
      const recipient = new URLSearchParams(uri.split('?')[1]).get('recipient');
      const filter = groupFilters[workspace];
      if (isUserJid(recipient) && filter && !filter.includes(me)) dispatch(addToGroupFilter(workspace, me));
    }
    if (goesTo(ROUTES.files)) rememberFolder(ROUTES.files, workspace);
    if (goesTo(ROUTES.chat) || goesTo(ROUTES.maps) || goesTo(ROUTES.files)) {
      dispatch(fetchActiveGroupData(goesTo(ROUTES.maps), goesTo(ROUTES.chat)));
    }
    if (goesTo(ROUTES.archive)) {
      rememberFolder(ROUTES.archive, me);
      dispatch(fetchArchiveData());
    }
    if (route.startsWith(ROUTES.maps) && !goesTo(ROUTES.maps)) dispatch(endLocationTrails());

    dispatch({ type: 'SET_PREVIOUS_ROUTE', route });
    CrashReporter.breadcrumb('Setting route', { uri });
    dispatch({ type: 'SET_ROUTE', route: uri });
    return true;
  };

/** To the screen from which this one was opened. */
export const goBack = () => void dispatch(setRoute(state().previousRoute));
