/*
 * Checks how a refused start of the service is made up for, and how long its work lasts. The
 * background module is a pair of mocks, and AppState listeners are gathered in a list so that the
 * test can play the app's return itself. The steps share one ServiceManager, so their order
 * matters.
 */
import { AppState } from 'react-native';

let isSeen = true;
const service = { start: jest.fn(), stop: jest.fn() };
jest.doMock('./background', () => ({ Background: service }));
jest.doMock('expo-application', () => ({}));
jest.doMock('expo-sqlite/kv-store', () => ({}));

const listeners: ((state: 'active' | 'background') => void)[] = [];
jest.spyOn(AppState, 'addEventListener').mockImplementation((_, listener) => {
  listeners.push(listener as (typeof listeners)[number]);
  return { remove: () => {} } as ReturnType<typeof AppState.addEventListener>;
});
const { ServiceManager } = jest.requireActual<typeof import('./service')>('./service');

test('the service begins as soon as the system lets it, and timers run until somebody signs out', async () => {
  service.start.mockImplementation(() => {
    if (!isSeen) throw new Error('ForegroundServiceStartNotAllowedException');
  });
  isSeen = false;
  await ServiceManager.startService();
  isSeen = true;
  listeners.forEach((tell) => tell('active'));
  listeners.forEach((tell) => tell('active'));
  // One call was refused and one made up for it; the second 'active' finds nothing refused and
  // starts nothing.
  expect(service.start).toHaveBeenCalledTimes(2);

  let isOver = false;
  const work = ServiceManager.work().then(() => (isOver = true));
  await Promise.resolve();
  expect(isOver).toBe(false);
  ServiceManager.stopService(() => {});
  await work;
  expect(service.stop).toHaveBeenCalledTimes(1);

  // No work is pending here, so this stop must leave the count at 1.
  await ServiceManager.startService();
  ServiceManager.stopService(() => {});
  expect(service.stop).toHaveBeenCalledTimes(1);
  // The system begins with its part only now.
  await ServiceManager.work();
});
