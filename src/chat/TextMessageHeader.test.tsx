import { act, screen } from '@testing-library/react-native';
import { renderScreen } from '../../scripts/testing/render';
import { i18n } from '../i18n';
import type { Row } from './rows';
import { TextMessageHeader } from './TextMessageHeader';

test('a chat that stays open over midnight shows yesterday’s messages as those of yesterday', () => {
  jest.useFakeTimers({ now: new Date(2027, 2, 5, 23, 59) });
  const message = { id: '1', delay: new Date(2027, 2, 5, 21, 7).toISOString() };
  const row = { message, from: 'Ann', fromJid: 'ann@h', to: 'Alpha', toJid: 'g1@group.h' } as Row;
  renderScreen(<TextMessageHeader row={row} filter={[]} showHidden={false} onNamePress={() => {}} t={i18n.t} />);
  expect(screen.getByText('21:07')).toBeTruthy();
  act(() => jest.advanceTimersByTime(60_000));
  expect(screen.getByText('05-Mar 21:07')).toBeTruthy();
  act(() => jest.advanceTimersByTime(24 * 3_600_000));
  expect(screen.getByText('05-Mar 21:07')).toBeTruthy();
});
