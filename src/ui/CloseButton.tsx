import { useTranslation } from 'react-i18next';
import type { StyleProp, ViewStyle } from 'react-native';
import { cancelIcon } from '../icons/firstPage';
import { IconButton } from './IconButton';

type Properties = {
  color?: string;
  size?: number;
  onPress?: () => void;
  /** What it closes, where several things can be closed. */
  subject?: string;
  style?: StyleProp<ViewStyle>;
};

/** The cross with which one leaves a window or a panel. */
export const CloseButton = ({ color, size, onPress, subject, style }: Properties) => {
  const { t } = useTranslation();
  return (
    <IconButton
      svgFunction={cancelIcon(color)}
      svgWidth={size}
      svgHeight={size}
      btnStyle={style}
      onPress={onPress}
      accessibilityLabel={[t('common:actions:close'), subject].filter(Boolean).join(', ')}
    />
  );
};
