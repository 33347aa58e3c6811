/*
 * Plays a permission question whose dialog never answers, and checks that the app's return to the
 * front settles it with what the system then says.
 */
import { AppState, PermissionsAndroid } from 'react-native';

jest.doMock('expo-application', () => ({}));
jest.doMock('expo-battery', () => ({}));
jest.doMock('expo-intent-launcher', () => ({}));
jest.doMock('expo-notifications', () => ({}));

const { Permissions, requestPermission } = jest.requireActual<typeof import('./permissions')>('./permissions');

test('a question that went with the screen is answered by what the app may do on its return', async () => {
  let tell: (state: 'active' | 'background') => void = () => {};
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_, listener) => {
    tell = listener as typeof tell;
    return { remove: () => {} } as ReturnType<typeof AppState.addEventListener>;
  });
  // This promise never settles, so the answer can come only from `check`.
  jest.spyOn(PermissionsAndroid, 'requestMultiple').mockReturnValue(new Promise(() => {}));
  jest.spyOn(PermissionsAndroid, 'check').mockResolvedValue(true);
  const answer = requestPermission(Permissions.CAMERA);
  // Nothing is awaited before this: `requestPermission` must have registered its listener by now,
  // or `tell` does nothing.
  tell('background');
  tell('active');
  expect(await answer).toBe('granted');
});
