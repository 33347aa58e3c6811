import type { StyleProp, ViewStyle } from 'react-native';
import type { Theme } from '../core/themes';
import { TitleBar } from './TitleBar';

type Properties = { title?: string; theme: Theme; style?: StyleProp<ViewStyle>; onBack?: () => void };

/** The title of a whole screen, always with a way back. */
export const PageHeader = ({ theme, ...bar }: Properties) => <TitleBar {...bar} hasBack color={theme.textColor.HEADING} />;
