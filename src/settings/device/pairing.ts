import { flashMessage } from '../../core/flashMessage';
import { i18n } from '../../i18n';
import { BluetoothManager, BondState, type BluetoothDevice } from '../../platform/bluetooth';

/** What cannot be asked has not been done. */
const succeeds = (work: Promise<boolean>) => work.catch(() => false);

const say = (outcome: string, { name, address }: BluetoothDevice) =>
  flashMessage(i18n.t(`device:msg:${outcome}`, { device: name ?? address }));

/** Tells whether the device is paired; one that already was needs no words. */
export const pair = async (device: BluetoothDevice) => {
  const isPaired = await succeeds(BluetoothManager.pair(device.address));
  if (device.bond !== BondState.BOND_BONDED) say(isPaired ? 'pairSuccessful' : 'pairFail', device);
  return isPaired;
};

export const unpair = async (device: BluetoothDevice) =>
  say((await succeeds(BluetoothManager.unpair(device.address))) ? 'unpairSuccessful' : 'unpairFail', device);

export const enable = () => succeeds(BluetoothManager.enable());
