/*
 * Checks the stopwatch and the audio device list of `Hooks`. Fake timers stand in for the clock,
 * and spies for the device service, so the tests decide when time passes and when devices appear.
 */
import { act, renderHook } from '@testing-library/react-native';
import { AudioDeviceManager, SyncAction, type AudioDevice, type AudioDeviceEvent } from '../platform/audioDevices';
import { Hooks } from './Hooks';

test('the stopwatch leaves out its pauses', () => {
  jest.useFakeTimers();
  const { result } = renderHook(() => Hooks.useTimer());
  const timer = () => result.current;
  // `act` lets React apply the state changes of the timers before the next expectation reads them.
  const wait = (seconds: number) => act(() => void jest.advanceTimersByTime(seconds * 1000));
  // A pause before the start must not disturb the count that follows.
  act(() => timer().pause());
  act(() => timer().start());
  wait(5);
  act(() => timer().pause());
  wait(10);
  expect(timer().seconds).toBe(5);
  act(() => timer().resume());
  // 5 seconds before the pause and 3720 after it make 3725, which is 1 hour, 2 minutes and 5
  // seconds.
  wait(3720);
  expect([timer().milliseconds, timer().formatted]).toEqual([3725_000, '01:02:05']);
  act(() => timer().stop());
  wait(1);
  expect(timer().formatted).toBe('00:00:00');
  jest.useRealTimers();
});

test('audio devices come and go, and are forgotten while nobody asks for them', () => {
  // Replaced by the listener that the hook passes to `startSync`, so that the test can send device
  // events itself.
  let tell = (_: AudioDeviceEvent) => {};
  jest.spyOn(AudioDeviceManager, 'startSync').mockImplementation(async (listener) => void (tell = listener));
  const stop = jest.spyOn(AudioDeviceManager, 'stopSync');
  const headset: AudioDevice = { name: 'Headset', type: 7, address: 'a1', isSink: true, isSource: true };
  const speaker: AudioDevice = { name: 'Speaker', type: 2, address: '', isSink: true, isSource: false };
  const { result, rerender } = renderHook(({ on }: { on: boolean }) => Hooks.useAudioDevices(on), { initialProps: { on: true } });

  act(() => tell({ type: SyncAction.AUDIO_DEVICES_ADDED, payload: [headset, speaker] }));
  act(() => tell({ type: SyncAction.AUDIO_DEVICES_REMOVED, payload: [headset] }));
  expect(result.current).toEqual({ '2::true:false': speaker });
  // Disabling runs the cleanup of the effect, which stops the sync once and empties the list.
  rerender({ on: false });
  expect([result.current, stop.mock.calls.length]).toEqual([{}, 1]);
});
