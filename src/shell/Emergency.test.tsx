/*
 * Exercises both sides of an emergency: the button that has to be held to send a call, and the
 * alert by which a colleague responds to one. Both tests prepare the store through dispatch and
 * then press what is rendered. The toast is mocked, and in the first test a spy stands in for the
 * sending request.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Provider } from 'react-redux';
import { renderScreen } from '../../scripts/testing/render';
import { EmergencyAlertActions } from '../data/alerts/emergencyAlert';
import { requestOf } from '../data/chat/message';
import { ChatApi } from '../data/chat/requests';
import { setResource } from '../data/positions/slices';
import { addPendingAction } from '../data/sets/lifecycle';
import { setMe } from '../data/sets/workspace';
import { showToast } from '../platform/toast';
import { AppStore } from '../root/store';
import { dispatch, state } from '../store/access';
import { Emergency } from './Emergency';
import { EmergencyAlert } from './EmergencyAlert';

jest.mock('../platform/toast', () => ({ showToast: jest.fn() }));

test('only a press of two seconds calls for help, once', () => {
  jest.useFakeTimers({ now: Date.UTC(2026, 0, 2, 3, 4, 5, 678) });
  // A promise that never settles keeps the call under way, so the text that it is not sent yet is
  // still there to be found.
  const send = jest.spyOn(ChatApi, 'sendMessage').mockReturnValue(new Promise(() => {}));
  const onSent = jest.fn();
  dispatch(EmergencyAlertActions.enable());
  dispatch(setMe('ann@quelm.test'));
  dispatch(setResource('hh.1'));
  dispatch({ type: 'TOGGLE_ACTIVE_GROUP', jid: '7@group.quelm.test' });
  renderScreen(<Emergency isShown onSent={onSent} />);
  const button = screen.getByRole('button', { name: 'EMERGENCY' });
  const hold = (ms: number) => {
    fireEvent(button, 'pressIn');
    act(() => void jest.advanceTimersByTime(ms));
    fireEvent(button, 'pressOut');
  };
  // Together the two holds last 3800 ms, so this also shows that a release starts the count
  // afresh.
  hold(1900);
  hold(1900);
  expect([send.mock.calls.length, onSent.mock.calls.length]).toEqual([0, 0]);
  // More than twice the needed time, yet one call: the timer does not repeat while the finger
  // stays down.
  hold(4100);
  expect(onSent).toHaveBeenCalledTimes(1);
  expect(showToast).toHaveBeenCalledWith('Sending Emergency Alert');
  screen.getByText('Emergency Alert not sent yet');
  // The clock starts at 5.678 s. Two holds of 1.9 s and the 2 s until the timer fires make 11.478
  // s, hence the 11 in the delay; sending on release would give 13.
  expect(send.mock.calls.map(([message]) => requestOf(message))).toEqual([
    { body: '(~)EMERGENCY| Emergency Alert', delay: '2026-01-02T03:04:11Z', to: '7@group.quelm.test' },
  ]);
});

test('the response leads to the map, and takes away the warning of an unused group that covers it', () => {
  dispatch(EmergencyAlertActions.alert('7@group.quelm.test', 'bob@quelm.test/hh.2'));
  dispatch(addPendingAction('8@group.quelm.test'));
  // Not among the screens, which an alert covers.
  render(<EmergencyAlert />, { wrapper: ({ children }) => <Provider store={AppStore}>{children}</Provider> });
  fireEvent.press(screen.getByText('Respond'));
  expect(state()).toMatchObject({ route: '/command/maps', lifecycle: { pendingActions: [] } });
});
