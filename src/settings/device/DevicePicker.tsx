/*
 * Lays out a page to choose an audio device from: the name of the one in use, the devices, and a
 * last row that leads to adding another. It keeps no state of its own; the caller supplies the
 * list and learns of presses through the callbacks.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import type { AudioDevice } from '../../platform/audioDevices';
import { InputListItem } from '../../ui/InputListItem';
import { LabelValueRow } from '../../ui/LabelValueRow';
import { Shield } from '../../ui/Layer';
import { ScreenHeader } from '../../ui/ScreenHeader';
import { TALK_TOP } from '../../ui/talkButton';
import { DeviceList } from './DeviceList';

type Properties = {
  header: string;
  /** The name of the device in use. */
  preferred: string;
  devices: AudioDevice[];
  onAddDevice: () => void;
  onClose: () => void;
  /**
   * A press does no more than hand over the device: closing the page and passing a new `preferred`
   * are up to the caller.
   */
  onSelectDevice: (device: AudioDevice) => void;
};

export const DevicePicker = ({ header, preferred, devices, onAddDevice, onClose, onSelectDevice }: Properties) => {
  const { t } = useTranslation();
  return (
    <View style={styles.page}>
      <ScreenHeader label={header} onPressBack={onClose} />
      <DeviceList
        devices={devices}
        onPress={onSelectDevice}
        header={
          <>
            <LabelValueRow label={t('device:preferred')} value={preferred} />
            <InputListItem disabled label={t('device:select')} />
          </>
        }
        footer={<InputListItem label={t('bluetooth:manageDevices')} onPress={onAddDevice} />}
        room={TALK_TOP.window}
      />
      <Shield />
    </View>
  );
};

const styles = StyleSheet.create({ page: { flex: 1 } });
