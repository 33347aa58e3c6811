/*
 * Shows a label over the lower end of a list and fades it on a tap, so that the rows beneath can
 * be seen. The fading ends by itself after DIMMED_MS, or at once with a second tap. A list can use
 * the height from useTableFooter to leave room: 32 at font scale 1, 41 at 1.5.
 */
import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { QM_GRAYSCALE_1, QM_GRAYSCALE_2 } from '../core/colors';
import { font, fullWidth } from './styles';

const DIMMED_MS = 5000;
/** How much of the list it covers. */
export const useTableFooter = () => 14 + 18 * useWindowDimensions().fontScale;

/** Lies over the end of a list, and gives way for a while when it is tapped. */
export const TableFooter = ({ label }: { label?: string }) => {
  const [dimmed, setDimmed] = useState(false);

  // The timer passes false to setDimmed. The cleanup stops it on a second tap or on unmount, so an
  // old timer cannot cut a later fading short.
  useEffect(() => {
    if (!dimmed) return;
    const timer = setTimeout(setDimmed, DIMMED_MS, false);
    return () => clearTimeout(timer);
  }, [dimmed]);

  // Has to come after the hooks, which React needs in the same order on each render.
  if (!label) return null;
  return (
    <View style={styles.place} pointerEvents="box-none">
      <Pressable role="button" style={styles.target} onPress={() => setDimmed(!dimmed)}>
        <View style={[styles.footer, dimmed && styles.dimmed]}>
          <Text style={styles.label}>{label}</Text>
        </View>
      </Pressable>
    </View>
  );
};

const styles = StyleSheet.create({
  place: { ...fullWidth, bottom: 0, alignItems: 'center' },
  target: { paddingTop: 14, paddingHorizontal: 10 },
  footer: {
    paddingHorizontal: 10,
    paddingVertical: 6,
    borderWidth: 1,
    borderColor: QM_GRAYSCALE_1,
    borderTopStartRadius: 10,
    borderTopEndRadius: 10,
    backgroundColor: QM_GRAYSCALE_2,
  },
  dimmed: { opacity: 0.2 },
  label: { color: '#FFFFFF', ...font.REGULAR, fontSize: 14 },
});
