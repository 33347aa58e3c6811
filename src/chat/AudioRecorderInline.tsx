/*
 * Records a voice note in a row that covers its parent and hands the finished recording to the
 * caller. The parent starts it through the ref, and the stop and cancel buttons end it. The
 * recorder hook's state decides whether anything is drawn, while the meter readings of the running
 * recording feed the waveform. Failures are reported and shown as a short message instead of being
 * thrown.
 */
import { useImperativeHandle, type Ref } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { QM_ERROR, QM_GRAYSCALE_3 } from '../core/colors';
import { flashMessage } from '../core/flashMessage';
import { CommonIcons } from '../icons/common';
import type { AudioRecording } from '../platform/audioRecorder';
import { CrashReporter } from '../platform/crash';
import { IconButton } from '../ui/IconButton';
import { askToDelete } from '../ui/media/askToDelete';
import { useAudioRecorder } from '../ui/media/useAudioRecorder';
import { useLevels, Waveform } from '../ui/media/Waveform';
import { centeredRow, colors, cover, font, touchTarget } from '../ui/styles';
import { Touch } from '../ui/Touch';

export type AudioRecorderHandle = { start: () => void };

type Properties = { ref?: Ref<AudioRecorderHandle>; onRecordingComplete: (recording: AudioRecording) => void };

/** Lies over the composer's buttons while a voice note is recorded. It asks for the microphone only when somebody wants to speak. */
export const AudioRecorderInline = ({ ref, onRecordingComplete }: Properties) => {
  const { t } = useTranslation();
  const { state, time, requestPermission, start, complete, deleteRecording } = useAudioRecorder({ asksFirst: false });
  const { levels, onMeter, reset } = useLevels();

  // Takes the text first and the error later, so that the result can be handed straight to catch.
  // It returns nothing: a caught failure therefore resolves to undefined, which stop relies on.
  const say = (message: string) => (error: unknown) => {
    CrashReporter.report(error);
    flashMessage(message);
  };
  const begin = async () => {
    // A second call during a recording ends here, before it could reset the levels of the running
    // one.
    if (state !== 'idle') return;
    const permission = await requestPermission();
    if (permission === 'unavailable') flashMessage(t('stream:microphoneUnsupported'));
    if (permission !== 'granted') return;
    // Must come before start, or it could wipe out the first levels of the new note.
    reset();
    await start(onMeter).catch(say(t('audioRecorder:error:failedToStart')));
  };
  // Without a dependency list the handle is renewed at each render, so begin sees the current
  // state and not that of the first render.
  useImperativeHandle(ref, () => ({ start: () => void begin() }));

  const stop = async () => {
    const recording = await complete(`recording_${Date.now()}`).catch(say(t('audioRecorder:error:failedToStop')));
    // After a failed stop there is no recording, and the caller hears nothing.
    if (recording) onRecordingComplete(recording);
  };
  // It lies where "Send" does otherwise.
  const cancel = () => askToDelete(() => void deleteRecording().catch(say(t('audioRecorder:error:failedToDelete'))));

  // Stays mounted while idle, since the ref must be there to start it. The return stands below the
  // hooks because they have to run in every render.
  if (state === 'idle') return null;
  return (
    <View style={styles.row}>
      <Touch aria-label={t('common:actions:stop')} onPress={stop} hitSlop={6} style={[touchTarget, styles.stop]}>
        <View style={styles.square} />
      </Touch>
      <View style={styles.waveform}>
        <Waveform levels={levels} active={state === 'recording'} />
      </View>
      <Text role="timer" style={styles.time}>
        {time}
      </Text>
      <IconButton
        svgFunction={CommonIcons.cancelIcon(QM_ERROR)}
        svgWidth={20}
        svgHeight={20}
        onPress={cancel}
        accessibilityLabel={t('common:actions:cancel')}
      />
    </View>
  );
};

const styles = StyleSheet.create({
  row: { ...cover, ...centeredRow, gap: 10, paddingHorizontal: 8, backgroundColor: colors.background },
  stop: { borderRadius: 10, backgroundColor: QM_GRAYSCALE_3 },
  square: { width: 16, height: 16, borderRadius: 2, backgroundColor: QM_ERROR },
  // The newest levels stay in sight.
  waveform: { flex: 1, direction: 'ltr', flexDirection: 'row', justifyContent: 'flex-end', overflow: 'hidden' },
  time: { color: '#fff', ...font.REGULAR, fontSize: 16, fontVariant: ['tabular-nums'], textAlign: 'right' },
});
