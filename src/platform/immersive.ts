import { addVisibilityListener, getVisibilityAsync, setVisibilityAsync } from 'expo-navigation-bar';
import { AppState } from './appState';
import { CrashReporter } from './crash';
import { subscription, type Subscription } from './subscription';

/** What the system tells about its bars. */
export interface NavBarInfo {
  visibility?: 'visible' | 'hidden';
}

const hide = () => {
  if (AppState.current() === 'active') setVisibilityAsync('hidden').catch(CrashReporter.report);
};

export const ImmersiveModule = {
  // The system may have started the app without a screen, and a screen that is opened anew has its bar again.
  async initialize() {
    hide();
    AppState.add(hide);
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
