import { act, screen } from '@testing-library/react-native';
import { renderScreen } from '../../scripts/testing/render';
import { connecting } from '../session/actions';
import { dispatch } from '../store/access';
import { StatusBar } from './StatusBar';

test('a failed log-in does not look as if it went on', () => {
  dispatch(connecting());
  renderScreen(<StatusBar onToggle={() => {}} />);
  expect(screen.getByRole('button', { name: 'Disconnected' })).toBeTruthy();
  act(() => void dispatch({ type: 'SET_ROUTE', route: '/loggingIn' }));
  expect(screen.getByRole('button', { name: 'Connecting' })).toBeTruthy();
});
