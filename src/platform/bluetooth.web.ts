/*
 * Offers the Bluetooth interface in a browser, where it reports Bluetooth as unsupported unless
 * the simulation is switched on. The simulated devices and their bonds live in memory until the
 * page is reloaded. One pair of key listeners, set up by `startSync`, serves two purposes: while a
 * discovery is open the key teaches the button, otherwise it talks, provided that some button has
 * been taught.
 */
import {
  BondState,
  ButtonDiscoveryState,
  createDiscovery,
  STATES,
  type Bluetooth,
  type BluetoothDevice,
  type Discovery,
} from './bluetoothTypes';
import { copyText } from './clipboard';

export * from './bluetoothTypes';

/** No page can look for devices. Who wants to try the screens sets this to "simulated": then there are three, and F9 is the button. */
const isSimulated = () => globalThis.localStorage?.getItem('bluetooth') === 'simulated';
const KEY = 'F9';

const device = (address: string, name: string | undefined, rssi: number, bond: number): BluetoothDevice => ({
  address,
  name,
  rssi,
  bond,
  type: 7,
  isSink: name === 'Headset',
  isSource: name === 'Headset',
});
let devices = [
  device('00:00:00:00:00:01', 'Talk button (F9)', -40, BondState.BOND_NONE),
  device('00:00:00:00:00:02', 'Headset', -60, BondState.BOND_BONDED),
  device('00:00:00:00:00:03', undefined, -90, BondState.BOND_NONE),
];
/**
 * Puts a changed copy in place of the device and keeps the order, on which `startScan` and the
 * learnt name rely. Resolves to false for an unknown address.
 */
const setBond = async (address: string, bond: number) => {
  devices = devices.map((one) => (one.address === address ? { ...one, bond } : one));
  return devices.some((one) => one.address === address);
};

/**
 * Addresses of the taught buttons. The key handler only asks whether there are any, not which.
 */
let taught = new Set<string>();
let discovery: (Discovery & { address: string }) | undefined;
let scan: ReturnType<typeof setTimeout> | undefined;
let unlisten = () => {};

export const BluetoothManager: typeof STATES & Bluetooth = {
  ...STATES,
  start: async (buttons) => {
    taught = new Set(Object.keys(buttons));
  },
  startSync: async (listener) => {
    // Without this a second call would leave the older listener in place, and each press would be
    // told twice.
    unlisten();
    const onKey = ({ key, type, repeat }: KeyboardEvent) => {
      // A key held down sends `keydown` again and again; only the first may count as a press. The
      // setting is read at each key, so a change needs no reload.
      if (key !== KEY || repeat || !isSimulated()) return;
      const isDown = type === 'keydown';
      // The press only reports `Down`; the release then delivers the configuration, so there is
      // something to confirm only after both.
      if (discovery && isDown) discovery.report(ButtonDiscoveryState.Down);
      else if (discovery) discovery.learn({ DEVICE_ADDRESS: discovery.address, NAME: devices[0].name!, KEY });
      else if (taught.size > 0) listener[isDown ? 'press' : 'release']();
    };
    globalThis.addEventListener?.('keydown', onKey);
    globalThis.addEventListener?.('keyup', onKey);
    unlisten = () => {
      globalThis.removeEventListener?.('keydown', onKey);
      globalThis.removeEventListener?.('keyup', onKey);
    };
  },
  enable: async () => isSimulated(),

  startScan: async (listener) => {
    if (!isSimulated()) return [STATES.STATE_BLUETOOTH_UNSUPPORTED];
    // The first device is held back from the answer and turns up half a second later, as if the
    // scan had found it. The others are returned at once, whether bonded or not.
    const [first, ...others] = devices;
    clearTimeout(scan);
    scan = setTimeout(() => {
      listener({ type: 'BLUETOOTH_SCAN_DEVICE', payload: first });
      listener({ type: 'BLUETOOTH_SCAN_END' });
    }, 500);
    return [STATES.STATE_BLUETOOTH_ON, others];
  },
  // This drops the pending end event as well as the device.
  stopScan: async () => clearTimeout(scan),
  pair: (address) => setBond(address, BondState.BOND_BONDED),
  unpair: (address) => setBond(address, BondState.BOND_NONE),

  startDetectDeviceConfiguration: (address, listener) => {
    // Rejects the outcome of a discovery that is still open before its place is taken.
    discovery?.stop();
    discovery = { ...createDiscovery(listener), address };
    discovery.report(ButtonDiscoveryState.Ready);
    return discovery.outcome;
  },
  confirmDetectDeviceConfiguration: () => {
    discovery?.confirm();
    // From here on the key talks again instead of teaching.
    discovery = undefined;
  },
  stopDetectDeviceConfiguration: () => {
    discovery?.stop();
    discovery = undefined;
  },
  copyDetectDeviceLog: () => void copyText(KEY),
  // The address is enough, since the key is the same for each button.
  updateDeviceConfiguration: (address) => void taught.add(address),
  deleteDeviceConfiguration: (address) => void taught.delete(address),
};
