/*
 * Gives typed access to the native module `Background`, which is looked up on import, so a build
 * without it fails there.
 */
import { requireNativeModule } from 'expo';

/** See `modules/background`. */
export const Background = requireNativeModule<{
  start: (title: string, text: string) => void;
  stop: () => void;
  record: (microphone: boolean, camera: boolean) => void;
  stopPositions: () => void;
  startAlarm: (vibrates: boolean) => void;
  stopAlarm: () => void;
}>('Background');
