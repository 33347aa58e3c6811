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

const START: AudioConfig = { communication: speaker, input: microphone, output: speaker, gainAmplifier: 0, volumeAmplifier: 0 };

/** The settings in force: those of the account over the defaults, then whatever is chosen while the app runs. */
export const createAudioSettings = (apply: (config: AudioConfig) => void = () => {}) => {
  let config = START;
  const adopt = (next: AudioConfig) => {
    config = next;
    apply(next);
  };
  const setter =
    <Key extends keyof AudioConfig>(key: Key) =>
    async (value: AudioConfig[Key]) =>
      adopt({ ...config, [key]: value });

  /** One device for everything: it records, or plays, or both. */
  const withCommunication = (current: AudioConfig, device: AudioDevice): AudioConfig => ({
    ...current,
    communication: device,
    input: device.isSource ? device : current.input,
    output: device.isSink ? device : current.output,
  });
  return {
    start: async (stored: Partial<AudioConfig> = {}) => adopt({ ...withCommunication(START, stored.communication ?? speaker), ...stored }),
    getConfiguration: async () => config,
    /** Whoever records asks for this. */
    microphone: () => config.input,
    setCommunicationDevice: async (device: AudioDevice) => adopt(withCommunication(config, device)),
    setInputDevice: setter('input'),
    setOutputDevice: setter('output'),
    // No service that is built in carries a voice yet, so nothing amplifies it.
    setGainAmplifier: setter('gainAmplifier'),
    setVolumeAmplifier: setter('volumeAmplifier'),
  };
};
