/*
 * Three stateless buttons built on `Touch`, exported as one object so that callers write
 * `Buttons.Icon` and the like. The filled one and the text one share the layout in `row` and
 * differ in height, fill and font.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View, type GestureResponderEvent, type ViewStyle } from 'react-native';
import { BUTTON, QM_GREEN, QM_LIGHT_GREEN } from '../core/colors';
import { SvgUri } from './SvgUri';
import { Touch } from './Touch';
import { centeredRow, font, textBaseSize, touchTarget } from './styles';

type Press = { onPress?: (event: GestureResponderEvent) => void };

/**
 * With both parts the space between them is 20: the gap of 10 and the title's own padding of 10. A
 * part that is missing takes no room.
 */
const Default = ({ title, icon, onPress }: Press & { title?: string; icon?: ReactNode }) => (
  <Touch onPress={onPress} style={styles.button}>
    {icon}
    {icon && title ? <View style={styles.gap} /> : null}
    {title ? <Text style={[styles.title, icon ? styles.afterIcon : undefined]}>{title}</Text> : null}
  </Touch>
);

/**
 * Nothing readable is drawn, so the label is required here.
 */
const Icon = ({ icon, onPress, accessibilityLabel }: Press & { icon: string; accessibilityLabel: string }) => (
  <Touch aria-label={accessibilityLabel} onPress={onPress} style={touchTarget}>
    <SvgUri width={40} height={40} svgXmlData={icon} />
  </Touch>
);

/**
 * A given `color` comes last in the style and so replaces the green. The hit slop widens the least
 * height of 40 to 44 for touches.
 */
const TextButton = ({ title, color, onPress }: Press & { title: string; color?: string }) => (
  <Touch onPress={onPress} style={styles.textButton} hitSlop={2}>
    <Text style={[styles.text, color ? { color } : undefined]}>{title}</Text>
  </Touch>
);

/** The plain buttons: filled, an icon alone, a text alone. */
export const Buttons = { Default, Icon, Text: TextButton };

/**
 * `satisfies` checks the object and still keeps 'center' as a literal type, which the spreads
 * below rely on.
 */
const row = {
  ...centeredRow,
  justifyContent: 'center',
  minWidth: 50,
  marginVertical: 10,
  paddingHorizontal: 15,
} satisfies ViewStyle;

const styles = StyleSheet.create({
  button: { ...row, minHeight: 50, borderRadius: 14, backgroundColor: BUTTON },
  gap: { width: 10 },
  title: { flexShrink: 1, color: QM_LIGHT_GREEN, ...font.REGULAR, fontSize: textBaseSize },
  afterIcon: { paddingStart: 10 },
  textButton: { ...row, minHeight: 40 },
  text: { flexShrink: 1, color: QM_GREEN, ...font.BOLD, fontSize: textBaseSize, textAlign: 'center' },
});
