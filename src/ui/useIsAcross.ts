import { useWindowDimensions } from 'react-native';

/** Whether the window is wider than high, as on a phone that is held across. */
export const useIsAcross = () => {
  const { width, height } = useWindowDimensions();
  return width > height;
};
