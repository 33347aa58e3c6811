import { useLayoutEffect, useSyncExternalStore } from 'react';
import { useWindowDimensions } from 'react-native';
import { createListeners } from '../platform/subscription';
import { useSelect } from '../store/hooks';

/** How far the talk button reaches up from the buttons of a tab, and from the edge where a window covers those. */
export const TALK_TOP = { tab: 160, window: 230 };
/** How far it reaches in from the end, where it lies there. */
export const TALK_SIDE = 260;

/** The talk button starts in the middle, but at the end of a window that is wider than high. It stays there when the phone is turned. */
export const useTalkAtEnd = () => {
  const { width, height } = useWindowDimensions();
  return width > height;
};

export const useTalkButton = () => useSelect(({ pushToTalk }) => !!pushToTalk.configuration && pushToTalk.enabled && pushToTalk.softButton);

/** What a panel over the buttons of a tab leaves free at its end: across, the talk button stands there. */
export const useTalkSide = () => {
  const [hasTalkButton, isTalkAtEnd] = [useTalkButton(), useTalkAtEnd()];
  return hasTalkButton && isTalkAtEnd ? TALK_SIDE : 0;
};

/** The buttons of a tab. */
const FOOTER = 90;
/** Of the screens and windows that are open: one may lie over another. */
let footers: readonly { height: number }[] = [];
const changed = createListeners<void>();
const setFooters = (next: typeof footers) => {
  footers = next;
  changed.emit();
};

/** How high the talk button starts. */
export const useTalkFooter = () =>
  useSyncExternalStore(
    (listener) => changed.add(listener).remove,
    () => (footers.length ? Math.max(...footers.map(({ height }) => height)) : FOOTER),
  );

/** Keeps the talk button above what a screen has at its bottom, however high that grows. */
export const useBelowTalk = (height: number | undefined) => {
  // Before the eye sees the panel without it.
  useLayoutEffect(() => {
    if (height === undefined) return;
    const footer = { height };
    setFooters([...footers, footer]);
    return () => setFooters(footers.filter((other) => other !== footer));
  }, [height]);
};
