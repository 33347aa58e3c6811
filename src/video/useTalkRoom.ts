import type { ViewStyle } from 'react-native';
import { TALK_TOP, useTalkButton, useTalkSide } from '../ui/talkButton';

/** Keeps what must be read or touched clear of the talk button. `below` is what lies under it already. */
export const useTalkRoom = (below = 0): ViewStyle | undefined => {
  const hasTalkButton = useTalkButton();
  const paddingEnd = useTalkSide();
  if (!hasTalkButton) return undefined;
  return paddingEnd ? { paddingEnd } : { paddingBottom: Math.max(TALK_TOP.window - below, 0) };
};
