import { flashMessage } from '../../core/flashMessage';
import { updateWhiteboardView } from '../../data/drawings/actions';
import type { Position, SelectedFeature } from '../../data/drawings/pageContract';
import { openUri } from '../../data/links/open';
import { hasPlace } from '../../data/positions/records';
import { setRoute } from '../../data/view/navigation';
import { ROUTES, routeTo } from '../../data/view/route';
import { i18n } from '../../i18n';
import { dispatch, state } from '../../store/access';
import { markCall } from '../pages';
import { homeLocation, homeResolution } from '../view';
import { setActiveTool, TOOL_TYPE, type Toolbar } from './toolbar';

/** The map stays with this device; the empty text lets it go. The page hears of it as the view changes. */
export const trackResource = (toolbar: Toolbar, id: string) => dispatch(updateWhiteboardView(toolbar.host().view, { trackedResource: id }));

export const trackedResource = (toolbar: Toolbar, { whiteboardViews } = state()): string =>
  whiteboardViews[toolbar.host().view]?.trackedResource ?? '';

/** Follows a device, or lets the one go that is followed. */
export const handleTrackResource = (toolbar: Toolbar, id: string) => trackResource(toolbar, trackedResource(toolbar) === id ? '' : id);

/** Where a device was last seen. */
export const placeOf = (device: Parameters<typeof hasPlace>[0] = {}): Position | undefined =>
  hasPlace(device) ? [Number(device.lon), Number(device.lat)] : undefined;

export const goToResource = (toolbar: Toolbar, id: string) => {
  const place = placeOf(state().resources[id]);
  if (place) toolbar.call('panToCoordinates', place);
};

export const goToHome = (toolbar: Toolbar) => {
  const home = homeLocation(state());
  if (!home.some(Boolean)) return flashMessage(i18n.t('mobile:noHomeLocation'));
  toolbar.call('panToCoordinates', home, undefined, Number(homeResolution(state())) || undefined);
  toolbar.host().injectScript(markCall('renderHome', home, i18n.t('wb:home'), true));
};

export const handleNavMenu = (toolbar: Toolbar) => setActiveTool(toolbar, TOOL_TYPE.NAVIGATION);

/** Hands the place to the phone's own maps. */
export const getDirections = async ([lon, lat]: number[], label = '') => {
  // These two would end the question.
  const place = encodeURI(`${lat}, ${lon}(${label})`).replace(/[#&]/g, encodeURIComponent);
  if (!(await openUri(`geo:0,0?q=${place}`))) flashMessage(i18n.t('common:msg:unsupportedAction'));
};
export const handleGetDirections = ({ geometry, properties }: SelectedFeature) => getDirections(geometry.coordinates, properties.label);

export const handleProfileOpen = (jid: string) => void dispatch(setRoute(routeTo(ROUTES.userProfile, ['settings', jid])));
