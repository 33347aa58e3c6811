/*
 * Scans for Bluetooth devices and shows them in two lists, paired and available. `useScan` owns
 * the scan: devices arrive by event and in the answer of `startScan`, and both are merged into one
 * record by address. Its state decides what the footer offers: a new scan, a note that one is
 * running, or the reason why none is possible. Pairing is left to the parent through
 * `onSelectDevice`, while unpairing happens here and ends in `forget`.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ERROR } from '../../core/colors';
import { without } from '../../core/without';
import { BluetoothManager, BondState, type BluetoothDevice } from '../../platform/bluetooth';
import { CrashReporter } from '../../platform/crash';
import { openAppSettings } from '../../platform/permissions';
import { Buttons } from '../../ui/Buttons';
import { InputListItem } from '../../ui/InputListItem';
import { Shield } from '../../ui/Layer';
import { ScreenHeader } from '../../ui/ScreenHeader';
import { Touch } from '../../ui/Touch';
import { centeredRow, font, fontColor, textBaseSize } from '../../ui/styles';
import { useTalkSide } from '../../ui/talkButton';
import { DeviceList } from './DeviceList';
import { enable, unpair } from './pairing';

/**
 * 'pending' means that no scan is running and one can be started. The first three are refusals and
 * show as a banner.
 */
type ScanState = 'blocked' | 'disabled' | 'unsupported' | 'pending' | 'scanning';
type Devices = Record<string, BluetoothDevice>;

/**
 * Maps the answers that mean a refusal. Any other answer gives undefined, and the scan counts as
 * running.
 */
const REFUSALS: Record<number, ScanState | undefined> = {
  [BluetoothManager.STATE_BLUETOOTH_BLOCKED]: 'blocked',
  [BluetoothManager.STATE_BLUETOOTH_DISABLED]: 'disabled',
  [BluetoothManager.STATE_BLUETOOTH_UNSUPPORTED]: 'unsupported',
};

const isBonded = ({ bond }: BluetoothDevice) => bond === BondState.BOND_BONDED;

/** The strongest first, behind those that do not tell. */
export const rssiSort = ({ rssi: a = Infinity }: { rssi?: number }, { rssi: b = Infinity }: { rssi?: number }) => (a === b ? 0 : b - a);

const useScan = () => {
  // Starts as 'scanning' because the effect below begins a scan on mount.
  const [state, setState] = useState<ScanState>('scanning');
  const [devices, setDevices] = useState<Devices>({});
  const [run, setRun] = useState(0);

  useEffect(() => {
    // Belongs to one run of the effect. Events and answers that come in after the cleanup find it
    // false and leave the state alone, which may by then belong to a newer run.
    let isCurrent = true;
    const find = async () => {
      const [answer, found = []] = await BluetoothManager.startScan((event) => {
        if (!isCurrent) return;
        if (event.type === 'BLUETOOTH_SCAN_END') return setState('pending');
        const { payload } = event;
        // The address is the key, so a device reported again replaces its earlier entry and brings
        // its latest signal strength.
        setDevices((known) => ({ ...without(known, payload.address), [payload.address]: payload }));
      });
      if (!isCurrent) return;
      const refusal = REFUSALS[answer];
      // Events may have come in before this answer, so `found` is merged into what is known. The
      // state stays 'scanning' until the end event.
      if (refusal) setState(refusal);
      else setDevices((known) => ({ ...known, ...Object.fromEntries(found.map((device) => [device.address, device])) }));
    };
    find().catch((error) => {
      CrashReporter.report(error);
      if (isCurrent) setState('pending');
    });
    return () => {
      isCurrent = false;
      BluetoothManager.stopScan().catch(CrashReporter.report);
    };
  }, [run]);

  const scan = () => {
    setState('scanning');
    // The number itself has no meaning; changing it makes the effect clean up and run again.
    // Devices found earlier stay listed.
    setRun((count) => count + 1);
  };
  // A scan event may already have replaced the entry with one that is no longer bonded. That newer
  // entry is kept, so the device moves to the available list instead of vanishing.
  const forget = (address: string) => setDevices((known) => (known[address] && isBonded(known[address]) ? without(known, address) : known));
  return { state, devices: Object.values(devices), scan, forget };
};

