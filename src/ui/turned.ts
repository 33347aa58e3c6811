import type { ViewStyle } from 'react-native';
import { isRightToLeft } from '../platform/direction';

/** Turns what points along the text round where texts run from right to left. */
export const turned = (): ViewStyle | undefined => (isRightToLeft() ? { transform: [{ scaleX: -1 }, { scaleY: -1 }] } : undefined);
export const mirrored = (): ViewStyle | undefined => (isRightToLeft() ? { transform: [{ scaleX: -1 }] } : undefined);
