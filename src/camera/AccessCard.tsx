/*
 * Shows a message on a rounded card, with the caller's children, such as a button that asks for
 * access, below it.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text } from 'react-native';
import { QM_GRAYSCALE_1, QM_ORANGE } from '../core/colors';
import { font } from '../ui/styles';
import { UrgentView } from '../ui/Urgent';

/** Why there is nothing to see or to hear, and the way on. */
export const AccessCard = ({ text, children }: { text: string; children?: ReactNode }) => (
  <UrgentView style={styles.card}>
    <Text style={styles.text}>{text}</Text>
    {children}
  </UrgentView>
);

/**
 * The font is spread before fontSize and lineHeight, so these two win.
 */
const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: 24, margin: 24, padding: 24, borderRadius: 20, backgroundColor: QM_GRAYSCALE_1 },
  text: { color: QM_ORANGE, ...font.REGULAR, fontSize: 18, lineHeight: 25, textAlign: 'center' },
});
