/*
 * Draws a labelled back button whose one handler, `onPress`, serves both the touch and the back
 * key.
 */
import { useTranslation } from 'react-i18next';
import { type StyleProp, type ViewStyle } from 'react-native';
import { backArrow } from '../icons/firstPage';
import { SvgUri } from './SvgUri';
import { Touch } from './Touch';
import { useBackKey } from './backKey';
import { touchTarget } from './styles';
import { turned } from './turned';

/**
 * `width` and `height` size the arrow alone. The area to touch comes from `touchTarget`, and
 * `style` follows it, so it wins where both set the same property.
 */
type Properties = { onPress?: () => void; style?: StyleProp<ViewStyle>; width?: number; height?: number };

/** Takes the back key too while it is shown. */
export const BackArrow = ({ onPress, style, width = 28, height = 28 }: Properties) => {
  const { t } = useTranslation();
  useBackKey(onPress);
  return (
    <Touch aria-label={t('common:actions:back')} onPress={onPress} style={[touchTarget, style]}>
      <SvgUri width={width} height={height} svgXmlData={backArrow()} style={turned()} />
    </Touch>
  );
};
