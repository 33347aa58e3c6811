/*
 * Draws a touchable row of a settings list: a label that takes the free width, an optional value
 * after it, and a rule. Whether the value is undefined decides both the label's style and whether
 * a value is drawn.
 */
import { StyleSheet, Text, View } from 'react-native';
import { OFF_WHITE_TEXT, QM_WHITE } from '../../../core/colors';
import { MiddleText } from '../../../platform/middleText';
import { HorizontalRule } from '../../../ui/HorizontalRule';
import { centeredRow, font } from '../../../ui/styles';
import { Touch } from '../../../ui/Touch';

/**
 * An empty string still counts as a value: the label keeps its plain style and an empty text is
 * drawn beside it.
 */
type Properties = { label: string; value?: string; onPress: () => void; disabled?: boolean };

/** A setting with its value, or without one the way to others. */
export const Option = ({ label, value, onPress, disabled }: Properties) => (
  <Touch disabled={disabled} aria-disabled={disabled} onPress={onPress} style={[styles.row, disabled && styles.disabled]}>
    <View style={styles.label}>
      <MiddleText style={value === undefined ? styles.strong : styles.text}>{label}</MiddleText>
    </View>
    {value !== undefined && <Text style={styles.text}>{value}</Text>}
    <HorizontalRule />
  </Touch>
);

const styles = StyleSheet.create({
  row: { ...centeredRow, gap: 12, minHeight: 52, paddingHorizontal: 15 },
  disabled: { opacity: 0.4 },
  label: { flex: 1, flexDirection: 'row', minWidth: 0 },
  text: { color: QM_WHITE, ...font.REGULAR, fontSize: 16 },
  strong: { color: OFF_WHITE_TEXT, ...font.BOLD, fontSize: 18 },
});
