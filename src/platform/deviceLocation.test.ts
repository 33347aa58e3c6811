/*
 * Feeds made-up accuracies through a stubbed `navigator.geolocation` and checks which of them
 * reach the listener.
 */
import { DeviceLocationModule } from './deviceLocation';

test.each([
  ['leaves both open', null, null, [500], [500]],
  ['only says what is too rough', null, 100, [500, 80], [80]],
  ['only says what is good', 10, null, [500, 8], [8]],
])('positions in a browser when the department %s', (_, preferredAccuracy, worstAcceptableAccuracy, found, reported) => {
  // Holds the listener of the running watch. `clearWatch` puts an empty one in its place, so what
  // is found after a search has ended goes nowhere.
  let find = (_position: object) => {};
  const geolocation = { watchPosition: (listener: typeof find) => (find = listener), clearWatch: () => (find = () => {}) };
  Object.defineProperty(globalThis, 'navigator', { value: { geolocation }, configurable: true });
  const heard: number[] = [];
  const listener = DeviceLocationModule.addListener('deviceLocationReceived', ({ accuracy }) => void heard.push(accuracy));
  DeviceLocationModule.startLocationTracking({ interval: 5000, preferredAccuracy, worstAcceptableAccuracy }, () => {});
  // With 10 preferred, 500 is only remembered and 8 ends the search; with 100 as the worst, 500 is
  // dropped.
  for (const accuracy of found) find({ coords: { latitude: 53, longitude: 10, accuracy } });
  DeviceLocationModule.stopLocationTracking(() => {});
  listener.remove();
  Reflect.deleteProperty(globalThis, 'navigator');
  expect(heard).toEqual(reported);
});
