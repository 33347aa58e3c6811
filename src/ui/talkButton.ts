import { createContext, useContext, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { useWindowDimensions } from 'react-native';
import { createListeners } from '../platform/subscription';
import { useSelect } from '../store/hooks';
import { TALK_SIDE, useIsAcross } from './useIsAcross';

/** Its width and height. */
export const TALK_SIZE = 140;
/** The buttons of a tab. Where it stands on nothing higher, it starts as high as these. */
export const TAB_FOOTER = 90;
/** How far it reaches up from what a list ends at: the edge of the window, the buttons of a tab, or a bar on which it stands. */
export const TALK_TOP = { window: TAB_FOOTER + TALK_SIZE, tab: 160, bar: TALK_SIZE };

/** Whether the talk button lies over the screens. */
export const useTalkButton = () => useSelect(({ pushToTalk }) => !!pushToTalk.configuration && pushToTalk.enabled && pushToTalk.softButton);

/** What stands around a list in a window, and its last row. */
const AROUND = 400;

/**
 * Below the last row of a list, so that it can be scrolled out from under the talk button, but not out of a list above a keyboard.
 * Across, the button stands beside the list.
 */
export const useRoomBelow = (top = TALK_TOP.tab) => {
  const { height } = useWindowDimensions();
  return useIsAcross() ? 0 : Math.max(0, Math.min(top, height - AROUND));
};

/** What has to be left free at the end for the talk button: nothing on a phone held upright, where it starts in the middle. */
export const useTalkSide = () => {
  const [hasTalkButton, isAcross] = [useTalkButton(), useIsAcross()];
  return hasTalkButton && isAcross ? TALK_SIDE : 0;
};

/** For the rows of a window: they stand beside the talk button, or can be scrolled out from under it. */
export const useRowsClearOfTalk = () => ({ paddingBottom: useRoomBelow(TALK_TOP.window), paddingEnd: useTalkSide() });

/** Of a window itself, or of something at the bottom of a window or screen. The screens have the level 0, each window a higher one. */
type Ground = { level: number; height?: number; isFixed?: boolean };
let grounds: readonly Ground[] = [];

/** What lies on top decides: what has grown below a window lifts the talk button no more. */
const findPlace = () => {
  const level = Math.max(0, ...grounds.map((ground) => ground.level));
  const shown = grounds.filter((ground) => ground.level === level);
  const heights = shown.flatMap(({ height }) => height ?? []);
  return { height: heights.length ? Math.max(...heights) : TAB_FOOTER, isFixed: shown.some(({ isFixed }) => isFixed) };
};
let place = findPlace();
const changed = createListeners<void>();
const setGrounds = (next: typeof grounds) => {
  grounds = next;
  place = findPlace();
  changed.emit();
};

const subscribe = (listener: () => void) => changed.add(listener).remove;

/** How high the talk button starts, and whether it stays there. */
export const useTalkPlace = () => useSyncExternalStore(subscribe, () => place);

/** Whether a window, an alert or the control centre lies over the screens. */
export const useIsCovered = () => useSyncExternalStore(subscribe, () => grounds.some(({ level }) => level > 0));

const useGround = (isThere: boolean, level: number, height?: number, isFixed?: boolean) => {
  // Before the eye sees the panel without it.
  useLayoutEffect(() => {
    if (!isThere) return;
    const ground = { level, height, isFixed };
    setGrounds([...grounds, ground]);
    return () => setGrounds(grounds.filter((other) => other !== ground));
  }, [isThere, level, height, isFixed]);
};

let levels = 0;
const Level = createContext(0);
/** For the content of a window. */
export const TalkLevel = Level.Provider;

/** For what lies over the screens, such as a window. Gives its level. */
export const useTalkLevel = (isOpen = true, isFixed = false) => {
  const [level] = useState(() => ++levels);
  useGround(isOpen, level, undefined, isFixed);
  return level;
};

/** Puts the talk button back where it starts, away from the answer to an alert. Windows that open later lie below that, too. */
export const useTalkAside = (isAsked = true) => useGround(isAsked, Infinity, undefined, true);

/** Keeps the talk button above what a screen has at its bottom, however high that grows. */
export const useBelowTalk = (height: number | undefined) => useGround(height !== undefined, useContext(Level), height);
