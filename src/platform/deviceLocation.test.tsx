/*
 * Runs the location module against a small imitation of the phone, whose state the variables below
 * hold. `begin` asks for positions, `turn` moves the app in and out of sight, and `find` delivers
 * a position as the system would. The module is loaded once, so its state carries over from test
 * to test.
 */
import { AppState } from 'react-native';

type Task = (event: { data: object; error: null }) => Promise<void>;
let task: Task;
let isOn = false;
/**
 * True from the start, as if an earlier run of the app had left its task behind.
 */
let isRunning = true;
let pace = 0;
let hasService = false;
const isHeard = jest.fn();

/**
 * As the phone's positions are: the system keeps the task when the app ends, and says nothing when the user has switched them off. A
 * service begins, or ends, only while the app is seen.
 */
const location = {
  Accuracy: {},
  startLocationUpdatesAsync: async (_: string, options: { timeInterval: number; foregroundService?: object }) => {
    const isSeen = AppState.currentState === 'active';
    if (options.foregroundService && !isSeen) throw new Error('The application is in the background');
    isRunning = isOn;
    pace = options.timeInterval;
    // Out of sight a service that exists stays as it is, even when the options name none.
    if (isSeen) hasService = !!options.foregroundService;
  },
  stopLocationUpdatesAsync: async () => void (isRunning = false),
};
jest.doMock('expo-location', () => location);
jest.doMock('./background', () => ({ Background: { stopPositions: () => {} } }));
jest.doMock('expo-task-manager', () => ({ defineTask: (_: string, given: Task) => (task = given) }));
const change = jest.spyOn(AppState, 'addEventListener');
/**
 * Loaded only after the mocks and the spy: the module defines its task while loading, and `turn`
 * finds the listeners in the calls that the spy has recorded.
 */
const { DeviceLocationModule } = jest.requireActual<typeof import('./deviceLocation')>('./deviceLocation');

const find = () => (isRunning ? task({ data: { locations: [{ coords: { latitude: 53, longitude: 10 } }] }, error: null }) : undefined);
const begin = (interval: number) => new Promise<void>((begun) => DeviceLocationModule.startLocationTracking({ interval }, begun));
const turn = (state: 'active' | 'background') => {
  AppState.currentState = state;
  change.mock.calls.forEach(([, listener]) => listener(state));
};

test('positions come while somebody wants them, also when the phone finds them only later', async () => {
  DeviceLocationModule.addListener('deviceLocationReceived', isHeard);
  await find();
  // Nobody has asked for positions yet, so the task stops the updates and reports nothing.
  expect([isRunning, isHeard.mock.calls.length]).toEqual([false, 0]);

  await begin(5000);
  // The request came while positions were off, so none has arrived; that makes the module start
  // again once the app is seen.
  isOn = true;
  turn('active');
  await find();
  expect(isHeard).toHaveBeenCalledWith(expect.objectContaining({ lat: 53, lon: 10 }));
});

test('out of sight the pace of the positions changes too, and their service stays', async () => {
  isOn = true;
  turn('active');
  await begin(60_000);
  await find();
  turn('background');
  await begin(5000);
  await find();
  expect([pace, hasService]).toEqual([5000, true]);
  turn('active');
  // The start out of sight named no service, so being seen starts the updates again with one, at
  // the latest pace and not the first 60 seconds.
  expect([pace, hasService]).toEqual([5000, true]);
});

test('a service that was wanted out of sight begins when the app is seen', async () => {
  // Takes away the service left by the test before, so that only the return to sight can bring it
  // back.
  hasService = false;
  turn('background');
  await begin(5000);
  await find();
  turn('active');
  expect([pace, hasService]).toEqual([5000, true]);
});
