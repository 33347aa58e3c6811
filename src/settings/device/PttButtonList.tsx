import { useCallback, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { LocalDatabase } from '../../net/database';
import { BluetoothManager, type PttButtonConfig } from '../../platform/bluetooth';
import { CrashReporter } from '../../platform/crash';
import { InputListItem } from '../../ui/InputListItem';
import { LabelValueRow } from '../../ui/LabelValueRow';
import { ScreenHeader } from '../../ui/ScreenHeader';
import { TALK_TOP } from '../../ui/talkButton';
import { DeviceList } from './DeviceList';
import { Discovery } from './Discovery';

const buttons = () => LocalDatabase.getTable('pttButtons');

const useStoredButtons = () => {
  const [configs, setConfigs] = useState<Record<string, PttButtonConfig>>({});
  const load = useCallback(() => buttons().getDict().then(setConfigs, CrashReporter.report), []);
  useEffect(() => void load(), [load]);
  return { configs, load };
};

type Properties = {
  /** The button that is to be learnt. */
  deviceDiscovery: string | null;
  onAddDevice: () => void;
  onClose: () => void;
  onDiscovery: () => void;
  onSelectConfig: (config: PttButtonConfig) => void;
};

/** The buttons with which one can talk. */
export const PttButtonList = ({ deviceDiscovery, onAddDevice, onClose, onDiscovery, onSelectConfig }: Properties) => {
  const { t } = useTranslation();
  const { configs, load } = useStoredButtons();
  const devices = Object.values(configs).map(({ NAME, DEVICE_ADDRESS }) => ({ name: NAME, address: DEVICE_ADDRESS }));

  const remove = async (address: string) => {
    await buttons().delete(address);
    BluetoothManager.deleteDeviceConfiguration(address);
    await load();
  };
  const endDiscovery = () => {
    onDiscovery();
    void load();
  };
  return (
    <View style={styles.page}>
      <ScreenHeader label={t('settings:menu:pttButtons')} onPressBack={onClose} />
      <DeviceList
        devices={devices}
        onPress={({ address }) => onSelectConfig(configs[address])}
        action={{ text: t('pttButton:delete'), onPress: ({ address }) => void remove(address).catch(CrashReporter.report) }}
        header={<LabelValueRow label={t('pttButton:devices')} />}
        footer={<InputListItem label={t('bluetooth:manageDevices')} onPress={onAddDevice} />}
        room={TALK_TOP.window}
      />
      {deviceDiscovery && <Discovery key={deviceDiscovery} address={deviceDiscovery} onDiscovery={endDiscovery} />}
    </View>
  );
};

const styles = StyleSheet.create({ page: { flex: 1 } });
