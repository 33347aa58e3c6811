/*
 * Checks that the talk button pairs its start and stop callbacks, whatever happens to the channel
 * in between. The tests press and release the rendered button while the store changes the
 * channel's state, and compare the callbacks collected in order.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { renderScreen } from '../../scripts/testing/render';
import { CHANNEL_STATE, setChannelState } from '../data/pushToTalk/slice';
import { dispatch } from '../store/access';
import { FloatButton } from './FloatButton';

const open = () => {
  const said: string[] = [];
  dispatch(setChannelState(CHANNEL_STATE.OPEN));
  const { unmount } = renderScreen(<FloatButton onPressIn={() => said.push('start')} onPressOut={() => said.push('stop')} />);
  const button = screen.getByRole('button', { name: 'PTT' });
  const press = () => fireEvent(button, 'pressIn');
  const release = () => fireEvent(button, 'pressOut');
  return { said, press, release, unmount };
};
/**
 * Wrapped in act, so that the button has been redrawn with the new state before the next event
 * reaches it.
 */
const become = (state: keyof typeof CHANNEL_STATE) => act(() => void dispatch(setChannelState(CHANNEL_STATE[state])));

test('every start has one stop, though the channel is taken in between', () => {
  const { said, press, release } = open();
  press();
  become('STARTING');
  become('BROADCASTING');
  release();
  // A second release without a press must not add another stop.
  release();
  expect(said).toEqual(['start', 'stop']);
});

test('a button that goes while it is held closes the microphone', () => {
  const { said, press, unmount } = open();
  press();
  become('BROADCASTING');
  // No release event follows here, so the stop has to come from the unmounting itself.
  unmount();
  expect(said).toEqual(['start', 'stop']);
});

test('while somebody else talks it takes no press', () => {
  const { said, press, release } = open();
  become('BUSY');
  press();
  release();
  expect(said).toEqual([]);
});
