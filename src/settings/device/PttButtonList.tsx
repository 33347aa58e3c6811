/*
 * Lists the push-to-talk buttons kept in the store, offers to delete them, and lays the discovery
 * window on top while there is an address to learn. The buttons come straight from the store, so
 * one that has been learnt or deleted shows without further steps here. Scanning, the options of a
 * button and the address to be learnt are in the caller's hands.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { without } from '../../core/without';
import { setPttButtons } from '../../data/pushToTalk/devices';
import { BluetoothManager, type PttButtonConfig } from '../../platform/bluetooth';
import { dispatch } from '../../store/access';
import { useSelect } from '../../store/hooks';
import { InputListItem } from '../../ui/InputListItem';
import { LabelValueRow } from '../../ui/LabelValueRow';
import { Shield } from '../../ui/Layer';
import { ScreenHeader } from '../../ui/ScreenHeader';
import { TALK_TOP } from '../../ui/talkButton';
import { DeviceList } from './DeviceList';
import { Discovery } from './Discovery';

type Properties = {
  /** The button that is to be learnt. */
  deviceDiscovery: string | null;
  onAddDevice: () => void;
  onClose: () => void;
  /**
   * Called when learning has succeeded or failed and when the window is dismissed; the window
   * stays until the caller clears `deviceDiscovery`.
   */
  onDiscovery: () => void;
  onSelectConfig: (config: PttButtonConfig) => void;
};

/** The buttons with which one can talk. */
export const PttButtonList = ({ deviceDiscovery, onAddDevice, onClose, onDiscovery, onSelectConfig }: Properties) => {
  const { t } = useTranslation();
  // Keyed by device address: pressing and deleting both look a button up by the address of its
  // row.
  const configs = useSelect((current) => current.pttButtons);
  const devices = Object.values(configs).map(({ NAME, DEVICE_ADDRESS }) => ({ name: NAME, address: DEVICE_ADDRESS }));

  const remove = (address: string) => {
    // A learnt button is kept in two places, with the Bluetooth side and in the store, so it has
    // to go from both. Left in the store, it would stay in this list.
    BluetoothManager.deleteDeviceConfiguration(address);
    dispatch(setPttButtons(without(configs, address)));
  };
  // The address is also the `key` of the discovery window: another address mounts a new window,
  // whose state begins at Unknown instead of showing how far the former one had come.
  return (
    <View style={styles.page}>
      <ScreenHeader label={t('settings:menu:pttButtons')} onPressBack={onClose} />
      <DeviceList
        devices={devices}
        onPress={({ address }) => onSelectConfig(configs[address])}
        action={{ text: t('pttButton:delete'), onPress: ({ address }) => remove(address) }}
        header={<LabelValueRow label={t('pttButton:devices')} />}
        footer={<InputListItem label={t('bluetooth:manageDevices')} onPress={onAddDevice} />}
        room={TALK_TOP.window}
      />
      <Shield />
      {deviceDiscovery && <Discovery key={deviceDiscovery} address={deviceDiscovery} onDiscovery={onDiscovery} />}
    </View>
  );
};

const styles = StyleSheet.create({ page: { flex: 1 } });
