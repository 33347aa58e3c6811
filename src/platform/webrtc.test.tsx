/*
 * Follows a microphone and a camera track from getUserMedia to stopStream, with the native side
 * mocked. What counts is which kinds are reported to Background.record, and which tracks are
 * switched off and on when the app becomes active.
 */
import { AppState } from 'react-native';

const record = jest.fn();
const changes: [kind: string, enabled: boolean][] = [];
const createTrack = (kind: string) => ({
  kind,
  stop: () => {},
  // Stays true whatever is set, so the camera counts as enabled and the setter only notes the
  // order.
  get enabled() {
    return true;
  },
  set enabled(enabled: boolean) {
    changes.push([kind, enabled]);
  },
});
const tracks = [createTrack('audio'), createTrack('video')];
const stream = { getTracks: () => tracks, release: () => {} };

jest.doMock('./background', () => ({ Background: { record } }));
jest.doMock('./audioDevices', () => ({}));
jest.doMock('./crash', () => ({}));
jest.doMock('react-native-webrtc', () => ({ mediaDevices: { getUserMedia: async () => stream } }));

test('a broadcast goes on out of sight, and its camera is opened again on the return', async () => {
  let tell: (state: 'active') => void = () => {};
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_, listener) => {
    tell = listener as typeof tell;
    return { remove: () => {} } as ReturnType<typeof AppState.addEventListener>;
  });
  // Loaded only now, since the module adds its AppState listener while loading and the spy has to
  // catch it.
  const { getUserMedia, stopStream } = jest.requireActual<typeof import('./webrtc')>('./webrtc');
  const own = await getUserMedia({ audio: true, video: true });
  expect(record).toHaveBeenLastCalledWith(true, true);
  tell('active');
  expect(changes).toEqual([
    ['video', false],
    ['video', true],
  ]);
  stopStream(own);
  expect(record).toHaveBeenLastCalledWith(false, false);
});
