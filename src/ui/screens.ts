import type { ComponentProps, ComponentType, Ref } from 'react';
import type { GestureResponderHandlers } from 'react-native';
import { onDemand, type Load, type Part, type StandIn } from './onDemand';
import { NothingYet, PageOnItsWay, TabOnItsWay } from './OnItsWay';

/** What every screen gets: the drag that pulls the control centre down, and the same by a tap. */
export type ScreenProps = { panHandlers?: GestureResponderHandlers; onToggleControlCenter?: () => void };

/** The map as the tab bar knows it. */
export type MapScreen = { onLongPress: () => void };

/** What some screens get besides. */
type OwnProps = {
  '/command/maps': { ref?: Ref<MapScreen> };
  '/command/imageWhiteBoard': { jid: string; onBack: () => void };
  '/command/TeamList': { jid?: string; name?: string; onBack?: () => void };
};
type PropsOf<Route extends string> = ScreenProps & (Route extends keyof OwnProps ? OwnProps[Route] : unknown);

/** What lies over or beside the screens, and comes from the feature folders too. */
export type Overlays = {
  StatusBar: ComponentType<{ panHandlers?: GestureResponderHandlers; onToggle: () => void }>;
  ControlCenter: ComponentType<{
    isOpen: boolean;
    isLandscape: boolean;
    panHandlers: GestureResponderHandlers;
    onClose: () => Promise<void>;
  }>;
  FloatButton: ComponentType;
  EmergencyAlert: ComponentType;
  OpenElsewhere: ComponentType;
  LoneWorkerAlert: ComponentType<{ vigilanceState: string }>;
  FileSystemActionController: ComponentType;
  LifecyclePendingActions: ComponentType<{ pendingActions: string[] }>;
};

const screens = new Map<string, Part<any>>();
const overlays = new Map<string, Part<any>>();

/**
 * A screen whose route begins with "/command/" is shown inside the main screen, below its tab bar; any other has the whole app.
 * It is imported when it is first shown or in an idle moment: `async () => (await import('./Chat')).Chat`.
 */
export const registerScreen = <Route extends string>(route: Route, load: Load<PropsOf<Route>>) =>
  void screens.set(route, onDemand(load, route.startsWith('/command/') ? TabOnItsWay : PageOnItsWay));
export const screenOf = (route: string): Part<ScreenProps> | undefined => screens.get(route);

/** It comes before a session begins, never because it is drawn: the first page draws most of them, and shows none. */
export const registerOverlay = <Name extends keyof Overlays>(
  name: Name,
  load: Load<ComponentProps<Overlays[Name]>>,
  waiting: StandIn = NothingYet,
) => void overlays.set(name, onDemand(load, waiting, true));
export const overlayOf = <Name extends keyof Overlays>(name: Name): Part<ComponentProps<Overlays[Name]>> | undefined => overlays.get(name);

/** What lies over the screens warns, and shows how the session is: tells whether all of it has come. */
export const fetchOverlays = async () => {
  const come = await Promise.all([...overlays.values()].map(({ fetch }) => fetch()));
  return !come.includes(false);
};
