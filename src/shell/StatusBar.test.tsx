/*
 * Checks the strip mostly by its button name, since the whole strip is one button whose label
 * lists what it shows. The tests share one store; those that must not see what came before clear
 * it first.
 */
import { act, screen } from '@testing-library/react-native';
import { StyleSheet } from 'react-native';
import { renderScreen } from '../../scripts/testing/render';
import { EmergencyAlertActions } from '../data/alerts/emergencyAlert';
import { setMe } from '../data/sets/workspace';
import { connecting } from '../session/actions';
import { dispatch } from '../store/access';
import { StatusBar } from './StatusBar';

test('a failed log-in does not look as if it went on', () => {
  // The status stays the same through both checks. Only the route changes, and with it whether a
  // busy status is told as connecting.
  dispatch(connecting());
  renderScreen(<StatusBar onToggle={() => {}} />);
  expect(screen.getByRole('button', { name: 'Disconnected' })).toBeTruthy();
  act(() => void dispatch({ type: 'SET_ROUTE', route: '/loggingIn' }));
  expect(screen.getByRole('button', { name: 'Connecting' })).toBeTruthy();
});

// The first set is the user's own, the second a group that is not among the user's groups.
test.each([
  ['bob@quelm.test', true],
  ['7@group.quelm.test', false],
])('a call for help shows only where it can be put away: %s', (set, shows) => {
  dispatch({ type: 'CLEAR_STATE' });
  dispatch(setMe('bob@quelm.test'));
  dispatch(EmergencyAlertActions.alert(set, 'ann@quelm.test/hh.1'));
  dispatch(EmergencyAlertActions.alertResponse());
  renderScreen(<StatusBar onToggle={() => {}} />);
  // Number turns true into 1 and false into 0, the count of matching buttons.
  expect(screen.queryAllByRole('button', { name: /Emergency Alert/ })).toHaveLength(Number(shows));
});

test('what the server has refused is told as long as it waits in the control centre', () => {
  dispatch({ type: 'CLEAR_STATE' });
  renderScreen(<StatusBar onToggle={() => {}} />);
  const refused = [{ id: 7, kind: 'report' as const, text: 'Smoke', reason: 'The group is gone', canKeep: true }];
  // Counts matches instead of getting one, as getByRole would throw where none is expected.
  const told = () => screen.queryAllByRole('button', { name: /Failed to send/ }).length;
  act(() => void dispatch({ type: 'SET_REFUSED', refused }));
  expect(told()).toBe(1);
  act(() => void dispatch({ type: 'SET_REFUSED', refused: [] }));
  expect(told()).toBe(0);
});

test('a status without a colour of its own is seen on the dark strip', () => {
  dispatch(setMe('me@h'));
  // An empty colour, not a missing one, is the case here; it has to fall back as well.
  dispatch({ type: 'UPDATE_USERS', users: { 'me@h': { jid: 'me@h', type: 'user', status: { value: 'Off duty', color: '' } } } });
  renderScreen(<StatusBar onToggle={() => {}} />);
  expect(StyleSheet.flatten(screen.getByText('Off duty').props.style).color).toBe('#eeeeee');
});
