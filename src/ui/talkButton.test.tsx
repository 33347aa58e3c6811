import { renderHook } from '@testing-library/react-native';
import { Dimensions } from 'react-native';
import { TALK_TOP, useRoomBelow } from './talkButton';

test.each([
  ['upright', 360, 640, TALK_TOP.tab],
  ['above a keyboard', 360, 340, 0],
  ['across', 640, 360, 0],
])('%s the last row of a list comes out from under the talk button, and stays in the list', (_, width, height, room) => {
  Dimensions.set({ window: { width, height, scale: 1, fontScale: 1 } });
  expect(renderHook(() => useRoomBelow()).result.current).toBe(room);
});
