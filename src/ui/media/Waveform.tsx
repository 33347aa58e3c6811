import { memo, useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { QM_LIGHT_GREEN } from '../../core/colors';

const WAVEFORM_CONSTANTS = { BAR_WIDTH: 3, BAR_GAP: 3, BAR_MAX_HEIGHT: 22, BAR_MIN_HEIGHT: 3 };
const { BAR_WIDTH, BAR_GAP, BAR_MAX_HEIGHT, BAR_MIN_HEIGHT } = WAVEFORM_CONSTANTS;

const SILENCE = [...Array(28)].map(() => 0);
/** What is quieter counts as silence, in decibels. */
const FLOOR = -60;
/** How high the bars are while nothing is heard. */
const REST = 0.15;

const levelOf = (average: unknown) =>
  typeof average === 'number' && Number.isFinite(average) ? (Math.min(Math.max(average, FLOOR), 0) - FLOOR) / -FLOOR : 0;

/** The latest levels of a microphone, from 0 to 1, the newest last. */
export const useLevels = () => {
  const [levels, setLevels] = useState(SILENCE);
  const onMeter = useCallback(({ average }: { average?: unknown }) => setLevels((current) => [...current.slice(1), levelOf(average)]), []);
  const reset = useCallback(() => setLevels(SILENCE), []);
  return { levels, onMeter, reset };
};

/** Shows that a recorder hears something. */
export const Waveform = memo(({ levels, active }: { levels: number[]; active: boolean }) => (
  <View aria-hidden style={styles.row}>
    {levels.map((level, index) => (
      <View key={index} style={[styles.bar, { height: BAR_MIN_HEIGHT + (BAR_MAX_HEIGHT - BAR_MIN_HEIGHT) * (active ? level : REST) }]} />
    ))}
  </View>
));
Waveform.displayName = 'Waveform';

const styles = StyleSheet.create({
  // The newest is at the right, whatever the language.
  row: { direction: 'ltr', flexDirection: 'row', alignItems: 'center', gap: BAR_GAP, height: BAR_MAX_HEIGHT, overflow: 'hidden' },
  bar: { width: BAR_WIDTH, borderRadius: BAR_WIDTH / 2, backgroundColor: QM_LIGHT_GREEN },
});
