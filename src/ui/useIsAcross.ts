import { useWindowDimensions } from 'react-native';

/** How far the talk button reaches in from the end, where it starts on a phone held across. */
export const TALK_SIDE = 260;

/** Whether a phone is held across. The window of one held upright is wider than high, too, above a keyboard: there it has no room at its side. */
export const useIsAcross = () => {
  const { width, height } = useWindowDimensions();
  return width > height && width >= 2 * TALK_SIDE;
};
