import { StyleSheet, Text, View } from 'react-native';
import type { RecorderState } from '../ui/media/useAudioRecorder';
import { centeredRow, font } from '../ui/styles';
import { RecorderDot } from './RecorderDot';

/** Each character has its own place, so that nothing moves as the time runs. */
export const RecordingTime = ({ recordingState, time }: { recordingState: RecorderState; time: string }) => (
  <View role="timer" aria-label={time} style={styles.row}>
    <RecorderDot active={recordingState === 'recording'} />
    <View style={styles.digits}>
      {[...time].map((character, index) => (
        <Text key={index} style={[styles.text, character === ':' ? styles.colon : styles.digit]}>
          {character}
        </Text>
      ))}
    </View>
    {/* As wide as the dot, so that the time stays in the middle. */}
    <View style={styles.balance} />
  </View>
);

const DIGIT = 28;

const styles = StyleSheet.create({
  row: { ...centeredRow, justifyContent: 'center', gap: 12 },
  // Times read from left to right everywhere.
  digits: { flexDirection: 'row', direction: 'ltr' },
  balance: { width: 14 },
  text: { color: '#fff', ...font.REGULAR, fontSize: 44, textAlign: 'center' },
  digit: { width: DIGIT },
  colon: { width: DIGIT / 2 },
});
