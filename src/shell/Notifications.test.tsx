/*
 * Fills the store by dispatch, renders Notifications and reads back the titles and button names it
 * shows. The store outlives a single test, so the tests before the last end with CLEAR_STATE, and
 * the next begins with an empty list.
 */
import { act, fireEvent, screen, within } from '@testing-library/react-native';
import { renderScreen } from '../../scripts/testing/render';
import { DownloadActions, DownloadState as State } from '../data/transfers/downloadService';
import type { Refused } from '../data/refused/slice';
import { UploadActions } from '../data/transfers/uploads';
import { dispatch } from '../store/access';
import { Notifications } from './Notifications';

const upload = (id: string, state: number) => void dispatch(UploadActions.update(id, `${id}.jpg`, '', 'image', state));
const download = (id: string, state: number, progress = 0) =>
  void dispatch(DownloadActions.add(id, { id, name: `${id}.pdf`, state, progress }));

/**
 * Only a message gets a receiver, so the other kinds are drawn without the "To:" line.
 */
const refused = (kind: Refused['kind'], canKeep: boolean) =>
  void dispatch({
    type: 'SET_REFUSED',
    refused: [{ id: 7, kind, text: 'Smoke', reason: 'The group is gone', to: kind === 'message' ? 'Dive Team' : undefined, canKeep }],
  });

/**
 * Card titles join kind and state with " - ", as in "upload - paused", which a file name such as
 * "a.jpg" does not match.
 */
const titles = () => screen.queryAllByText(/ - /).map(({ props }) => props.children);
/**
 * Icon buttons are known by their label, text buttons by the text within them, so the label is
 * asked for first.
 */
const buttons = () =>
  screen
    .queryAllByRole('button')
    .map((one) => one.props['aria-label'] ?? one.props.accessibilityLabel ?? within(one).getByText(/./).props.children);

// A row holds the expected title, the step that fills the store, and the buttons in the order they
// are drawn.
test.each<[string, () => void, string[]]>([
  ['upload - in progress', () => upload('a', State.IN_PROGRESS), ['Cancel', 'Pause']],
  ['upload - paused', () => upload('a', State.PAUSED), ['Cancel', 'Resume']],
  ['upload - error', () => upload('a', State.ERROR), ['Cancel', 'Resume']],
  ['upload - processing', () => upload('a', State.PROCESSING), ['Cancel']],
  ['download - in progress', () => download('a', State.IN_PROGRESS), ['Cancel']],
  ['download - processing', () => download('a', State.PROCESSING), []],
  ['Sitrep - error', () => refused('report', true), ['Remove', 'Keep in My Workspace', 'Retry']],
  ['message - error', () => refused('message', false), ['Remove', 'Copy to Clipboard', 'Retry']],
])('"%s" offers what can be done', (title, begin, offered) => {
  begin();
  renderScreen(<Notifications />);
  expect([titles(), buttons()]).toEqual([[title], offered]);
  // Clearing with the list still mounted also shows that it follows the store down to the empty
  // text.
  act(() => void dispatch({ type: 'CLEAR_STATE' }));
  expect(screen.getByText('No New Notifications')).toBeTruthy();
});

test('a refused message says for whom it was', () => {
  refused('message', false);
  renderScreen(<Notifications />);
  expect(screen.getByText('To: Dive Team')).toBeTruthy();
  act(() => void dispatch({ type: 'CLEAR_STATE' }));
});

test('a file whose name has no end holds up nobody who downloads it', () => {
  // Five characters 10,000 times make a name of 50,000; what is handed to the text must stay below
  // 1000.
  download('plan '.repeat(10_000), State.IN_PROGRESS);
  renderScreen(<Notifications />);
  expect(screen.getByText(/^plan /).props.children.length).toBeLessThan(1000);
  act(() => void dispatch({ type: 'CLEAR_STATE' }));
});

test('uploads come first, and a cancelled download goes', () => {
  download('plan', State.IN_PROGRESS, 37.9);
  upload('quay', State.IN_PROGRESS);
  renderScreen(<Notifications />);
  expect(titles()).toEqual(['upload - in progress', 'download - in progress']);
  // 37.9 is rounded down, not to the nearest, so 37 is told.
  expect(screen.getByRole('progressbar', { name: 'plan.pdf' })).toHaveProp('aria-valuenow', 37);
  // The upload's button is first, so index 1 is the download's, which cancels without asking.
  fireEvent.press(screen.getAllByRole('button', { name: 'Cancel' })[1]);
  expect(titles()).toEqual(['upload - in progress']);
});
