/*
 * Checks which permissions are asked for on different Android levels, and how the answers and the
 * pressed button lead to a result. The platform's functions are replaced by spies, so no real
 * dialog appears.
 */
import { Alert } from '../platform/alert';
import * as service from '../platform/permissions';
import { mediaPermissions, requestMediaPermission } from './mediaPermission';

const { READ_EXTERNAL_STORAGE, ACCESS_MEDIA_LOCATION } = service.Permissions;

test.each([
  [28, [READ_EXTERNAL_STORAGE]],
  [30, [READ_EXTERNAL_STORAGE, ACCESS_MEDIA_LOCATION]],
  [34, [ACCESS_MEDIA_LOCATION]],
])('Android %i asks for %j', (level, names) => expect(mediaPermissions(level)).toEqual(names));

// `asked` counts the system requests: none when the permission is already granted or blocked. Rows
// without `button` expect no alert.
test.each([
  { before: 'granted', answer: 'granted', asked: 0, result: 'granted' },
  { before: 'denied', answer: 'granted', asked: 1, result: 'granted' },
  { before: 'denied', answer: 'denied', asked: 1, button: 'No Thanks', result: 'denied' },
  { before: 'blocked', answer: 'blocked', asked: 0, button: 'Ok', result: 'settings' },
] as const)('what is $before and then $answer ends as $result', async ({ before, answer, asked, result, ...rest }) => {
  const statuses = (status: service.PermissionStatus) => async (names: string[]) => Object.fromEntries(names.map((name) => [name, status]));
  jest.spyOn(service, 'checkPermissions').mockImplementation(statuses(before));
  const request = jest.spyOn(service, 'requestPermissions').mockImplementation(statuses(answer));
  const settings = jest.spyOn(service, 'openAppSettings').mockResolvedValue();
  // Presses the row's button at once. An alert in a row without one finds nothing to press and
  // throws, which fails the test.
  const press = jest.spyOn(Alert, 'alert').mockImplementation((_, __, buttons) => {
    buttons!.find(({ text }) => 'button' in rest && text === rest.button)!.onPress!();
  });
  // The spies outlast a row, so calls counted earlier have to be cleared.
  [request, settings, press].forEach((mock) => mock.mockClear());

  expect(await requestMediaPermission()).toBe(result);
  expect([request.mock.calls.length, settings.mock.calls.length]).toEqual([asked, result === 'settings' ? 1 : 0]);
});
