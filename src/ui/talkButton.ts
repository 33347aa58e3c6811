import { useWindowDimensions } from 'react-native';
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
