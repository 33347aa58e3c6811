/*
 * Shows the buttons of a recorder for the state it is given. It keeps no state: presses go to the
 * caller, and the new recordingState decides what is shown next.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { QM_ERROR } from '../core/colors';
import { CommonIcons } from '../icons/common';
import { IconButton } from '../ui/IconButton';
import type { RecorderState } from '../ui/media/useAudioRecorder';
import { centeredRow } from '../ui/styles';

/**
 * The main button calls onRec in all three states, so the caller has to tell beginning, pausing
 * and resuming apart.
 */
type Properties = { recordingState: RecorderState; onRec: () => void; onDelete: () => void; onComplete: () => void };

/**
 * Names what a press will do, not what is going on: while recording, the label is that for
 * pausing.
 */
const LABELS = { idle: 'common:actions:record', recording: 'common:actions:pause', paused: 'common:actions:resume' } as const;

/** One large button begins, pauses and goes on; once there is something, it can be thrown away or finished. */
export const RecorderControls = ({ recordingState, onRec, onDelete, onComplete }: Properties) => {
  const { t } = useTranslation();
  const isRecording = recordingState === 'recording';
  // A paused recording counts too, so it can be deleted or finished without resuming.
  const hasSound = recordingState !== 'idle';
  return (
    <View style={styles.row}>
      {hasSound && (
        <IconButton
          svgFunction={CommonIcons.trash()}
          svgWidth={30}
          svgHeight={34}
          btnStyle={styles.side}
          onPress={onDelete}
          accessibilityLabel={t('common:actions:delete')}
        />
      )}
      <IconButton
        svgFunction={(isRecording ? CommonIcons.pauseIcon : CommonIcons.microphone)(QM_ERROR)}
        svgWidth={40}
        svgHeight={40}
        btnStyle={[styles.main, isRecording && styles.active]}
        onPress={onRec}
        accessibilityLabel={t(LABELS[recordingState])}
      />
      {hasSound && (
        <IconButton
          svgFunction={CommonIcons.check('#fff')}
          svgWidth={34}
          svgHeight={34}
          btnStyle={styles.side}
          onPress={onComplete}
          accessibilityLabel={t('common:actions:done')}
        />
      )}
    </View>
  );
};

/**
 * Both side buttons are 64 wide and come and go together, which keeps the main one centred. The
 * full row takes 64 + 88 + 64 and two gaps of 32, so 280.
 */
const styles = StyleSheet.create({
  row: { ...centeredRow, justifyContent: 'center', gap: 32 },
  side: { width: 64, height: 64 },
  main: { width: 88, height: 88, borderWidth: 3, borderRadius: 44, borderColor: '#fff' },
  active: { borderColor: QM_ERROR },
});
