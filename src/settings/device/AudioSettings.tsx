/*
 * Chooses the audio device for one role and, for one type of push-to-talk configuration, the gains
 * that belong to it. `ROLES` and `GAINS` hold what differs between the roles, so the component
 * itself has no branches for them. Each change is handed to `keep` as a running promise; the
 * configuration is then read back, put into the store and shown. Three views take turns in local
 * state: the home page, the device picker, and the Bluetooth scan reached from the picker.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { setAudioConfig } from '../../data/pushToTalk/devices';
import { TYPE } from '../../data/pushToTalk/vendors';
import { showModal } from '../../data/view/slices';
import { AudioDeviceManager, type AudioConfig, type AudioDevice } from '../../platform/audioDevices';
import type { BluetoothDevice } from '../../platform/bluetooth';
import { CrashReporter } from '../../platform/crash';
import { dispatch } from '../../store/access';
import { useSelect } from '../../store/hooks';
import { Hooks } from '../../ui/Hooks';
import { InputListItem } from '../../ui/InputListItem';
import { Page } from '../Page';
import { BluetoothScan } from './BluetoothScan';
import { DevicePicker } from './DevicePicker';
import { pair } from './pairing';

export type Role = 'communication' | 'input' | 'output';
type Gain = 'gainAmplifier' | 'volumeAmplifier';

/**
 * `label` and `header` are the tails of translation keys. `fits` filters the devices in the
 * picker, and `apply` puts the chosen one into force.
 */
type Kind = {
  label: string;
  header: string;
  gains: Gain[];
  fits: (device: AudioDevice) => boolean;
  apply: (device: AudioDevice) => Promise<void>;
};
const ROLES: Record<Role, Kind> = {
  communication: {
    label: 'audio',
    header: 'communicationDevice',
    gains: ['gainAmplifier', 'volumeAmplifier'],
    fits: () => true,
    apply: AudioDeviceManager.setCommunicationDevice,
  },
  input: {
    label: 'audioInput',
    header: 'inputDevice',
    gains: ['gainAmplifier'],
    fits: ({ isSource }) => isSource,
    apply: AudioDeviceManager.setInputDevice,
  },
  output: {
    label: 'audioOutput',
    header: 'outputDevice',
    gains: ['volumeAmplifier'],
    fits: ({ isSink }) => isSink,
    apply: AudioDeviceManager.setOutputDevice,
  },
};
const GAINS = {
  gainAmplifier: { label: 'microphoneGain', apply: AudioDeviceManager.setGainAmplifier },
  volumeAmplifier: { label: 'speakerGain', apply: AudioDeviceManager.setVolumeAmplifier },
};

/** What is in force, and a way to change it for now and for the next log-ins. */
const useConfig = () => {
  const [config, setConfig] = useState<AudioConfig>();
  useEffect(() => {
    AudioDeviceManager.getConfiguration().then(setConfig, CrashReporter.report);
  }, []);

  /** One device may stand for others too: all that is in force then is kept. */
  const keep = async (applied: Promise<void>) => {
    // If applying fails, this throws, and neither the store nor the screen changes. The error ends
    // in the crash reporter through the wrapper returned below.
    await applied;
    const next = await AudioDeviceManager.getConfiguration();
    dispatch(setAudioConfig(next));
    setConfig(next);
  };
  return { config, keep: (applied: Promise<void>) => void keep(applied).catch(CrashReporter.report) };
};

/** The devices that record and play, and how loud. */
export const AudioSettings = ({ role, onClose }: { role: Role; onClose: () => void }) => {
  const { t } = useTranslation();
  const { label, header, gains, fits, apply } = ROLES[role];
  const { config, keep } = useConfig();
  const devices = Hooks.useAudioDevices();
  const hasGains = useSelect(({ pushToTalk }) => pushToTalk.configuration?.type === TYPE.WALKIEFLEET);
  const [page, setPage] = useState<'home' | 'picker' | 'scan'>('home');
  // Empty until the configuration has been read, or for good if that reading failed.
  const preferred = config?.[role].name ?? '';

  const changeGain = (gain: Gain) => {
    const { label, apply } = GAINS[gain];
    const value = config?.[gain] ?? 0;
    // Compares with the value from when the slider was opened. Opened at 2 and submitted at 2,
    // nothing is sent; at 2.5, the new gain is applied and the configuration read again.
    const onSubmit = (next: number) => void (next !== value && keep(apply(next)));
    const range = { minimumValue: 0, maximumValue: 16, step: 0.5 };
    dispatch(showModal({ type: 'slider', label: t(`audioManager:${label}`), value, onSubmit, ...range }));
  };
  const add = async (device: BluetoothDevice) => {
    // Returns to the picker only after a successful pairing; otherwise the scan stays open for
    // another try.
    if (await pair(device)) setPage('picker');
  };

  if (page === 'scan') return <BluetoothScan onClose={() => setPage('picker')} onSelectDevice={(device) => void add(device)} />;
  // Choosing a device does not leave the picker. The new preference shows there once `keep` has
  // read it back.
  if (page === 'picker')
    return (
      <DevicePicker
        header={t(`audioManager:${header}`)}
        preferred={preferred}
        devices={Object.values(devices).filter(fits)}
        onAddDevice={() => setPage('scan')}
        onClose={() => setPage('home')}
        onSelectDevice={(device) => keep(apply(device))}
      />
    );
  return (
    <Page label={t(`settings:menu:${label}`)} onPressBack={onClose}>
      <InputListItem label={t('device:preferred')} value={preferred} updateStateOnChange onPress={() => setPage('picker')} />
      {hasGains &&
        gains.map((gain) => {
          // A gain of 0 and one not yet known are both falsy, so both read as disabled.
          const value = config?.[gain];
          return (
            <InputListItem
              key={gain}
              label={t(`audioManager:${GAINS[gain].label}`)}
              description={t(`audioManager:${GAINS[gain].label}Desc`)}
              value={value ? t('audioManager:amplifierGain', { gain: value }) : t('common:labels:disabled')}
              updateStateOnChange
              onPress={() => changeGain(gain)}
            />
          );
        })}
    </Page>
  );
};
