/*
 * Runs the shared PttAdapter against simulated and silent services under fake timers. One listener
 * serves session and channel alike, so each list shows the reported states in their order.
 */
import { PttAdapter } from './adapter';
import { PttAdapterFactory } from './vendors';

const integration = (simulated?: boolean) => ({ id: 3, type: 'x', extra: { simulated } });
const connect = (simulated: boolean, enabled = true) => {
  const said: string[] = [];
  const listener = ({ state }: { state: string }) => said.push(state);
  // create passes over location, which is no supported type, and over the empty zello list, and so
  // takes the walkiefleet integration.
  const vendor = PttAdapterFactory.create({ location: [integration()], zello: [], walkiefleet: [integration(simulated)] })!;
  PttAdapter.init('ann', 'secret', vendor, { SESSION_EVENT: listener, CHANNEL_EVENT: listener }, enabled);
  return said;
};

beforeEach(() => jest.useFakeTimers());
afterEach(() => PttAdapter.terminate());

test('talks while the button is held', () => {
  const said = connect(true);
  PttAdapter.start();
  jest.runAllTimers();
  PttAdapter.stop();
  // The timers run before the release, so BROADCASTING comes after its 200 ms. The release reports
  // OPEN at once; the answer that it schedules never comes, since no timer runs afterwards.
  expect(said).toEqual(['CONNECTED', 'OPEN', 'STARTING', 'BROADCASTING', 'OPEN']);
});

test('a release before the channel is ours never ends in talking', () => {
  const said = connect(true);
  PttAdapter.start();
  PttAdapter.stop();
  jest.runAllTimers();
  expect(said).not.toContain('BROADCASTING');
});

test('nobody is heard where there is no such service, or where it is switched off', () => {
  const silent = connect(false);
  PttAdapter.start();
  // This second init replaces the silent service, and enabled is false, so the new one is never
  // opened.
  const off = connect(true, false);
  PttAdapter.start();
  jest.runAllTimers();
  expect([silent, off]).toEqual([[], []]);
});

test('after the log-out nothing is reported', () => {
  const said = connect(true);
  PttAdapter.start();
  void PttAdapter.terminate();
  jest.runAllTimers();
  expect(said).toEqual(['CONNECTED', 'OPEN', 'STARTING']);
});

test('without a supported integration there is no service', () => {
  expect(PttAdapterFactory.create(undefined)).toBeUndefined();
  expect(PttAdapterFactory.create({ zello: [] })).toBeUndefined();
});
