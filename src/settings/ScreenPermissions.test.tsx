/*
 * Checks which permissions are asked for at several Android levels, and what the camera switch
 * does for each state and answer. The permission service and the alert are replaced by mocks, so a
 * press runs through the real screen without touching the device.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { renderScreen } from '../../scripts/testing/render';
import { Alert } from '../platform/alert';
import * as service from '../platform/permissions';
import { orderFor, ScreenPermissions } from './ScreenPermissions';

// The three booleans follow the order of the array built in the test. Level 33 expects
// notifications and Bluetooth but no files, while level 30 expects files alone.
test.each([
  [33, true, false, true],
  [31, false, true, true],
  [30, false, true, false],
  [28, false, true, false],
])('Android %i asks about notifications: %s, files: %s, Bluetooth: %s', (level, ...asks) => {
  const order = orderFor(level);
  expect([order.includes('notifications'), order.includes('files'), order.includes('bluetooth')]).toEqual(asks);
});

// A granted permission leads to the warning without a request, a denied one to a request, and a
// blocked answer to a request followed by the offer to open the settings.
test.each([
  { before: 'granted', answer: 'granted', after: true, says: 'Removing permissions will close the Quelmira application' },
  { before: 'denied', answer: 'granted', after: true, says: undefined },
  { before: 'denied', answer: 'blocked', after: false, says: 'Would you like to go to device Settings to grant Camera permission?' },
] as const)('a switch that is $before asks, the answer is $answer', async ({ before, answer, after, says }) => {
  // Shared by both mocks: the request writes its answer here, and later checks read it, as they
  // would on a device.
  let status: service.PermissionStatus = before;
  jest.spyOn(service, 'checkPermission').mockImplementation(async () => status);
  const request = jest.spyOn(service, 'requestPermission').mockImplementation(async () => (status = answer));
  const settings = jest.spyOn(service, 'openAppSettings').mockResolvedValue();
  const alert = jest.spyOn(Alert, 'alert').mockImplementation(() => {});
  // Spying again on a method that is already mocked gives the same mock, so calls from an earlier
  // row would otherwise be counted here.
  request.mockClear();
  settings.mockClear();
  alert.mockClear();

  renderScreen(<ScreenPermissions onPressBack={() => {}} />);
  // A function and not a value, so that each expectation finds the switch as it is now rendered.
  const camera = () => screen.getByRole('switch', { name: 'Camera' });
  await waitFor(() => expect(camera()).toHaveProp('accessibilityState', expect.objectContaining({ checked: before === 'granted' })));
  fireEvent.press(camera());
  await waitFor(() => expect(says ? alert : request).toHaveBeenCalled());
  await waitFor(() => expect(camera()).toHaveProp('accessibilityState', expect.objectContaining({ checked: after })));
  expect([alert.mock.calls[0]?.[1], request.mock.calls.length]).toEqual([says, before === 'denied' ? 1 : 0]);
  // Presses the second button of the alert, which is expected to open the settings. In the row
  // without an alert the chain ends early, and no opening is expected.
  act(() => alert.mock.calls[0]?.[2]?.[1].onPress?.());
  expect(settings).toHaveBeenCalledTimes(says ? 1 : 0);
});
