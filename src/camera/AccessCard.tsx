import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { QM_GRAYSCALE_1, QM_ORANGE } from '../core/colors';
import { font } from '../ui/styles';

/** Why there is nothing to see or to hear, and the way on. */
export const AccessCard = ({ text, children }: { text: string; children?: ReactNode }) => (
  <View role="alert" style={styles.card}>
    <Text style={styles.text}>{text}</Text>
    {children}
  </View>
);

const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: 24, margin: 24, padding: 24, borderRadius: 20, backgroundColor: QM_GRAYSCALE_1 },
  text: { color: QM_ORANGE, ...font.REGULAR, fontSize: 18, lineHeight: 25, textAlign: 'center' },
});
