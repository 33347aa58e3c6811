import BleManager, { type Peripheral } from 'react-native-ble-manager';
import {
  BondState,
  ButtonDiscoveryState,
  createDiscovery,
  STATES,
  type Bluetooth,
  type BluetoothDevice,
  type Discovery,
  type PttButtonConfig,
  type TalkListener,
} from './bluetoothTypes';
import { copyText } from './clipboard';
import { CrashReporter } from './crash';
import { androidApiLevel, Permissions, requestPermissions } from './permissions';
import { settle } from './settle';
import type { Subscription } from './subscription';

export * from './bluetoothTypes';

/** Android numbers a headset so, as an audio device. */
const HEADSET = 7;
const SCAN_SECONDS = 15;

/** Before Android 12 a scan counted as a look at the position. */
const PERMISSIONS =
  androidApiLevel < 31
    ? [Permissions.ACCESS_COARSE_LOCATION, Permissions.ACCESS_FINE_LOCATION]
    : [Permissions.BLUETOOTH_SCAN, Permissions.BLUETOOTH_CONNECT];

const REFUSALS: Record<string, number> = {
  off: STATES.STATE_BLUETOOTH_DISABLED,
  turning_off: STATES.STATE_BLUETOOTH_DISABLED,
  unsupported: STATES.STATE_BLUETOOTH_UNSUPPORTED,
};

/** What a button says: on which of its channels, and the bytes. */
type Signal = { channel: string; value: string };
type LearntConfig = PttButtonConfig & { CHANNEL: string; DOWN: string; UP: string };

let buttons: Record<string, LearntConfig> = {};
let talk: TalkListener = { press: () => {}, release: () => {} };
/** The button that is held now. */
let held: string | undefined;
let discovery: (Discovery & { address: string; name: string; down?: Signal }) | undefined;
let log: string[] = [];
let scans: Subscription[] = [];

const succeeds = (work: Promise<unknown>) =>
  work.then(
    () => true,
    () => false,
  );

const toDevice = ({ id, name, rssi }: Peripheral, bond: number): BluetoothDevice => ({
  address: id,
  name: name ?? undefined,
  bond,
  type: HEADSET,
  isSink: false,
  isSource: false,
  // What is only paired, and not in reach, has no strength.
  rssi: rssi || undefined,
});

/** Connects to a button and has it report whatever it can. With `patiently` that may take until it is switched on. */
const listenTo = async (address: string, patiently: boolean) => {
  await BleManager.connect(address, { autoconnect: patiently });
  const { characteristics = [] } = await BleManager.retrieveServices(address);
  let isHeard = false;
  for (const { service, characteristic, properties } of characteristics) {
    if (!properties.Notify && !properties.Indicate) continue;
    // Some offer what they refuse then, and still tell of their presses.
    if (await succeeds(BleManager.startNotification(address, service, characteristic))) isHeard = true;
  }
  if (!isHeard) throw new Error('The button reports nothing');
};

const RETRY_MS = 5000;

/** A button that is out of reach comes back by itself. */
const follow = (address: string) => {
  if (!buttons[address]) return;
  listenTo(address, true).catch((error) => {
    CrashReporter.report(error);
    // A link that hears nothing is ended, and its end brings the next try.
    return succeeds(BleManager.disconnect(address));
  });
};

const letGo = (address: string) => {
  if (held !== address) return;
  held = undefined;
  talk.release();
};

const hear = (address: string, signal: Signal) => {
  if (discovery?.address === address) return learn(discovery, signal);
  const button = buttons[address];
  if (!button || button.CHANNEL !== signal.channel) return;
  if (signal.value === button.DOWN && held !== address) {
    held = address;
    talk.press();
  } else if (signal.value === button.UP) letGo(address);
};

/** The first thing that a button says is its press, the next other one on the same channel its release. */
const learn = (current: NonNullable<typeof discovery>, signal: Signal) => {
  log.push(`${new Date().toISOString()} ${signal.channel}: ${signal.value}`);
  const { address, name, down } = current;
  if (!down) {
    current.down = signal;
    current.report(ButtonDiscoveryState.Down);
  } else if (signal.channel === down.channel && signal.value !== down.value) {
    current.learn({ DEVICE_ADDRESS: address, NAME: name, CHANNEL: down.channel, DOWN: down.value, UP: signal.value });
  }
};

