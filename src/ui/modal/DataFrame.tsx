/*
 * Draws a read-only, scrolling list of labels and values in a `Box`, without any state of its own.
 * Only null and undefined values become an empty text; 0 and false are still written out. Rows are
 * keyed by their position, so equal labels may occur more than once.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { QM_LIGHT_GREEN, QM_WHITE } from '../../core/colors';
import { scrollsByKeys } from '../../platform/focus';
import { readable } from '../../platform/longText';
import { font, textBaseSize } from '../styles';
import { Box, type FrameProps } from './frame';

/** Shows labels and their values. */
export const DataFrame = ({ metadata, theme, onClose }: FrameProps) => (
  <Box label={metadata.label} theme={theme} onClose={onClose}>
    <ScrollView style={styles.list} {...scrollsByKeys}>
      {metadata.data?.map(({ label, value }, index) => (
        <View key={index} style={[styles.row, { borderColor: theme.borderColor.DARK }]}>
          <Text style={styles.label}>{label}</Text>
          <Text selectable style={styles.value}>
            {readable(String(value ?? ''))}
          </Text>
        </View>
      ))}
    </ScrollView>
  </Box>
);

/**
 * Without `flexGrow: 0` the scroll view would stretch to fill the free height even for a few rows.
 */
const styles = StyleSheet.create({
  list: { flexGrow: 0 },
  row: { gap: 4, paddingHorizontal: 15, paddingVertical: 10, borderBottomWidth: StyleSheet.hairlineWidth },
  label: { color: QM_LIGHT_GREEN, ...font.REGULAR, fontSize: 14 },
  value: { color: QM_WHITE, ...font.REGULAR, fontSize: textBaseSize },
});
