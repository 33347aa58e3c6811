/*
 * Checks that the player reports a film's size as it is seen, not as it lies in the file. The
 * mocks catch the sourceLoad listener and hand out a thumbnail of a chosen shape, so the test can
 * load a film by hand and compare what onLoad gets.
 */
import { act, render } from '@testing-library/react-native';

type Film = { duration: number; availableVideoTracks: { size: { width: number; height: number } }[] };
let load: (film: Film) => void;
let seen = { width: 0, height: 0 };
const player = { generateThumbnailsAsync: async () => [{ ...seen, release: () => {} }] };
// doMock is not hoisted, so these mocks must stand before the player is required below.
jest.doMock('expo', () => ({
  useEventListener: (_: object, name: string, listen: typeof load) => name === 'sourceLoad' && (load = listen),
}));
jest.doMock('expo-video', () => ({ useVideoPlayer: () => player, VideoView: 'VideoView' }));
const { Player } = jest.requireActual<typeof import('./player')>('./player');

const [across, upright] = [
  { width: 1920, height: 1080 },
  { width: 1080, height: 1920 },
];
test.each([
  ['of a phone held upright', across, { width: 56, height: 100 }, upright],
  ['of a phone held across', across, { width: 100, height: 56 }, across],
])('a film %s is as wide and high as it is seen', async (_, lying, picture, natural) => {
  seen = picture;
  const onLoad = jest.fn();
  const none = () => {};
  const others = { onPlaybackStateChange: none, onReadyForDisplay: none, onProgress: none, onError: none };
  render(<Player url="film.mp4" paused muted controls={false} onLoad={onLoad} {...others} />);
  // The size is told only after the thumbnail's promise has settled, which the awaited act allows
  // for.
  await act(async () => load({ duration: 7, availableVideoTracks: [{ size: lying }] }));
  expect(onLoad).toHaveBeenCalledWith({ duration: 7, naturalSize: natural });
});
