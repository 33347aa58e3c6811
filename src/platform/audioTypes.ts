export interface AudioDevice {
  name: string;
  /** As Android numbers them: 2 is the built-in speaker, 15 the built-in microphone. */
  type: number;
  address: string;
  isSink: boolean;
  isSource: boolean;
}

export interface AudioConfig {
  communication: AudioDevice;
  input: AudioDevice;
  output: AudioDevice;
  gainAmplifier: number;
  volumeAmplifier: number;
}

export const SyncAction = { AUDIO_DEVICES_ADDED: 'AUDIO_DEVICES_ADDED', AUDIO_DEVICES_REMOVED: 'AUDIO_DEVICES_REMOVED' } as const;

export interface AudioDeviceEvent {
  type: keyof typeof SyncAction;
  payload: AudioDevice[];
}

export const speaker: AudioDevice = { name: 'Built-in Speaker', type: 2, address: '', isSink: true, isSource: false };
export const microphone: AudioDevice = { name: 'Built-in Microphone', type: 15, address: '', isSink: false, isSource: true };

/** The settings in force: those of the account over the defaults, then whatever is chosen while the app runs. */
export const createAudioSettings = () => {
  let config: AudioConfig = { communication: speaker, input: microphone, output: speaker, gainAmplifier: 0, volumeAmplifier: 0 };
  const setter =
    <Key extends keyof AudioConfig>(key: Key) =>
    async (value: AudioConfig[Key]) => {
      config = { ...config, [key]: value };
    };
  return {
    async start(stored: Partial<AudioConfig> = {}) {
      config = { ...config, ...stored };
    },
    getConfiguration: async () => config,
    setCommunicationDevice: setter('communication'),
    setInputDevice: setter('input'),
    setOutputDevice: setter('output'),
    setGainAmplifier: setter('gainAmplifier'),
    setVolumeAmplifier: setter('volumeAmplifier'),
  };
};
