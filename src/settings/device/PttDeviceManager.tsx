/*
 * Leads from a small menu to the push-to-talk buttons and their tones, and joins the steps of
 * adding a button. The list asks for a scan, a device picked there is paired, and its address then
 * opens the discovery window over the list. The state for this lives here because the scan takes
 * the place of the list, which is unmounted meanwhile.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { andClose } from '../../data/view/menu';
import { showModal } from '../../data/view/slices';
import type { BluetoothDevice, PttButtonConfig } from '../../platform/bluetooth';
import { copyText } from '../../platform/clipboard';
import { CrashReporter } from '../../platform/crash';
import { dispatch } from '../../store/access';
import { InputListItem } from '../../ui/InputListItem';
import { Page } from '../Page';
import { BluetoothScan } from './BluetoothScan';
import { pair } from './pairing';
import { PttButtonList } from './PttButtonList';
import { ScreenPttTones } from './ScreenPttTones';

/** The buttons and the tones of push-to-talk. */
export const PttDeviceManager = ({ onPressBack }: { onPressBack: () => void }) => {
  const { t } = useTranslation();
  const [page, setPage] = useState<'home' | 'buttons' | 'tones'>('home');
  const [isScanning, setIsScanning] = useState(false);
  // The button to be learnt, or null. It is set after pairing or by the option to configure a
  // button again, and cleared once the discovery window is done.
  const [address, setAddress] = useState<string | null>(null);

  const add = async (device: BluetoothDevice) => {
    // A failed pairing leaves the scan open, so another device can be tried; `pair` has told the
    // person by itself where that was needed.
    if (!(await pair(device))) return;
    // Set together with the end of the scan, so the list comes back with the discovery window
    // already open.
    setAddress(device.address);
    setIsScanning(false);
  };
  // Both options are wrapped in `andClose`. The first reuses the discovery window for a known
  // button, the second copies the configuration as indented JSON.
  const showOptions = (config: PttButtonConfig) => {
    const options = [
      {
        text: t('ptt:discovery:reconfigure'),
        noIcon: true,
        onSelect: andClose(() => setAddress(config.DEVICE_ADDRESS)),
      },
      {
        text: t('common:actions:copyNoun', { noun: t('pttButton:configuration') }),
        noIcon: true,
        onSelect: andClose(() => copyText(JSON.stringify(config, null, 2)).catch(CrashReporter.report)),
      },
    ];
    dispatch(showModal({ type: 'select', label: config.NAME, options }));
  };

  // Has to be asked before `page`, which remains at 'buttons' during a scan. Thanks to that,
  // closing the scan leads back to the list and not to the menu.
  if (isScanning) return <BluetoothScan onClose={() => setIsScanning(false)} onSelectDevice={(device) => void add(device)} />;
  if (page === 'tones') return <ScreenPttTones onPressBack={() => setPage('home')} />;
  if (page === 'buttons')
    return (
      <PttButtonList
        deviceDiscovery={address}
        onAddDevice={() => setIsScanning(true)}
        onClose={() => setPage('home')}
        onDiscovery={() => setAddress(null)}
        onSelectConfig={showOptions}
      />
    );
  return (
    <Page label={t('settings:menu:ptt')} onPressBack={onPressBack}>
      <InputListItem
        label={t('settings:menu:pttButtons')}
        description={t('settings:menu:pttButtonDesc')}
        onPress={() => setPage('buttons')}
      />
      <InputListItem label={t('settings:menu:pttTones')} description={t('settings:menu:pttTonesDesc')} onPress={() => setPage('tones')} />
    </Page>
  );
};
