import { act, render } from '@testing-library/react-native';
import { createRef, useImperativeHandle, type Ref } from 'react';
import { DeviceEventEmitter } from 'react-native';
import type { CameraHandle } from './cameraTypes';

const opened = jest.fn(async () => {});
let finish: (video: { uri: string }) => void;
type Handle = { resumePreview: () => Promise<void>; recordAsync: () => Promise<{ uri: string }> };
/** As the phone's camera is: a film has the turn that the phone had when the camera was opened last. */
const CameraView = ({ ref }: { ref: Ref<Handle> }) => {
  useImperativeHandle(ref, () => ({ resumePreview: opened, recordAsync: () => new Promise((resolve) => (finish = resolve)) }));
  return null;
};
jest.doMock('expo-camera', () => ({ CameraView }));
// Nothing is needed from this module here: the component never asks it, only the hook that looks
// for cameras does.
jest.doMock('expo-device', () => ({}));
const { Camera } = jest.requireActual<typeof import('./camera')>('./camera');
const { createDevice } = jest.requireActual<typeof import('./cameraTypes')>('./cameraTypes');

test('after a turn the camera is opened anew for films, but only once a film is over', async () => {
  const camera = createRef<CameraHandle>();
  render(<Camera ref={camera} device={createDevice('back', 8, true)} mode="video" />);
  const turn = () => act(async () => void DeviceEventEmitter.emit('namedOrientationDidChange', {}));
  await turn();
  expect(opened).toHaveBeenCalledTimes(1);

  const films: string[] = [];
  const on = {
    onRecordingStarted: () => {},
    onRecordingFinished: ({ path }: { path: string }) => films.push(path),
    onRecordingError: () => {},
  };
  act(() => camera.current!.startRecording({ torch: false, ...on }));
  await turn();
  // Still one: while a film runs the effect returns before it notes the turn, so the difference
  // remains and is made up for once the recording has ended.
  expect(opened).toHaveBeenCalledTimes(1);
  await act(async () => finish({ uri: 'film.mp4' }));
  expect([opened.mock.calls.length, films]).toEqual([2, ['film.mp4']]);
});
