import type { StyleProp, ViewStyle } from 'react-native';
import { themes } from '../core/themes';
import { TitleBar } from './TitleBar';

type Properties = { label?: string; onPressBack?: () => void; onClose?: () => void; style?: StyleProp<ViewStyle> };

/** The title of a page or panel; it has an arrow and a close button where these are given something to call. */
export const ScreenHeader = ({ label, onPressBack, ...bar }: Properties) => (
  <TitleBar title={label} color={themes.dark.textColor.HEADING} onBack={onPressBack} hasBack={!!onPressBack} {...bar} />
);
