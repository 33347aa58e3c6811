import { flashMessage } from '../../core/flashMessage';
import { formatLatLon } from '../../core/utils';
import type { Position } from '../../data/drawings/pageContract';
import { WhiteboardApi } from '../../data/drawings/whiteboardApi';
import { saveHome } from '../../data/sets/profile';
import { activeWorkspace } from '../../data/sets/workspaceSelectors';
import { setMapMode } from '../../data/account/actions';
import { MapMode } from '../../data/account/slices';
import { failureText } from '../../data/transfers/failure';
import { i18n } from '../../i18n';
import { dispatch, state } from '../../store/access';
import { copyToClipboard } from '../../ui/copyToClipboard';
import { markCall } from '../pages';
import { beginLookup } from './lookups';
import { canEditProfile } from './permissions';
import { setActiveTool, toolOf, TOOL_TYPE, type Toolbar } from './toolbar';

/** What the menu of a point on the map offers. */
export type CoordinateMenu = {
  coords: Position;
  canSetHomeLocation: boolean;
  reverseGeocode: (place: Position) => void;
  copyToClipboard: (text: string) => void;
  onSetHomeLocation: () => void;
  onClose: () => void;
};

type Address = { name?: string; address?: string };

/** Looks the address of a place up, and marks it there. */
export const reverseGeocode = async (toolbar: Toolbar, place: Position) => {
  const isWanted = beginLookup(toolbar);
  if (toolOf(toolbar) !== TOOL_TYPE.SELECT) setActiveTool(toolbar, TOOL_TYPE.SELECT);
  const { taken, selection } = toolbar.state();
  const [lon, lat] = place;
  const found: Address = await WhiteboardApi.geocode({ lon, lat }).then(
    ({ body }) => body ?? {},
    (error) => {
      if (isWanted()) flashMessage(failureText(error));
      return {};
    },
  );
  if (!isWanted()) return;
  const label = found.name || found.address || formatLatLon(lat, lon);
  toolbar.host().injectScript(markCall('renderLookup', place, label, found.address ?? ''));
  // Whoever has taken another tool meanwhile may be drawing, or hold the new line, and keeps it and the map below it.
  const now = toolbar.state();
  if (now.taken !== taken) return;
  // So does whoever has selected something else, and may write notes on it.
  if (now.selection.some(({ id }) => !selection.some((one) => one.id === id))) return;
  toolbar.call('panToCoordinates', place);
  // What can be done with the address stands in the toolbar.
  if (state().settings.map?.mode === MapMode.VIEW) dispatch(setMapMode(MapMode.EDIT));
  toolbar.call('selectFeatureById', 'lookupMarker');
};

/** Where the active set is at home from now on, for everybody. */
export const setHomeLocation = (toolbar: Toolbar, place: Position, resolution?: number) => {
  const set = activeWorkspace(state());
  if (!set) return;
  const [longitude, latitude] = place;
  setActiveTool(toolbar, TOOL_TYPE.PAN);
  toolbar.host().injectScript(markCall('renderHome', place, i18n.t('wb:home')));
  void dispatch(saveHome(set.jid, { longitude, latitude, resolution })).then((isKept) => {
    if (!isKept && toolbar.isOpen()) toolbar.call('removeMarker', 'home');
  });
};

/** A finger has rested on this point. */
export const longPressMenu = (toolbar: Toolbar, coords: Position, resolution: number) => {
  const close = () => {
    toolbar.call('removeMarker', 'selectionMarker');
    toolbar.set({ coordinateMenu: undefined });
  };
  const thenClose =
    <Given extends unknown[]>(work: (...given: Given) => unknown) =>
    (...given: Given) => {
      void work(...given);
      close();
    };
  toolbar.call('panToCoordinates', coords);
  toolbar.host().injectScript(markCall('renderSelectionMarker', coords));
  toolbar.set({
    coordinateMenu: {
      coords,
      canSetHomeLocation: canEditProfile(state()),
      reverseGeocode: thenClose((place: Position) => reverseGeocode(toolbar, place)),
      copyToClipboard: thenClose(copyToClipboard),
      onSetHomeLocation: thenClose(() => setHomeLocation(toolbar, coords, resolution)),
      onClose: close,
    },
  });
};
