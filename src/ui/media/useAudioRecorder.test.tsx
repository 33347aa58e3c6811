/*
 * Runs useAudioRecorder against a mocked microphone and closes its screen at two moments. Closed
 * before the start is answered, the recording is terminated and nothing is held; closed after it,
 * the recording is stopped and its clip held for the owner.
 */
import { act, renderHook } from '@testing-library/react-native';
import '../../i18n';
import { AudioRecorderModule, type AudioRecording } from '../../platform/audioRecorder';
import { bindStore, type State } from '../../store/access';
import { heldClips, useAudioRecorder } from './useAudioRecorder';

const clip = { uri: 'file:///caches/a.wav', name: 'a.wav', type: 'audio/wav', size: 1, isTempFile: true } as AudioRecording;
const me = { me: 'ann@localhost' } as State;

// The order of the cases matters: heldClips is shared by both, and the second leaves a clip that
// the first must not find.
test.each([
  { closes: 'while the system still asks for the microphone', pending: true, terminated: 1, kept: undefined },
  { closes: 'in the middle of a recording', pending: false, terminated: 0, kept: clip },
])('a screen that closes $closes lets the microphone go', async ({ pending, terminated, kept }) => {
  bindStore({ getState: () => me, dispatch: jest.fn() });
  let begin = () => {};
  const start = jest.spyOn(AudioRecorderModule, 'startRecording').mockReturnValue(new Promise((resolve) => (begin = resolve)));
  const stop = jest.spyOn(AudioRecorderModule, 'stopRecording').mockResolvedValue(clip);
  const terminate = jest.spyOn(AudioRecorderModule, 'terminate').mockResolvedValue();
  [start, stop, terminate].forEach((mock) => mock.mockClear());

  const { result, unmount } = renderHook(() => useAudioRecorder({ asksFirst: false }));
  // The second call comes while the first is still busy, so startRecording is counted once.
  const starting = Promise.all([result.current.start(), result.current.start()]);
  if (pending) unmount();
  begin();
  await act(() => starting);
  unmount();
  // The user's consent may come late, too.
  await act(() => result.current.start());
  expect([start.mock.calls.length, terminate.mock.calls.length, heldClips.find()]).toEqual([1, terminated, kept]);
});
