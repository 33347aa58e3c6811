/*
 * Takes the app's wishes for its window and records some of them on the device: wake locks, haptic
 * impacts and the clipboard. Loaded fonts are remembered here, and the remaining calls do nothing
 * or give a fixed answer.
 */
import type { App } from '../app';
import type { StandIn } from '../expoBridge';

/** What the app asks of its window. */
export const looks = ({ device }: App): Record<string, StandIn> => {
  const fonts: string[] = [];
  return {
    ExpoNavigationBar: {
      getVisibilityAsync: () => 'visible',
      setHidden: () => {},
      setStyle: () => {},
    },
    ExpoFontLoader: { getLoadedFonts: () => fonts, loadAsync: (name: string) => void fonts.push(name) },
    ExpoAsset: { downloadAsync: (address: string) => address },
    ExpoKeepAwake: {
      activate: (tag: string) => void device.wakeLocks.add(tag),
      deactivate: (tag: string) => void device.wakeLocks.delete(tag),
    },
    ExpoHaptics: {
      // Impacts raise the same counter as shown notifications; the other haptics leave it alone.
      impactAsync: () => void device.notices++,
      notificationAsync: () => {},
      selectionAsync: () => {},
      performHapticsAsync: () => {},
    },
    ExpoClipboard: { setStringAsync: (text: string) => (device.clipboard = text) !== undefined },
  };
};
