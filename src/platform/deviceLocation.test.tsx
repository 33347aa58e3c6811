import { AppState } from 'react-native';

type Task = (event: { data: object; error: null }) => Promise<void>;
let task: Task;
let isOn = false;
let isRunning = true;
const isHeard = jest.fn();

/** As the phone's positions are: the system keeps the task when the app ends, and says nothing when the user has switched them off. */
const location = {
  Accuracy: {},
  startLocationUpdatesAsync: async () => void (isRunning = isOn),
  stopLocationUpdatesAsync: async () => void (isRunning = false),
};
jest.doMock('expo-location', () => location);
jest.doMock('./background', () => ({ Background: { stopPositions: () => {} } }));
jest.doMock('expo-task-manager', () => ({ defineTask: (_: string, given: Task) => (task = given) }));
const change = jest.spyOn(AppState, 'addEventListener');
const { DeviceLocationModule } = jest.requireActual<typeof import('./deviceLocation')>('./deviceLocation');

const find = () => (isRunning ? task({ data: { locations: [{ coords: { latitude: 53, longitude: 10 } }] }, error: null }) : undefined);
const open = () => change.mock.calls.forEach(([, listener]) => listener('active'));

test('positions come while somebody wants them, also when the phone finds them only later', async () => {
  DeviceLocationModule.addListener('deviceLocationReceived', isHeard);
  await find();
  expect([isRunning, isHeard.mock.calls.length]).toEqual([false, 0]);

  await new Promise<void>((begun) => DeviceLocationModule.startLocationTracking({ interval: 5000 }, begun));
  isOn = true;
  open();
  await find();
  expect(isHeard).toHaveBeenCalledWith(expect.objectContaining({ lat: 53, lon: 10 }));
});
