import { useLayoutEffect, useSyncExternalStore } from 'react';
import { createListeners } from '../platform/subscription';
import { useSelect } from '../store/hooks';
import { useIsAcross } from './useIsAcross';

/** How far the talk button reaches up from the buttons of a tab, and from the edge where a window covers those. */
export const TALK_TOP = { tab: 160, window: 230 };
/** How far it reaches in from the end, where it starts on a phone held across. */
export const TALK_SIDE = 260;

/** Whether the talk button lies over the screens. */
export const useTalkButton = () => useSelect(({ pushToTalk }) => !!pushToTalk.configuration && pushToTalk.enabled && pushToTalk.softButton);

/** What has to be left free at the end for the talk button: nothing on a phone held upright, where it starts in the middle. */
export const useTalkSide = () => {
  const [hasTalkButton, isAcross] = [useTalkButton(), useIsAcross()];
  return hasTalkButton && isAcross ? TALK_SIDE : 0;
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
