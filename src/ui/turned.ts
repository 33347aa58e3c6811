import type { ViewStyle } from 'react-native';
import { isRightToLeft } from '../platform/direction';

/** Turns what points along the text round where texts run from right to left. */
export const turned = (): ViewStyle | undefined => (isRightToLeft() ? { transform: [{ scaleX: -1 }, { scaleY: -1 }] } : undefined);
export const mirrored = (): ViewStyle | undefined => (isRightToLeft() ? { transform: [{ scaleX: -1 }] } : undefined);
/** A text box aligns what is typed and its placeholder by their own letters, unless it is told. */
export const fromStart = () => ({ textAlign: isRightToLeft() ? 'right' : 'left' }) as const;
