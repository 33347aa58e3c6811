import { AudioModule, type AudioRecorder } from 'expo-audio';
import { AppState } from './appState';
import { createRecorderEvents, METER_MS, SILENCE, type AudioRecording } from './audioRecorderTypes';
import { Files } from './files';

export type { AudioRecording } from './audioRecorderTypes';

const OPTIONS = {
  extension: '.m4a',
  outputFormat: 'mpeg4',
  audioEncoder: 'aac',
  sampleRate: 44100,
  numberOfChannels: 1,
  bitRate: 64000,
  isMeteringEnabled: true,
};

const { addListener, meter, paused } = createRecorderEvents();

let current: { recorder: AudioRecorder; isPaused: boolean; forget: () => void } | undefined;

/** Lets the microphone go, and gives the address of what was recorded. There is a file even when nothing was. */
const end = async ({ recorder, forget }: NonNullable<typeof current>) => {
  // At once, so that nobody ends it a second time.
  current = undefined;
  forget();
  try {
    // Its type is silent about it, but the system names the file when it is whole.
    const status = (await recorder.stop()) as { url?: string } | void;
    return { uri: recorder.uri!, isEmpty: !status?.url };
  } finally {
    recorder.release();
  }
};

const underWay = () => {
  if (!current) throw new Error('Nothing is being recorded');
  return current;
};

/** Records from the microphone. */
export const AudioRecorderModule = {
  addListener,

  async startRecording(withMeter: boolean): Promise<void> {
    await AudioRecorderModule.terminate();
    // eslint-disable-next-line import/namespace -- a native module, which has its classes only on the phone
    const recorder = new AudioModule.AudioRecorder(OPTIONS as never);
    try {
      await recorder.prepareToRecordAsync();
      recorder.record();
    } catch (error) {
      recorder.release();
      throw error;
    }

    const measuring = withMeter && setInterval(() => !current?.isPaused && meter(recorder.getStatus().metering ?? SILENCE), METER_MS);
    // The system pauses a recording in the background, and begins it anew when the app is back, even one that the user had paused.
    const watch = AppState.add((state) => {
      if (!current) return;
      if (state === 'active') {
        if (current.isPaused && recorder.isRecording) recorder.pause();
      } else if (!current.isPaused) {
        current.isPaused = true;
        paused();
      }
    });
    const forget = () => {
      if (measuring) clearInterval(measuring);
      watch.remove();
    };
    current = { recorder, isPaused: false, forget };
  },

  /** Keeps what was recorded as a file of that name. */
  async stopRecording(title: string): Promise<AudioRecording> {
    const recorded = await end(underWay());
    if (recorded.isEmpty) {
      await Files.delete(recorded.uri);
      throw new Error('Nothing was recorded');
    }
    const name = title + OPTIONS.extension;
    const uri = `${Files.caches}/Audio/${name}`;
    await Files.move(recorded.uri, uri);
    return { uri, name, type: 'audio/m4a', size: await Files.size(uri), isTempFile: true };
  },

  async pauseRecording(): Promise<void> {
    const recording = underWay();
    recording.recorder.pause();
    recording.isPaused = true;
  },

  async resumeRecording(): Promise<void> {
    const recording = underWay();
    recording.recorder.record();
    recording.isPaused = false;
  },

  /** Throws away what is under way, and lets the microphone go. */
  async terminate(): Promise<void> {
    if (current) await Files.delete((await end(current)).uri);
  },
};
