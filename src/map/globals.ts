/*
 * Gathers from the store, the view and the drawing settings the values that a page gets as
 * globals. The layer, the label settings and the presentation go over as JSON text, not as
 * objects.
 */
import { currentServer } from '../data/account/currentServer';
import { GRID_ORIGIN } from '../data/drawings/mapStyle';
import type { PageGlobals } from '../data/drawings/pageContract';
import type { PresentationConfig } from '../data/drawings/mapPresentation';
import type { WhiteboardView } from '../data/drawings/slices';
import { i18n } from '../i18n';
import { buildProxyOrigin } from '../net/servers';
import type { State } from '../store/access';
import { homeLocation } from './view';

/** What a page is told before it starts, given how it was left and how it draws. */
export const pageGlobals = (state: State, view: WhiteboardView, presentation: PresentationConfig): PageGlobals => {
  const { me, myResource, users, osVersion } = state;
  // Without a current server the address is empty, and the proxy origin is built from that same
  // value.
  const { address = '' } = currentServer(state) ?? {};
  // labelSettings has a default, so its text is "{}" when unset. layer has none and then stays
  // undefined.
  const { zoom, center, layer, labelSettings = {} } = view;
  return {
    meJid: me,
    meResource: myResource,
    prefUnits: users[me]?.prefUnits,
    server: address,
    proxyOrigin: buildProxyOrigin(address),
    zoom,
    center,
    layer: layer && JSON.stringify(layer),
    showLabels: true,
    labelSettings: JSON.stringify(labelSettings),
    homeLocation: homeLocation(state),
    platform: 'android',
    osver: osVersion,
    gridOrigin: GRID_ORIGIN.topLeft,
    presentation: JSON.stringify(presentation),
    failedToLoad: i18n.t('common:labels:failedToLoad'),
  };
};
