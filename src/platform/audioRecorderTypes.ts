import { createListeners } from './subscription';

export interface AudioRecording {
  uri: string;
  name: string;
  type: string;
  /** In bytes. */
  size: number;
  /** Whoever sends the file deletes it then. */
  isTempFile: true;
}

interface RecorderEvents {
  /** The level of the sound in decibels; 0 is the loudest. */
  AudioRecorderMeter: { average: number };
  /** The system has taken the microphone away, for a call or a locked screen. What was recorded stays, and it can be resumed. */
  AudioRecorderPaused: void;
}

export const createRecorderEvents = () => {
  const listeners = { AudioRecorderMeter: createListeners<{ average: number }>(), AudioRecorderPaused: createListeners<void>() };
  return {
    addListener: <Name extends keyof RecorderEvents>(name: Name, listener: (event: RecorderEvents[Name]) => void) =>
      listeners[name].add(listener as never),
    meter: (average: number) => listeners.AudioRecorderMeter.emit({ average }),
    paused: () => listeners.AudioRecorderPaused.emit(),
  };
};

export const METER_MS = 100;
/** Below this it counts as silence. */
export const SILENCE = -160;
