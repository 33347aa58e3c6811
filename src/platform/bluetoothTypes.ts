import type { AudioDevice } from './audioTypes';

/** `bond` tells whether it is paired with this phone. */
export type BluetoothDevice = Omit<AudioDevice, 'name'> & { name?: string; bond: number; rssi?: number };

/** How a push-to-talk button tells that it is pressed. Only the manager knows the further fields. */
export type PttButtonConfig = { DEVICE_ADDRESS: string; NAME: string; [field: string]: unknown };

export const BondState = { BOND_NONE: 0, BOND_BONDED: 2 } as const;
export const ScanAction = { BLUETOOTH_SCAN_DEVICE: 'BLUETOOTH_SCAN_DEVICE', BLUETOOTH_SCAN_END: 'BLUETOOTH_SCAN_END' } as const;
export enum ButtonDiscoveryState {
  Unknown,
  /** Waits for a press. */
  Ready,
  Down,
  /** Has seen a press and a release. */
  Discovered,
}

export const STATES = {
  STATE_BLUETOOTH_ON: 0,
  STATE_BLUETOOTH_BLOCKED: 1,
  STATE_BLUETOOTH_DISABLED: 2,
  STATE_BLUETOOTH_UNSUPPORTED: 3,
} as const;

type ScanEvent = { type: 'BLUETOOTH_SCAN_DEVICE'; payload: BluetoothDevice } | { type: 'BLUETOOTH_SCAN_END' };
type DiscoveryEvent = { payload: { state: ButtonDiscoveryState } };

export interface Bluetooth {
  /** Neither of these two fails, or nobody could log in. */
  start: (buttons: Record<string, PttButtonConfig>) => Promise<void>;
  startSync: (listener: TalkListener) => Promise<void>;
  enable: () => Promise<boolean>;
  /** A state other than "on" means that no scan runs. */
  startScan: (listener: (event: ScanEvent) => void) => Promise<[state: number, devices?: BluetoothDevice[]]>;
  stopScan: () => Promise<void>;
  pair: (address: string) => Promise<boolean>;
  unpair: (address: string) => Promise<boolean>;
  /** Learns how a button signals a press. Completes after `confirmDetectDeviceConfiguration`, and fails when it is stopped. */
  startDetectDeviceConfiguration: (address: string, listener: (event: DiscoveryEvent) => void) => Promise<PttButtonConfig>;
  confirmDetectDeviceConfiguration: () => void;
  stopDetectDeviceConfiguration: () => void;
  copyDetectDeviceLog: () => void;
  updateDeviceConfiguration: (address: string, config: PttButtonConfig) => void;
  deleteDeviceConfiguration: (address: string) => void;
}

/** What a taught button does. */
export type TalkListener = { press: () => void; release: () => void };

/** Follows one button from its first press until the person accepts it. `config` is what has been learnt by then. */
export const createDiscovery = (listener: (event: DiscoveryEvent) => void) => {
  let settle: { resolve: (config: PttButtonConfig) => void; reject: (reason: unknown) => void };
  const outcome = new Promise<PttButtonConfig>((resolve, reject) => (settle = { resolve, reject }));
  // It may be stopped before anybody waits for it.
  outcome.catch(() => undefined);
  let config: PttButtonConfig | undefined;
  return {
    outcome,
    report: (state: ButtonDiscoveryState) => listener({ payload: { state } }),
    learn: (learnt: PttButtonConfig) => {
      config = learnt;
      listener({ payload: { state: ButtonDiscoveryState.Discovered } });
    },
    confirm: () => config && settle.resolve(config),
    stop: (reason: unknown = 'stopped') => settle.reject(reason),
  };
};
export type Discovery = ReturnType<typeof createDiscovery>;
