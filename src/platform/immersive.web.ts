/*
 * Does nothing in a browser: the bar's state is answered at once and empty, and listeners are
 * never called.
 */
import type { NavBarInfo } from './immersive';
import { subscription, type Subscription } from './subscription';

export const ImmersiveModule = {
  async initialize() {},
  getNavBarState(callback: (info: NavBarInfo) => void) {
    callback({});
  },
  addListener: (name: 'systemUiVisibilityChange', listener: (info: NavBarInfo) => void): Subscription => subscription(() => {}),
};