const Footer = ({ state, onScan }: { state: ScanState; onScan: () => void }) => {
  const { t } = useTranslation();
  if (state === 'pending') return <InputListItem label={t('bluetooth:scan:scan')} onPress={onScan} />;
  if (state === 'scanning') return <InputListItem label={t('bluetooth:scan:scanning')} disabled />;
  // Being blocked is solved in the app's settings, being disabled by switching Bluetooth on, after
  // which a scan starts if that worked. For 'unsupported' there is nothing to press, so the banner
  // becomes an alert.
  const press = {
    blocked: () => void openAppSettings().catch(CrashReporter.report),
    disabled: () => void enable().then((isOn) => isOn && onScan()),
    unsupported: undefined,
  }[state];
  return (
    <Touch role={press ? 'button' : 'alert'} disabled={!press} onPress={press} style={styles.banner}>
      <Text style={styles.bannerText}>{t(`bluetooth:msg:${state}`)}</Text>
    </Touch>
  );
};

type Properties = { onClose: () => void; onSelectDevice: (device: BluetoothDevice) => void };

/** The devices that are paired, and those that are near. */
export const BluetoothScan = ({ onClose, onSelectDevice }: Properties) => {
  const { t } = useTranslation();
  const { state, devices, scan, forget } = useScan();
  const [hidesUnnamed, setHidesUnnamed] = useState(true);
  // `EDGE` is declared further down, which works because it is read only when the component
  // renders, after the module has loaded.
  const paddingEnd = EDGE + useTalkSide();
  // `filter` gives a new array, so sorting it leaves `devices` alone. With -40 and -70 the
  // comparison gives -30, so -40 comes first; a device without a strength counts as Infinity and
  // precedes both.
  const available = devices.filter((device) => !isBonded(device) && (!hidesUnnamed || device.name !== undefined)).sort(rssiSort);

  const action = {
    text: t('bluetooth:unpair'),
    // Forgetting waits for `unpair`, so the row stays in place if that is rejected.
    onPress: (device: BluetoothDevice) => void unpair(device).then(() => forget(device.address)),
  };
  return (
    <View style={styles.page}>
      <ScreenHeader label={t('bluetooth:devices')} onPressBack={onClose} />
      <View style={styles.section}>
        <Text role="heading" style={styles.title}>
          {t('bluetooth:scan:paired')}
        </Text>
      </View>
      <View style={styles.paired}>
        <DeviceList devices={devices.filter(isBonded)} onPress={onSelectDevice} action={action} />
      </View>
      <View style={[styles.section, { paddingEnd }]}>
        <Text role="heading" style={styles.title}>
          {t('bluetooth:scan:available')}
        </Text>
        <Buttons.Text
          title={t(hidesUnnamed ? 'bluetooth:scan:showAll' : 'bluetooth:scan:hideUnnamed')}
          onPress={() => setHidesUnnamed(!hidesUnnamed)}
        />
      </View>
      <View style={styles.available}>
        <DeviceList devices={available} onPress={onSelectDevice} />
      </View>
      <Footer state={state} onScan={scan} />
      <Shield />
    </View>
  );
};

const EDGE = 15;

const styles = StyleSheet.create({
  page: { flex: 1 },
  section: { ...centeredRow, justifyContent: 'space-between', minHeight: 48, paddingHorizontal: EDGE },
  title: { color: fontColor.HEADING, ...font.BOLD, fontSize: textBaseSize },
  paired: { maxHeight: '25%' },
  available: { flex: 1 },
  banner: { justifyContent: 'center', minHeight: 60, padding: 15, backgroundColor: ERROR },
  bannerText: { color: '#fff', ...font.BOLD, fontSize: textBaseSize, textAlign: 'center' },
});
