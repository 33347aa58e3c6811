/*
 * A touchable icon with a spoken label, drawn either from finished SVG text or as a named font
 * glyph. The SVG wins when both are given, and with neither only the children appear. Handlers and
 * states pass through to `Touch` unchanged.
 */
import type { ReactNode } from 'react';
import { type GestureResponderEvent, type StyleProp, type TextStyle, type ViewStyle } from 'react-native';
import { FontIcon, type FontIconProps } from './FontIcon';
import { SvgUri } from './SvgUri';
import { Touch } from './Touch';
import { iconBaseSize, touchTarget } from './styles';

type Press = (event: GestureResponderEvent) => void;

type Properties = {
  iconName?: FontIconProps['name'];
  iconLibrary?: FontIconProps['library'];
  iconStyle?: StyleProp<TextStyle>;
  iconColor?: string;
  /**
   * Sizes the glyph alone; the SVG follows `svgWidth` and `svgHeight`.
   */
  iconSize?: number;
  /** Finished SVG text, drawn in place of the named icon. */
  svgFunction?: string;
  svgWidth?: number;
  svgHeight?: number;
  /**
   * Comes after `touchTarget`, so it wins where both set the same property.
   */
  btnStyle?: StyleProp<ViewStyle>;
  disabled?: boolean;
  onPress?: Press;
  onPressIn?: Press;
  onPressOut?: Press;
  /** What screen readers say: an icon says nothing by itself. */
  accessibilityLabel: string;
  'aria-expanded'?: boolean;
  'aria-pressed'?: boolean;
  children?: ReactNode;
};

export const IconButton = ({
  iconName,
  iconLibrary,
  iconStyle,
  iconColor,
  iconSize = iconBaseSize,
  svgFunction,
  svgWidth = iconBaseSize,
  svgHeight = iconBaseSize,
  btnStyle,
  accessibilityLabel,
  children,
  ...touch
}: Properties) => {
  // The cast is needed because name and library arrive separately, so the compiler cannot match
  // them. The caller must: `FontIcon` throws on a name that its library lacks.
  const glyph = { name: iconName, library: iconLibrary, style: iconStyle, color: iconColor, size: iconSize } as FontIconProps;
  return (
    <Touch aria-label={accessibilityLabel} style={[touchTarget, btnStyle]} {...touch}>
      {svgFunction ? <SvgUri width={svgWidth} height={svgHeight} svgXmlData={svgFunction} /> : iconName && <FontIcon {...glyph} />}
      {children}
    </Touch>
  );
};
