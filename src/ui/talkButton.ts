import { useEffect, useSyncExternalStore } from 'react';
import { useWindowDimensions } from 'react-native';
import { createListeners } from '../platform/subscription';
import { useSelect } from '../store/hooks';

/** How far the talk button reaches up from the buttons of a tab, and from the edge where a window covers those. */
export const TALK_TOP = { tab: 160, window: 230 };
/** How far it reaches in from the end, where it lies there. */
export const TALK_SIDE = 215;

/** The talk button starts in the middle, but at the end of a window that is wider than high. It stays there when the phone is turned. */
export const useTalkAtEnd = () => {
  const { width, height } = useWindowDimensions();
  return width > height;
};

export const useTalkButton = () => useSelect(({ pushToTalk }) => !!pushToTalk.configuration && pushToTalk.enabled && pushToTalk.softButton);

/** The buttons of a tab. */
const FOOTER = 90;
let footer = FOOTER;
const changed = createListeners<void>();
const setFooter = (height: number) => {
  footer = height;
  changed.emit();
};

/** How high the talk button starts. */
export const useTalkFooter = () =>
  useSyncExternalStore(
    (listener) => changed.add(listener).remove,
    () => footer,
  );

/** Keeps the talk button above what a screen has at its bottom, however high that grows. */
export const useBelowTalk = (height: number | undefined) => {
  useEffect(() => {
    if (height === undefined) return;
    setFooter(height);
    return () => setFooter(FOOTER);
  }, [height]);
};
