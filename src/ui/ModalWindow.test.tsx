/*
 * Presses the back key while windows open and close over a screen, and checks who answers. Each
 * handler writes its name into one shared list, so a single comparison at the end shows both who
 * was called and in what order.
 */
import { act, screen } from '@testing-library/react-native';
import { DeviceEventEmitter, Text } from 'react-native';
import { renderScreen } from '../../scripts/testing/render';
import { BackArrow } from './BackArrow';
import { ModalWindow } from './ModalWindow';

const pressBack = () => act(() => void DeviceEventEmitter.emit('hardwareBackPress'));

test('the back key belongs to the newest window, and there to its arrow', () => {
  const calls: string[] = [];
  const note = (name: string) => () => void calls.push(name);
  // The draw number goes into the names, so a handler left over from an earlier render would show
  // up in the list.
  const Screen = ({ lower = false, upper = false, draw = 1 }) => (
    <>
      <BackArrow onPress={note(`screen ${draw}`)} />
      <ModalWindow visible={lower} onRequestClose={note('lower window')}>
        <BackArrow onPress={note(`arrow ${draw}`)} />
      </ModalWindow>
      <ModalWindow visible={upper}>
        <Text>Only an answer closes this</Text>
      </ModalWindow>
    </>
  );
  const { rerender } = renderScreen(<Screen />);
  pressBack();
  rerender(<Screen lower />);
  // The window stays open and only its content changes: the next press must give `arrow 2`, not
  // `arrow 1`.
  rerender(<Screen lower draw={2} />);
  pressBack();
  rerender(<Screen lower upper draw={2} />);
  pressBack();
  expect(screen.getByText('Only an answer closes this')).toBeTruthy();
  rerender(<Screen draw={3} />);
  pressBack();
  // Four presses leave three entries, because the upper window has no `onRequestClose` and
  // swallows the third.
  expect(calls).toEqual(['screen 1', 'arrow 2', 'screen 3']);
});
