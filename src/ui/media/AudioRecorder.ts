/*
 * Passes recording commands to the native module and ties the level listener to the recording: it
 * is added before the start and removed at the end.
 */
import { AudioRecorderModule } from '../../platform/audioRecorder';
import type { Subscription } from '../../platform/subscription';

export type MeterListener = (event: { average: number }) => void;

let meter: Subscription | undefined;

/** The device's recorder. There is one, and so is the listener to its level. */
export const AudioRecorder = {
  startMeter(listener: MeterListener) {
    // Drops the former listener first, so two never run side by side.
    AudioRecorder.stopMeter();
    meter = AudioRecorderModule.addListener('AudioRecorderMeter', listener);
  },
  stopMeter() {
    meter?.remove();
    meter = undefined;
  },

  async startRecording({ onMeter }: { onMeter?: MeterListener } = {}) {
    if (onMeter) AudioRecorder.startMeter(onMeter);
    try {
      await AudioRecorderModule.startRecording(!!onMeter);
    } catch (error) {
      // No recording began, so nothing else would remove the listener.
      AudioRecorder.stopMeter();
      throw error;
    }
  },
  // `finally` removes the listener even when stopping fails. Pausing leaves it in place.
  stopRecording: (name: string) => AudioRecorderModule.stopRecording(name).finally(AudioRecorder.stopMeter),
  pauseRecording: () => AudioRecorderModule.pauseRecording(),
  resumeRecording: () => AudioRecorderModule.resumeRecording(),
  terminate: () => AudioRecorderModule.terminate().finally(AudioRecorder.stopMeter),
};
