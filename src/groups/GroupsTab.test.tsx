/*
 * Checks the group list against the real store: how many rows a change redraws, where the list
 * starts and scrolls, and how long a question waits for its answer. The store is filled once and
 * shared, so what the first test changes is still there for the next. Rows are counted through a
 * spy on the icon function, and time is moved with fake timers.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { renderScreen } from '../../scripts/testing/render';
import { trackNewMessage } from '../data/chat/slices';
import { updateGroups } from '../data/sets/records';
import { setMe } from '../data/sets/workspace';
import * as choice from '../icons/choice';
import { showToast } from '../platform/toast';
import { AppStore } from '../root/store';
import { GroupsTab } from './GroupsTab';
import { SetQuestion } from './SetWindows';
import { createActiveRow } from './activeRow';
import { listEntries } from './list';

// Replaced so that the last test can read the message that would have been shown.
jest.mock('../platform/toast', () => ({ showToast: jest.fn() }));

const { dispatch } = AppStore;
/**
 * Far more sets than the list draws at first, so most rows stay undrawn.
 */
const COUNT = 300;
const jidOf = (number: number) => `g${number}@group.h`;

beforeAll(() => {
  const numbers = Array.from({ length: COUNT }, (_, number) => number);
  const fields = (number: number) => ({ jid: jidOf(number), type: 'group' as const, name: `Team ${number}`, active: true });
  dispatch(setMe('me@h'));
  dispatch({ type: 'UPDATE_USERS', users: { 'me@h': { jid: 'me@h', type: 'user' } } });
  dispatch(updateGroups(Object.fromEntries(numbers.map((number) => [jidOf(number), fields(number)]))));
  // Gives each group an entry with no rights in it.
  dispatch({ type: 'BUILD_PERMISSIONS', permissions: Object.fromEntries(numbers.map((number) => [jidOf(number), {}])) });
  // Makes my own workspace the active set. If the active set stood further down, the tab would
  // show a spinner until it had been laid out.
  dispatch({ type: 'TOGGLE_ACTIVE_GROUP', jid: 'me@h' });
});

test('a pushed change draws one row again', () => {
  renderScreen(<GroupsTab />);
  // Installed after the first render, so the initial drawing is not counted. A row calls
  // objectIcon once per render, which makes the calls a list of redrawn rows.
  const drawn = jest.spyOn(choice, 'objectIcon');
  const rowsDrawnBy = (change: () => unknown) => {
    drawn.mockClear();
    act(() => void change());
    return drawn.mock.calls.map(([set]) => (set as { name?: string }).name);
  };
  expect(rowsDrawnBy(() => dispatch(updateGroups({ [jidOf(4)]: { mode: 'tactical' } })))).toEqual(['Team 4']);
  expect(rowsDrawnBy(() => dispatch(trackNewMessage(jidOf(3))))).toEqual(['Team 3']);
  // A user who has nothing to do with the visible rows must not redraw any of them.
  expect(rowsDrawnBy(() => dispatch({ type: 'UPDATE_USERS', users: { 'ann@h': { jid: 'ann@h' } } }))).toEqual([]);
  expect(screen.getByRole('button', { name: 'Team 4, Tactical' })).toBeTruthy();
});

test('the list opens with a full page, and a search with its first find', () => {
  // Comes before createActiveRow, so that timers set from there on are under the control of
  // runAllTimers.
  jest.useFakeTimers();
  const { setList, onScroll, measure, update } = createActiveRow();
  const entries = listEntries(AppStore.getState());
  const last = entries.at(-1)!.set.jid;
  // With the last set active and a height of 600, the measured start should lie eight rows from
  // the end: 8 × 60 = 480, which leaves 120 free.
  update(entries, last, { groupFilterText: '', filterOnJid: null });
  // Eight rows, and the room for the talk button.
  expect(entries.length - measure(600, last)).toBe(8);

  const scrollToOffset = jest.fn();
  // The stub has the one method that this test expects to be called, hence the cast.
  setList({ scrollToOffset } as unknown as Parameters<typeof setList>[0]);
  // The active set is the last of all, so it is not among these 20 rows: the search has filtered
  // it out.
  update(entries.slice(0, 20), last, { groupFilterText: 'Team', filterOnJid: null });
  // The list has become shorter, and tells where that leaves it.
  onScroll({ nativeEvent: { contentOffset: { y: 760 } } } as Parameters<typeof onScroll>[0]);
  // Exactly one jump to the top is expected, without animation, although the list has just
  // reported an offset of 760.
  jest.runAllTimers();
  expect(scrollToOffset.mock.calls).toEqual([[{ offset: 0, animated: false }]]);
});

test('a question does not wait for ever for a dead connection', () => {
  jest.useFakeTimers();
  const onClose = jest.fn();
  // This promise never settles, so nothing but the time limit can close the question.
  const question = { jid: jidOf(1), prompt: 'Delete Team 1?', onSubmit: () => new Promise(() => {}) };
  renderScreen(<SetQuestion question={question} onClose={onClose} />);
  fireEvent.press(screen.getByRole('button', { name: 'Confirm' }));
  // One second short of the limit: 29,000 and then 1,000 milliseconds add up to the 30 seconds
  // after which the question gives up.
  act(() => jest.advanceTimersByTime(29_000));
  expect(onClose).not.toHaveBeenCalled();
  act(() => jest.advanceTimersByTime(1000));
  expect(onClose).toHaveBeenCalledTimes(1);
  expect(showToast).toHaveBeenCalledWith('Unable to reach the server. Check your connection and try again.');
});
