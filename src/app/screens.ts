import type { ComponentType } from 'react';
import type { GestureResponderHandlers } from 'react-native';

/** What every screen gets: the drag that pulls the control centre down, and the same by a tap. */
export type ScreenProps = { panHandlers?: GestureResponderHandlers; onToggleControlCenter?: () => void };

/** What lies over or beside the screens, and comes from the feature folders too. */
export type Overlays = {
  LoadingScreen: ComponentType;
  StatusBar: ComponentType<{ onToggle: () => void }>;
  ControlCenter: ComponentType<{ isLandscape: boolean; panHandlers: GestureResponderHandlers; onClose: () => void }>;
  FloatButton: ComponentType<{ onPressIn: () => void; onPressOut: () => void }>;
  EmergencyAlert: ComponentType<{ visible: boolean }>;
  LoneWorkerAlert: ComponentType<{ vigilanceState: string }>;
  FileSystemActionController: ComponentType;
  LifecyclePendingActions: ComponentType<{ pendingActions: string[] }>;
};

const screens = new Map<string, ComponentType<ScreenProps>>();
const overlays: Partial<Overlays> = {};

export const registerScreen = (route: string, screen: ComponentType<ScreenProps>) => void screens.set(route, screen);
export const screenOf = (route: string) => screens.get(route);

export const registerOverlay = <Name extends keyof Overlays>(name: Name, overlay: Overlays[Name]) => {
  overlays[name] = overlay;
};
export const overlayOf = <Name extends keyof Overlays>(name: Name): Overlays[Name] | undefined => overlays[name];
