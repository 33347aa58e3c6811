/*
 * Records with the microphone and hands the finished clip to onRecordingComplete. Until the
 * permission is known a spinner stands here, and without it a card that offers to ask again. Once
 * it is granted, useAudioRecorder supplies the state and the time, and start feeds the sound
 * levels through onMeter into the waveform. Starting, completing and deleting run through attempt,
 * which turns an error into the notification at the bottom.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import type { AudioRecording } from '../platform/audioRecorder';
import { CrashReporter } from '../platform/crash';
import { Buttons } from '../ui/Buttons';
import { askToDelete } from '../ui/media/askToDelete';
import { recordingName, useAudioRecorder } from '../ui/media/useAudioRecorder';
import { ViewerNotification } from '../ui/media/ViewerNotification';
import { useLevels, Waveform } from '../ui/media/Waveform';
import { Spinner } from '../ui/Spinner';
import { absMiddle } from '../ui/styles';
import { useBelowTalk, useTalkSide } from '../ui/talkButton';
import { useIsAcross } from '../ui/useIsAcross';
import { AccessCard } from './AccessCard';
import { RecorderControls } from './RecorderControls';
import { RecordingTime } from './RecordingTime';

type Failure = 'audioRecorder:error:failedToStart' | 'audioRecorder:error:failedToStop' | 'audioRecorder:error:failedToDelete';

/** Records a voice clip; what is recorded can be heard by eye. */
export const AudioRecorderPanel = ({ onRecordingComplete }: { onRecordingComplete: (recording: AudioRecording) => void }) => {
  const { t } = useTranslation();
  const { state, time, microphonePermissions, requestPermission, start, togglePause, complete, deleteRecording } = useAudioRecorder();
  const { levels, onMeter, reset } = useLevels();
  const [failure, setFailure] = useState<Failure>();
  const [height, setHeight] = useState<number>();
  const isAcross = useIsAcross();
  const paddingEnd = useTalkSide();
  // In the across layout the controls' height is withheld and undefined is passed instead.
  useBelowTalk(isAcross ? undefined : height);

  // Clears the last failure first, so that an old message does not stand beside a new try. It
  // catches what work throws, which is why callers can leave its promise unawaited.
  const attempt = async (work: () => Promise<unknown>, message: Failure) => {
    setFailure(undefined);
    try {
      await work();
    } catch (error) {
      CrashReporter.report(error);
      setFailure(message);
    }
  };
  // One button serves three cases: it starts from idle, and otherwise pauses or resumes. The
  // levels are reset only for a new clip, so a pause keeps the waveform.
  const handleRec = () => {
    if (state !== 'idle') return togglePause();
    reset();
    void attempt(() => start(onMeter), 'audioRecorder:error:failedToStart');
  };
  // The recording is deleted only after the question is answered, and a failure then shows its own
  // message.
  const handleDelete = () => askToDelete(() => void attempt(deleteRecording, 'audioRecorder:error:failedToDelete'));
  const handleComplete = () =>
    attempt(async () => {
      // complete may give no recording, and then nothing is handed on. An error thrown by
      // onRecordingComplete would also be shown as a failure to stop, since it runs inside the
      // same attempt.
      const recording = await complete(recordingName());
      if (recording) onRecordingComplete(recording);
    }, 'audioRecorder:error:failedToStop');

  if (!microphonePermissions) {
    return (
      <View style={absMiddle}>
        <Spinner color="#fff" />
      </View>
    );
  }
  if (microphonePermissions !== 'granted') {
    // A microphone that is unavailable gets another text than one that was refused; the button is
    // the same for both.
    const isMissing = microphonePermissions === 'unavailable';
    return (
      <View style={absMiddle}>
        <AccessCard text={t(isMissing ? 'stream:microphoneUnsupported' : 'audioRecorder:msg:noAccessMicrophone')}>
          <Buttons.Default title={t('common:actions:requestAccess')} onPress={requestPermission} />
        </AccessCard>
      </View>
    );
  }
  return (
    <View style={[styles.panel, { paddingEnd }]}>
      <View style={[absMiddle, styles.heard]}>
        {state !== 'idle' && <RecordingTime recordingState={state} time={time} />}
        {state !== 'idle' && <Waveform levels={levels} active={state === 'recording'} />}
      </View>
      <View onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)} style={styles.controls}>
        <RecorderControls recordingState={state} onRec={handleRec} onDelete={handleDelete} onComplete={handleComplete} />
      </View>
      <ViewerNotification
        severity={failure && 'error'}
        title={t('common:labels:error')}
        message={failure && t(failure)}
        onClose={() => setFailure(undefined)}
      />
    </View>
  );
};

const styles = StyleSheet.create({
  panel: { flex: 1 },
  heard: { gap: 32 },
  controls: { paddingVertical: 32 },
});
