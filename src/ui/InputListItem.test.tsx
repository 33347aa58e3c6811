/*
 * Presses settings rows on a rendered screen and checks what they then show and whether the store
 * holds a modal request.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { renderScreen } from '../../scripts/testing/render';
import { Events } from '../platform/events';
import { state } from '../store/access';
import { InputListItem } from './InputListItem';

test('a row shows what has been chosen for it, and nothing else', () => {
  const options = [
    { text: 'Kilometres', value: 'km' },
    { text: 'Miles', value: 'mi' },
  ];
  renderScreen(<InputListItem label="Units" value="km" inputType="select" options={options} onPress={() => {}} />);
  fireEvent.press(screen.getByText('Units'));
  fireEvent.press(screen.getByText('Miles'));
  // Choosing "Miles" closed the modal, and the row's `setValue` listener went with the request.
  // This later answer no longer concerns the row and must leave "mi" standing.
  Events.emit('setValue', { value: 'yd' });
  expect([screen.queryByText('mi'), screen.queryByText('Kilometres')]).toEqual([expect.anything(), null]);
});

test('without a kind of modal a press opens none', () => {
  const press = jest.fn();
  renderScreen(<InputListItem label="Log out" onPress={press} />);
  fireEvent.press(screen.getByText('Log out'));
  expect([press.mock.calls.length, state().modalMetadata]).toEqual([1, false]);
});
