import { act, renderHook } from '@testing-library/react-native';
import { Provider } from 'react-redux';
import type { StoredMessage } from '../data/chat/slices';
import { readingOf } from '../data/news/messages';
import { setDefaultDept } from '../data/sets/workspace';
import { setAppForeGround } from '../data/view/slices';
import { AppStore } from '../root/store';
import { useTalkLevel } from '../ui/talkButton';
import { useUnread } from './useUnread';

const DEPT = 'd1@dept.h';

test('whoever has scrolled up hears of each message, also right after the chat has opened', () => {
  jest.useFakeTimers();
  const receive = (id: string) => {
    const message = { id, type: 'text', from: 'bob@h/hh.2', to: DEPT, body: id, delay: '' } as StoredMessage;
    AppStore.dispatch({ type: 'RECEIVE_MESSAGES', conversations: { [DEPT]: [message] }, unread: [DEPT] });
  };
  AppStore.dispatch(setDefaultDept(DEPT));
  AppStore.dispatch(setAppForeGround(true));
  receive('before it opened');
  const onNews = jest.fn();
  let isRead = true;
  const list = { current: { isAtEnd: () => isRead, isInView: () => false } };
  const reading = readingOf(AppStore.getState());
  renderHook(() => useUnread(list, reading, onNews), { wrapper: ({ children }) => <Provider store={AppStore}>{children}</Provider> });
  isRead = false;
  for (const [index, id] of ['one', 'two'].entries()) {
    act(() => receive(id));
    expect(onNews).toHaveBeenCalledTimes(index + 1);
  }
  expect(AppStore.getState().newMessages).toEqual({ [DEPT]: true });
  act(() => void jest.advanceTimersByTime(1000));
  expect(AppStore.getState().newMessages).toEqual({});
  act(() => receive('three'));
  expect(onNews).toHaveBeenCalledTimes(3);
  const file = renderHook(() => useTalkLevel());
  act(() => receive('while a file lies over the chat'));
  expect(onNews).toHaveBeenCalledTimes(3);
  expect(AppStore.getState().newMessages).toEqual({ [DEPT]: true });
  file.unmount();
  expect(onNews).toHaveBeenCalledTimes(4);
  expect(AppStore.getState().newMessages).toEqual({});
  jest.useRealTimers();
});
