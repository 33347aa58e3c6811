import { StyleSheet, Text, View } from 'react-native';
import type { RecorderState } from '../ui/media/useAudioRecorder';
import { centeredRow, font } from '../ui/styles';
import { RecorderDot } from './RecorderDot';

/** Each character has its own place, so that nothing moves as the time runs. */
export const RecordingTime = ({ recordingState, time }: { recordingState: RecorderState; time: string }) => (
  <View role="timer" aria-label={time} style={styles.row}>
    <View style={styles.dot}>
      <RecorderDot active={recordingState === 'recording'} />
    </View>
    {[...time].map((character, index) => (
      <Text key={index} style={[styles.text, character === ':' ? styles.colon : styles.digit]}>
        {character}
      </Text>
    ))}
  </View>
);

const DIGIT = 28;

const styles = StyleSheet.create({
  // Times read from left to right everywhere.
  row: { ...centeredRow, justifyContent: 'center', paddingEnd: 26, direction: 'ltr' },
  dot: { marginEnd: 12 },
  text: { color: '#fff', fontFamily: font.REGULAR, fontSize: 44, textAlign: 'center' },
  digit: { width: DIGIT },
  colon: { width: DIGIT / 2 },
});
