import { StyleSheet, Text, View, type StyleProp, type TextStyle } from 'react-native';
import { QM_LIGHT_GREEN } from '../app/colors';
import { font, textBaseSize } from '../ui/styles';

export const Heading = ({ text }: { text: string }) => (
  <Text role="heading" style={styles.heading}>
    {text}
  </Text>
);

type Properties = { label: string; value?: string; labelWidth?: number; style?: StyleProp<TextStyle> };

/** The labels have the same width, so that the values stand in a column. */
export const Fact = ({ label, value, labelWidth = 120, style }: Properties) => (
  <View style={styles.fact}>
    <Text style={[styles.label, { width: labelWidth }]}>{label}</Text>
    <Text style={[styles.value, style]}>{value}</Text>
  </View>
);

const styles = StyleSheet.create({
  heading: { marginTop: 20, marginBottom: 8, color: QM_LIGHT_GREEN, fontFamily: font.BOLD, fontSize: textBaseSize + 2 },
  fact: { flexDirection: 'row', alignItems: 'baseline', gap: 10, paddingVertical: 4 },
  label: { color: '#ccc', fontFamily: font.REGULAR, fontSize: textBaseSize },
  value: { flex: 1, color: '#fff', fontFamily: font.BOLD, fontSize: textBaseSize },
});
