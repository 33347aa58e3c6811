/*
 * Shows the time since the recording began next to a dot, redrawn by an interval that ends on
 * unmount.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { centeredRow, font } from '../ui/styles';
import { formatDuration } from '../ui/useTimer';
import { RecorderDot } from './RecorderDot';

const TICK_MS = 500;

/** How long a video has been recorded. */
export const VideoTime = ({ recordingStartTime }: { recordingStartTime?: number }) => {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const tick = setInterval(() => setNow(Date.now()), TICK_MS);
    return () => clearInterval(tick);
  }, []);
  // A start at 10000 and a clock at 12700 give 2 whole seconds. `now` moves only with the ticks
  // and can lie before a fresh start, hence the lower limit of 0. Without a start there are
  // dashes.
  const time = recordingStartTime ? formatDuration(Math.max(0, Math.floor((now - recordingStartTime) / 1000))) : '--:--:--';
  return (
    <View role="timer" aria-label={time} style={styles.row}>
      <RecorderDot />
      <Text style={styles.time}>{time}</Text>
    </View>
  );
};

const styles = StyleSheet.create({
  row: {
    ...centeredRow,
    alignSelf: 'center',
    gap: 10,
    paddingHorizontal: 16,
    minHeight: 50,
    borderRadius: 25,
    backgroundColor: 'rgba(0,0,0,0.5)',
  },
  time: { color: '#fff', ...font.BOLD, fontSize: 20, fontVariant: ['tabular-nums'] },
});
