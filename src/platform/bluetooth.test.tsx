/**
 * Drives the real Bluetooth manager against a fake of the BLE library. The fake keeps the last
 * callback for each event name, so the test can play the phone's events itself, and it notes each
 * successful connection in `links`.
 */
const listeners: Record<string, (event: object) => void> = {};
const listener = (name: string) => (listen: (event: object) => void) => {
  listeners[name] = listen;
  return { remove: () => {} };
};
let isOn = true;
const links: string[] = [];

/** As the phone's Bluetooth is: while it is off nothing can be connected, and it forgets what has been. */
const BleManager = {
  start: async () => {},
  connect: async (address: string) => {
    if (!isOn) throw new Error('Connection failed to start');
    links.push(address);
  },
  disconnect: async () => {},
  retrieveServices: async () => ({
    characteristics: [
      { service: '1801', characteristic: '2a05', properties: { Indicate: 'Indicate' } },
      { service: 'FFE0', characteristic: 'FFE1', properties: { Notify: 'Notify' } },
    ],
  }),
  startNotification: async (_: string, service: string) => {
    // One refused subscription must not keep the button's other characteristic from being heard.
    if (service === '1801') throw new Error('It may not be read');
  },
  onDidUpdateState: listener('state'),
  onDidUpdateValueForCharacteristic: listener('value'),
  onDisconnectPeripheral: listener('gone'),
};
// `doMock` isn't hoisted, so it can use the object above, but it has to run before the manager is
// loaded on the next line.
jest.doMock('react-native-ble-manager', () => ({ __esModule: true, default: BleManager }));
const { BluetoothManager } = jest.requireActual<typeof import('./bluetooth')>('./bluetooth');

// Nothing advances the fake clock, so the manager's retry after a lost link never fires here.
// `setImmediate` stays real, for `settled` waits on it while pending promises run.
jest.useFakeTimers({ doNotFake: ['setImmediate'] });
const settled = () => new Promise((resolve) => setImmediate(resolve));

test('a talk button works, and works again after Bluetooth was off', async () => {
  const heard: string[] = [];
  await BluetoothManager.startSync({ press: () => heard.push('press'), release: () => heard.push('release') });
  await BluetoothManager.start({ AA: { DEVICE_ADDRESS: 'AA', NAME: 'Button', CHANNEL: 'ffe0/ffe1', DOWN: '1', UP: '0' } });
  await settled();
  const say = (value: number) => listeners.value({ peripheral: 'AA', service: 'ffe0', characteristic: 'ffe1', value: [value] });
  say(1);
  isOn = false;
  // The button is still held at this point; losing the link has to bring the release.
  listeners.gone({ peripheral: 'AA' });
  expect([links, heard]).toEqual([['AA'], ['press', 'release']]);
  isOn = true;
  listeners.state({ state: 'on' });
  await settled();
  say(1);
  // The second link can only come from the state event. The third thing heard is the new press,
  // after press and release.
  expect([links.length, heard.length]).toEqual([2, 3]);
});