let starting: Promise<void> | undefined;
const open = () => {
  starting ??= begin();
  // What failed may work the next time.
  starting.catch(() => (starting = undefined));
  return starting;
};
const begin = () =>
  BleManager.start({ showAlert: false }).then(() => {
    // While Bluetooth is off no link can be begun, and none ends.
    BleManager.onDidUpdateState(({ state }) => void (state === 'on' && Object.keys(buttons).forEach(follow)));
    BleManager.onDidUpdateValueForCharacteristic(({ peripheral, service, characteristic, value }) =>
      hear(peripheral, { channel: `${service}/${characteristic}`.toLowerCase(), value: value.join(' ') }),
    );
    BleManager.onDisconnectPeripheral(({ peripheral }) => {
      letGo(peripheral);
      setTimeout(follow, RETRY_MS, peripheral);
    });
  });

const SWITCHING_MS = 10_000;

/** The state in which Bluetooth rests. Who begins to look for devices while it is being switched on never gets an answer. */
const restingState = async (): Promise<string> => {
  const state = await BleManager.checkState();
  if (state !== 'turning_on') return state;
  let watch: Subscription | undefined;
  const next = new Promise<string>((resolve) => {
    watch = BleManager.onDidUpdateState((event) => {
      if (event.state !== state) resolve(event.state);
    });
  });
  return settle(next, SWITCHING_MS).finally(() => watch?.remove());
};

const endScan = () => {
  for (const subscription of scans) subscription.remove();
  scans = [];
};

export const BluetoothManager: typeof STATES & Bluetooth = {
  ...STATES,
  start: async (stored) => {
    buttons = stored as typeof buttons;
    if (Object.keys(buttons).length === 0) return;
    if (await succeeds(open())) Object.keys(buttons).forEach(follow);
  },
  startSync: async (listener) => {
    talk = listener;
  },
  enable: () => succeeds(BleManager.enableBluetooth()),

  startScan: async (listener) => {
    const answers = Object.values(await requestPermissions(PERMISSIONS));
    if (answers.some((answer) => answer !== 'granted')) return [STATES.STATE_BLUETOOTH_BLOCKED];
    await open();
    const refusal = REFUSALS[await restingState()];
    if (refusal) return [refusal];
    const bonded = await BleManager.getBondedPeripherals();
    const bondOf = (id: string) => (bonded.some((one) => one.id === id) ? BondState.BOND_BONDED : BondState.BOND_NONE);
    endScan();
    scans = [
      BleManager.onDiscoverPeripheral((found) => listener({ type: 'BLUETOOTH_SCAN_DEVICE', payload: toDevice(found, bondOf(found.id)) })),
      BleManager.onStopScan(() => {
        endScan();
        listener({ type: 'BLUETOOTH_SCAN_END' });
      }),
    ];
    await BleManager.scan({ seconds: SCAN_SECONDS });
    return [STATES.STATE_BLUETOOTH_ON, bonded.map((one) => toDevice(one, BondState.BOND_BONDED))];
  },
  stopScan: async () => {
    if (scans.length === 0) return;
    endScan();
    await BleManager.stopScan();
  },
  pair: (address) => succeeds(BleManager.createBond(address)),
  unpair: (address) => succeeds(BleManager.removeBond(address)),

  startDetectDeviceConfiguration: async (address, listener) => {
    discovery?.stop();
    log = [];
    const current = { ...createDiscovery(listener), address, name: address };
    discovery = current;
    const prepare = async () => {
      await open();
      const known = await BleManager.getBondedPeripherals();
      current.name = known.find(({ id }) => id === address)?.name || address;
      await listenTo(address, false);
      if (discovery === current) current.report(ButtonDiscoveryState.Ready);
    };
    prepare().catch(current.stop);
    return current.outcome;
  },
  confirmDetectDeviceConfiguration: () => {
    discovery?.confirm();
    discovery = undefined;
  },
  stopDetectDeviceConfiguration: () => {
    discovery?.stop();
    discovery = undefined;
  },
  copyDetectDeviceLog: () => void copyText(log.join('\n')).catch(CrashReporter.report),
  updateDeviceConfiguration: (address, config) => {
    buttons = { ...buttons, [address]: config as LearntConfig };
    follow(address);
  },
  deleteDeviceConfiguration: (address) => {
    letGo(address);
    const { [address]: _, ...others } = buttons;
    buttons = others;
    BleManager.disconnect(address).catch(() => undefined);
  },
};
