/*
 * Answers the app's calls for Bluetooth from the state of the test's device. Listeners are kept in
 * one list for each kind of event, and changes of the device's state are passed on to theirs until
 * the run ends.
 */
import { createListeners } from '../../../../src/platform/subscription';
import type { App } from '../app';
import type { Methods } from '../reactBridge';

type Done = (...answer: unknown[]) => void;
type Listener = (event: unknown) => void;

/** Looks for the devices that the test has laid beside the phone. */
export const bluetooth = ({ device, ended }: App): Record<string, Methods> => {
  const found = createListeners<unknown>();
  const stopped = createListeners<unknown>();
  const states = createListeners<unknown>();
  // Shared by the events that never come: nothing is emitted here, yet adding a listener gives
  // back the same as for the others.
  const nothing = createListeners<unknown>();
  const watching = device.bluetooth.changes.add(() => states.emit({ state: device.bluetooth.state }));
  ended.add(() => watching.remove());
  return {
    BleManager: {
      start: (_options: object, done: Done) => done(),
      checkState: (done: Done) => {
        // Only this method marks that the app has asked; a scan leaves the mark alone.
        device.bluetooth.isAsked = true;
        done(device.bluetooth.state);
      },
      getBondedPeripherals: (done: Done) => done(null, []),
      scan: (_options: object, done: Done) => {
        // Whoever asks before it is on gets no answer.
        if (device.bluetooth.state !== 'on') return;
        // The callback comes first, then one event for each device, then the stop.
        done();
        // The name serves as the id too, so two devices of one name look the same to the app.
        for (const name of device.bluetooth.near) found.emit({ id: name, name, rssi: -60, advertising: {} });
        stopped.emit({ status: 10 });
      },
      stopScan: (done: Done) => done(),
      onDiscoverPeripheral: (listener: Listener) => found.add(listener),
      onStopScan: (listener: Listener) => stopped.add(listener),
      onDidUpdateState: (listener: Listener) => states.add(listener),
      onDidUpdateValueForCharacteristic: (listener: Listener) => nothing.add(listener),
      onDisconnectPeripheral: (listener: Listener) => nothing.add(listener),
    },
  };
};
