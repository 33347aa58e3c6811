import { subscription, type Subscription } from './subscription';

/** What the system tells about its bars; a browser has none. */
export interface NavBarInfo {
  visibility?: 'visible' | 'hidden';
}

export const ImmersiveModule = {
  async initialize() {},
  getNavBarState(callback: (info: NavBarInfo) => void) {
    callback({});
  },
  addListener: (name: 'systemUiVisibilityChange', listener: (info: NavBarInfo) => void): Subscription => subscription(() => {}),
};
