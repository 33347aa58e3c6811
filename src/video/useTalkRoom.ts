import type { ViewStyle } from 'react-native';
import { TALK_SIDE, TALK_TOP, useTalkAtEnd, useTalkButton } from '../ui/talkButton';

/** Keeps what must be read or touched clear of the talk button. `below` is what lies under it already. */
export const useTalkRoom = (below = 0): ViewStyle | undefined => {
  const hasTalkButton = useTalkButton();
  const isAtEnd = useTalkAtEnd();
  if (!hasTalkButton) return undefined;
  return isAtEnd ? { paddingEnd: TALK_SIDE } : { paddingBottom: Math.max(TALK_TOP.window - below, 0) };
};
