import { useEffect, useImperativeHandle, useRef, useState, type Ref } from 'react';
import type { PageMessage } from '../data/drawings/pageContract';
import { INTEGRATION_TYPE, SUBSCRIPTION_TYPE } from '../data/positions/records';
import type { SubscriptionSet } from '../data/positions/subscriptions';
import { activeWorkspace } from '../data/sets/workspaceSelectors';
import { displayToastMsg } from '../data/view/slices';
import { dispatch, state, type State } from '../store/access';
import { useSelect } from '../store/hooks';
import { fetchFeedIcons } from './feedIcons';
import { pageGlobals } from './globals';
import { overlaysOf } from './overlays';
import { pageCall } from './pages';
import { SurfacePage } from './SurfacePage';
import { usePageLink, type PageEvents } from './usePageLink';
import { homeResolution, mapView, storedView, type MapView } from './view';

export type MapHandle = {
  injectScript: (script: string) => void;
  /** Icon address → its picture, for drawings that are made with it. */
  addIconData: (icons: Record<string, string>) => void;
  /** A layer that the view no longer names stays until the map is opened anew. */
  keepOverlay: (id: string) => void;
  /** Asks the server also for what it knows of these outside records, until the next call. */
  sendSubscribeRequest: (options?: { metadataIds?: string[] }) => void;
};

const presentationOf = (state: State) => state.mapPresentation[activeWorkspace(state)?.jid ?? ''] ?? state.mapPresentation.base;

const subscriptionOf = (state: State, metadataIds: string[]): SubscriptionSet | undefined => {
  const workspace = activeWorkspace(state);
  if (!workspace) return undefined;
  const { externalDepts = [], otherGroupOverlays, integrationOverlays = {} } = storedView(state);
  const sets = [workspace.jid, ...externalDepts, ...Object.keys(otherGroupOverlays?.locations ?? {})];
  const wanted: SubscriptionSet = { presence: sets, location: sets, ext_loc_metadata: metadataIds };
  for (const { type, groupId, integrationId } of Object.values(integrationOverlays)) {
    if (type === INTEGRATION_TYPE) (wanted[`integration:${integrationId}:${SUBSCRIPTION_TYPE}`] ??= []).push(String(groupId));
  }
  return wanted;
};

const talkingNow = ({ pushToTalk: { channel }, settings }: State) =>
  channel?.broadcaster ? `${channel.broadcaster}@${settings.domain}` : null;

/** What the screen is told as it stands: kind of message → name of the event, and the fields that belong to it. */
const EVENTS: Record<string, [name: string, ...fields: string[]] | undefined> = {
  coords: ['handleCoordinates', 'coords', 'resolution'],
  handleResolution: ['handleResolution', 'resolution'],
  longPress: ['longPressMenu', 'coords', 'resolution'],
  metersPerPixel: ['metersPerPixel', 'metersPerPixel'],
  offlineViews: ['offlineViews', 'info'],
  setSearchBounds: ['setSearchBounds', 'info'],
  offlineViewCreated: ['offlineViewCreated', 'layerId', 'projection', 'extent', 'zoomTileCounts', 'storage'],
  offlineViewDownloadProgress: ['offlineViewDownloadProgress', 'download', 'storage'],
  offlineViewDownloadCompleted: ['offlineViewDownloadCompleted', 'viewId', 'name', 'state'],
};

/** What a page has told last. All maps share it: one in a window, on which a place is chosen, must not pull along the one below. */
let told: MapView | undefined;
const noteView = () => void (told = mapView(state()));

/** The map of the active set. Give it a key, so that another set gets a map of its own. */
export const MapComponent = ({ ref, callBack }: { ref?: Ref<MapHandle>; callBack: PageEvents }) => {
  const [open] = useState(() => ({ board: activeWorkspace(state())?.map ?? '', owner: activeWorkspace(state())?.jid }));
  const [metadataIds, setMetadataIds] = useState<string[]>([]);
  const wanted = useSelect((now) => JSON.stringify(subscriptionOf(now, metadataIds)));
  const { page, loaded, connections, run, receive, addIconData } = usePageLink(open, wanted, callBack);

  const presentation = useSelect(presentationOf);
  const shown = useRef(presentation);
  useEffect(() => {
    if (!loaded) return;
    if (presentation !== shown.current) run(pageCall('setPresentation', presentation));
    shown.current = presentation;
  }, [loaded, presentation, run]);

  const broadcaster = useSelect(talkingNow);
  useEffect(() => {
    if (loaded) run(pageCall('setBroadcasterId', broadcaster));
  }, [loaded, broadcaster, run]);

  const integrations = useSelect(({ depts, defaultDept }) => depts[defaultDept]?.integrations);
  const [feedIcons, setFeedIcons] = useState<Record<string, string>>();
  useEffect(() => {
    let isShown = true;
    // Not waited for: the map shows people first, and the icons once they have come.
    void fetchFeedIcons(integrations ?? []).then((icons) => isShown && setFeedIcons(icons));
    return () => {
      isShown = false;
    };
  }, [integrations, wanted, connections]);
  useEffect(() => {
    if (loaded && feedIcons) run(pageCall('setIntegrationIcons', feedIcons));
  }, [loaded, feedIcons, run]);

  const overlays = useSelect(overlaysOf);
  const laidOver = useRef<typeof overlays>({});
  const [kept] = useState(() => new Set<string>());
  useEffect(() => {
    if (!loaded) return;
    const before = laidOver.current;
    for (const id of Object.keys(before)) if (!overlays[id] && !kept.delete(id)) run(pageCall('removeOverlayLayer', id));
    for (const [id, layer] of Object.entries(overlays)) if (before[id] !== layer) run(pageCall('addOverlayLayer', layer));
    laidOver.current = overlays;
  }, [kept, loaded, overlays, run]);

  // The page tells where it is. Whoever else says so, such as a link, leads it there.
  const { center, zoom, layer } = useSelect(mapView);
  const hasTold = useRef(false);
  useEffect(() => {
    if (!hasTold.current || !told) return;
    if (center !== told.center || zoom !== told.zoom) run(pageCall('panToCoordinates', center, zoom));
    if (layer && layer.id !== told.layer?.id) run(pageCall('setLayer', layer));
  }, [center, zoom, layer, run]);

  const onMessage = (text: string) => {
    const message = receive(text);
    if (message?.type === 'view') {
      hasTold.current = true;
      noteView();
    }
    if (message?.type === 'loaded') {
      callBack('loaded');
      callBack('trackResource', mapView(state()).trackedResource);
    } else if (message?.type === 'notify') dispatch(displayToastMsg(String(message.msg)));
    else if (message) tell(message);
  };
  const tell = (message: PageMessage) => {
    const [name, ...fields] = EVENTS[message.type] ?? [];
    if (name) callBack(name, ...fields.map((field) => (message as Record<string, unknown>)[field]));
  };

  useImperativeHandle(ref, () => ({
    injectScript: run,
    addIconData,
    keepOverlay: (id) => void kept.add(id),
    sendSubscribeRequest: ({ metadataIds: ids = [] } = {}) => setMetadataIds(ids),
  }));

  const globals = () => {
    const now = state();
    return { ...pageGlobals(now, mapView(now), presentationOf(now)), resolution: homeResolution(now) };
  };
  return <SurfacePage ref={page} name="map" globals={globals} onMessage={onMessage} />;
};
