import type { ComponentType, Ref } from 'react';
import type { GestureResponderHandlers } from 'react-native';

/** What every screen gets: the drag that pulls the control centre down, and the same by a tap. */
export type ScreenProps = { panHandlers?: GestureResponderHandlers; onToggleControlCenter?: () => void };

/** The map as the tab bar knows it. */
export type MapScreen = { onLongPress: () => void };

/** What some screens get besides. */
type OwnProps = {
  '/command/maps': { ref?: Ref<MapScreen> };
  '/command/imageWhiteBoard': { jid: string; onBack: () => void };
};
type PropsOf<Route extends string> = ScreenProps & (Route extends keyof OwnProps ? OwnProps[Route] : unknown);

/** What lies over or beside the screens, and comes from the feature folders too. */
export type Overlays = {
  LoadingScreen: ComponentType;
  StatusBar: ComponentType<{ onToggle: () => void }>;
  ControlCenter: ComponentType<{
    isOpen: boolean;
    isLandscape: boolean;
    panHandlers: GestureResponderHandlers;
    onClose: () => Promise<void>;
  }>;
  FloatButton: ComponentType<{ onPressIn: () => void; onPressOut: () => void }>;
  EmergencyAlert: ComponentType<{ visible: boolean }>;
  LoneWorkerAlert: ComponentType<{ vigilanceState: string }>;
  FileSystemActionController: ComponentType;
  LifecyclePendingActions: ComponentType<{ pendingActions: string[] }>;
};

const screens = new Map<string, ComponentType<any>>();
const overlays: Partial<Overlays> = {};

/** A screen whose route begins with "/command/" is shown inside the main screen, below its tab bar; any other has the whole app. */
export const registerScreen = <Route extends string>(route: Route, screen: ComponentType<PropsOf<Route>>) =>
  void screens.set(route, screen);
export const screenOf = (route: string): ComponentType<ScreenProps> | undefined => screens.get(route);

export const registerOverlay = <Name extends keyof Overlays>(name: Name, overlay: Overlays[Name]) => {
  overlays[name] = overlay;
};
export const overlayOf = <Name extends keyof Overlays>(name: Name): Overlays[Name] | undefined => overlays[name];
