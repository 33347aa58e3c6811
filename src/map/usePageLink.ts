import { useCallback, useEffect, useRef, useState } from 'react';
import { isRecord } from '../core/utils';
import { getWhiteboard, updateFeatures, updateWhiteboardView } from '../data/drawings/actions';
import { MAP_ACTION, type MapCommand } from '../data/drawings/mapCommands';
import { mapCommandSubscriber } from '../data/drawings/mapSync';
import { contentOf, type OpenPage } from '../data/drawings/openPage';
import type { PageMessage } from '../data/drawings/pageContract';
import { addFeature } from '../data/drawings/slices';
import { getCachedImage } from '../data/files/imageCache';
import { Subscriptions } from '../data/positions/subscriptions';
import { ServiceRegistry } from '../data/services';
import { ApiEndpoints } from '../net/endpoints';
import { buildEndpoint } from '../net/servers';
import { CrashReporter } from '../platform/crash';
import type { WebPageHandle } from '../platform/webPage';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import { useConnections } from '../ui/useConnections';
import { pageCall } from './pages';
import { mapLayers } from './view';

/** What a page tells the screen that shows it: the name of the event and what belongs to it. */
export type PageEvents = (name: string, ...values: any[]) => void;

const readMessage = (text: string): PageMessage | undefined => {
  try {
    const message: unknown = JSON.parse(text);
    return isRecord(message) ? (message as PageMessage) : undefined;
  } catch {
    return undefined;
  }
};

const OPERATIONS: Record<number, (command: MapCommand) => string> = {
  [MAP_ACTION.CREATE]: ({ id, props = [] }) => pageCall('createFeature', [id, ...props]),
  [MAP_ACTION.UPDATE]: ({ id, props = [] }) => pageCall('updateFeature', [id, props]),
  [MAP_ACTION.DELETE]: ({ id }) => pageCall('removeFeature', id),
};

/** The icons with which people draw, as the phone has them: a page may open where there is no network. */
const paletteIcons = async () => {
  const palette: { file_name: string }[] = state().iconPalettes.default ?? [];
  const icons: Record<string, string> = {};
  const work = palette.map(async ({ file_name: name }) => {
    const address = buildEndpoint(ApiEndpoints.WHITEBOARD_ICON + name);
    icons[address] = await getCachedImage('mapIcon', name, address);
  });
  await Promise.allSettled(work);
  return icons;
};

/** Joins a page to the app, as the map and an image both need it. `wanted` is the text of a subscription. */
export const usePageLink = (open: OpenPage, wanted: string | undefined, callBack: PageEvents) => {
  const page = useRef<WebPageHandle>(null);
  const [loaded, setLoaded] = useState(false);

  /** What goes wrong in the page must not end the change of the store from which it is called. */
  const run = useCallback((script: string) => {
    try {
      page.current?.run(script);
    } catch (error) {
      CrashReporter.report(error);
    }
  }, []);

  const { board, owner } = open;
  useEffect(() => {
    if (!loaded) return undefined;
    const observe = (commands: MapCommand[]) => run(commands.map((command) => OPERATIONS[command.type](command)).join(';\n'));
    return mapCommandSubscriber.subscribe({ board, owner }, observe).unsubscribe;
  }, [loaded, board, owner, run]);

  const [icons, setIcons] = useState<Record<string, string>>({});
  const addIconData = useCallback((more: Record<string, string>) => setIcons((known) => ({ ...known, ...more })), []);
  useEffect(() => {
    if (loaded) run(pageCall('setIconData', icons));
  }, [loaded, icons, run]);

  const connections = useConnections();
  useEffect(() => void paletteIcons().then(addIconData), [addIconData, connections]);

  const shownBoards = useSelect((now) => [...contentOf(now, open).boards].join(' '));
  useEffect(() => {
    for (const jid of shownBoards.split(' ').filter(Boolean)) void dispatch(getWhiteboard(jid));
  }, [shownBoards, connections]);

  // Each open page has a subscription of its own, and gives up only that.
  useEffect(() => (wanted ? dispatch(Subscriptions.subscribe(JSON.parse(wanted), true)).unsubscribe : undefined), [wanted, connections]);

  /** Takes over what both pages tell in the same way, and gives back anything else. */
  const receive = (given: string): PageMessage | undefined => {
    const message = readMessage(given);
    switch (message?.type) {
      case 'loaded':
        setLoaded(true);
        return message;
      case 'feature': {
        const { feature } = message;
        const { type, icon } = feature.properties;
        // Markers are only for the eyes of this user.
        if (type === 'marker') dispatch(addFeature({ jid: board, feature }));
        else
          dispatch(updateFeatures(board, [type === 'icon' ? { ...feature, properties: { ...feature.properties, uri: icon } } : feature]));
        callBack('handleDrawn', feature.id);
        if (state().whiteboards.isStamping) return undefined;
        callBack('setActiveTool', 'select');
        callBack('selectFeatureById', feature.id);
        return undefined;
      }
      case 'view': {
        const layer = mapLayers(state()).find((one) => one.id === message.props.layer);
        dispatch(updateWhiteboardView(owner ?? board, { ...message.props, layer }));
        return message;
      }
      case 'feedback':
        ServiceRegistry.Notification.createVibration('impactHeavy');
        return undefined;
      case 'touch':
        callBack('hideToolbarMenus');
        return undefined;
      case 'selection':
        callBack('handleSelection', message.features);
        return undefined;
      case 'updatedFeatures':
        callBack('handleUpdates', message.features, board);
        return undefined;
      case 'takeSnapshot':
        callBack('saveSnapshot', message.imageData);
        return undefined;
      case 'downloadSnapshot':
        callBack('downloadSnapshot', message.imageData);
        return undefined;
      default:
        return message;
    }
  };

  return { page, loaded, connections, run, receive, addIconData };
};
