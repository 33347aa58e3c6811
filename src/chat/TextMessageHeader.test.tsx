/*
 * Checks that the header's time gains a date once the day has changed, whether a timer or the
 * app's return to the foreground brings this about.
 */
import { act, screen } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { renderScreen } from '../../scripts/testing/render';
import { i18n } from '../i18n';
import type { Row } from './rows';
import { TextMessageHeader } from './TextMessageHeader';

const wakeUp = () => {
  // Months count from zero, so this is 6 March at seven. Setting the clock fires no timers, which
  // is why the listeners are called by hand.
  jest.setSystemTime(new Date(2027, 2, 6, 7));
  for (const [, tell] of jest.mocked(AppState.addEventListener).mock.calls) tell('active');
};

test.each([
  ['stays open over midnight', () => jest.advanceTimersByTime(60_000)],
  ['is open on a phone that sleeps until the morning', wakeUp],
])('a chat that %s shows yesterday’s messages as those of yesterday', (_, night) => {
  // One minute before midnight; the 60,000 ms of the first case lead exactly to the next day.
  jest.useFakeTimers({ now: new Date(2027, 2, 5, 23, 59) });
  jest.spyOn(AppState, 'addEventListener').mockReturnValue({ remove: () => {} } as ReturnType<typeof AppState.addEventListener>);
  const message = { id: '1', delay: new Date(2027, 2, 5, 21, 7).toISOString() };
  const row = { message, from: 'Ann', fromJid: 'ann@h', to: 'Alpha', toJid: 'g1@group.h' } as Row;
  renderScreen(<TextMessageHeader row={row} filter={[]} showHidden={false} onNamePress={() => {}} t={i18n.t} />);
  expect(screen.getByText('21:07')).toBeTruthy();
  act(night);
  expect(screen.getByText('05-Mar 21:07')).toBeTruthy();
  // Another day on, the text must still name the 5th.
  act(() => jest.advanceTimersByTime(24 * 3_600_000));
  expect(screen.getByText('05-Mar 21:07')).toBeTruthy();
});
