import { addVisibilityListener, getVisibilityAsync, NavigationBar } from 'expo-navigation-bar';
import { subscription, type Subscription } from './subscription';

export interface NavBarInfo {
  visibility?: 'visible' | 'hidden';
}

export const ImmersiveModule = {
  async initialize() {
    NavigationBar.setHidden(true);
  },
  getNavBarState(callback: (info: NavBarInfo) => void) {
    getVisibilityAsync().then(
      (visibility) => callback({ visibility }),
      () => callback({}),
    );
  },
  addListener(name: 'systemUiVisibilityChange', listener: (info: NavBarInfo) => void): Subscription {
    const handle = addVisibilityListener(({ visibility }) => listener({ visibility }));
    return subscription(() => handle.remove());
  },
};
