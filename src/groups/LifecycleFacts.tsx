/*
 * Gives the lifecycle views their common look: a heading, and a line with a label and its value.
 * The line asks for the font scale at each render, so it follows a change of the letter size.
 */
import { StyleSheet, Text, useWindowDimensions, View, type StyleProp, type TextStyle } from 'react-native';
import { QM_LIGHT_GREEN } from '../core/colors';
import { font, textBaseSize } from '../ui/styles';

export const Heading = ({ text }: { text: string }) => (
  <Text role="heading" style={styles.heading}>
    {text}
  </Text>
);

type Properties = { label: string; value?: string; style?: StyleProp<TextStyle> };

/** The labels have the same width, so that the values stand in a column. Large letters need a line for each. */
export const Fact = ({ label, value, style }: Properties) => {
  // At 1.3 label and value still share a row. Above it the row, the fixed width of 120 and the
  // flex are dropped together, and the value goes below its label.
  const isLarge = useWindowDimensions().fontScale > 1.3;
  return (
    <View style={[styles.fact, !isLarge && styles.row]}>
      <Text style={[styles.label, !isLarge && styles.column]}>{label}</Text>
      <Text style={[styles.value, !isLarge && styles.rest, style]}>{value}</Text>
    </View>
  );
};

const styles = StyleSheet.create({
  heading: { marginTop: 20, marginBottom: 8, color: QM_LIGHT_GREEN, ...font.BOLD, fontSize: textBaseSize + 2 },
  fact: { paddingVertical: 4 },
  row: { flexDirection: 'row', alignItems: 'baseline', gap: 10 },
  label: { color: '#ccc', ...font.REGULAR, fontSize: textBaseSize },
  column: { width: 120 },
  value: { color: '#fff', ...font.BOLD, fontSize: textBaseSize },
  rest: { flex: 1 },
});
