/**
 * Steps the real alarm through starts and stops, and after each step reads how many fake players
 * are in the shared set.
 */
const sounding = new Set<object>();
/** As the phone's players are: one that is only removed sounds on. */
const createAudioPlayer = () => {
  const player = { play: () => sounding.add(player), pause: () => sounding.delete(player), remove: () => {}, release: () => {} };
  return player;
};
// Unlike jest.mock this is not hoisted, so it must run before the module is loaded below.
jest.doMock('expo-audio', () => ({ createAudioPlayer, setAudioModeAsync: async () => {} }));
const { alarm } = jest.requireActual<typeof import('./alarm')>('./alarm');

test('the alarm sounds once however often it is started, and is silent as soon as it is stopped', () => {
  const heard = [alarm.start, alarm.start, alarm.stop, alarm.start, alarm.stop].map((step) => {
    step(false);
    return sounding.size;
  });
  expect(heard).toEqual([1, 1, 0, 1, 0]);
});
