/*
 * Checks with fake timers that SelectRecipient reports one choice for each showing, and none if it
 * is hidden during the pause.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { renderScreen } from '../../scripts/testing/render';
import { setMe } from '../data/sets/workspace';
import { AppStore } from '../root/store';
import { SelectRecipient } from './SelectRecipient';

test('a double tap chooses once, and closing at once drops the choice', () => {
  AppStore.dispatch(setMe('me@h'));
  AppStore.dispatch({ type: 'UPDATE_USERS', users: { 'me@h': { jid: 'me@h', type: 'user' } } });
  // The timers must be faked before the first tap, or the pause would run in real time.
  jest.useFakeTimers();
  const onSelect = jest.fn();
  const Screen = ({ visible = true }) => (
    <SelectRecipient visible={visible} title="Plan" users={false} onSelect={onSelect} onRequestClose={() => {}} />
  );
  const { rerender } = renderScreen(<Screen />);
  const tap = () => fireEvent.press(screen.getByText('My Workspace'));
  const wait = () => act(() => void jest.advanceTimersByTime(1000));
  tap();
  tap();
  wait();
  // The second tap fell within the pause of the first and was ignored.
  expect(onSelect.mock.calls).toEqual([['me@h']]);

  // Hiding resets the first choice; without it the next tap would be ignored anyway and prove
  // nothing.
  rerender(<Screen visible={false} />);
  wait();
  rerender(<Screen />);
  tap();
  rerender(<Screen visible={false} />);
  wait();
  expect(onSelect).toHaveBeenCalledTimes(1);
  jest.useRealTimers();
});
