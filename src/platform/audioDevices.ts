import { createAudioSettings, microphone, speaker, SyncAction, type AudioDeviceEvent } from './audioTypes';

export { SyncAction, type AudioConfig, type AudioDevice, type AudioDeviceEvent } from './audioTypes';

/** Android routes the sound by itself; of its devices the app knows the built-in ones. */
export const AudioDeviceManager = {
  ...createAudioSettings(),
  async startSync(listener: (event: AudioDeviceEvent) => void) {
    listener({ type: SyncAction.AUDIO_DEVICES_ADDED, payload: [speaker, microphone] });
  },
  async stopSync() {},
};
