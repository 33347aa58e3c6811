/*
 * Renders the bars of the map and checks what a user would find on the screen and what the
 * callbacks receive. Data reaches the components in two ways: as props, and through the shared
 * store, which the tests fill by dispatching before or after rendering. Features put into the
 * store carry ids of their own, such as 'note' and 'gate', so the tests do not overwrite each
 * other's. Tests that replace the clock or the writing direction put it back at their end.
 */
import { act, fireEvent } from '@testing-library/react-native';
import { renderScreen } from '../../../scripts/testing/render';
import { setSystemOffset } from '../../net/xmpp/time';
import { addFeature, toggleStamping } from '../../data/drawings/slices';
import { Layer } from '../../data/drawings/layers';
import type { SelectedFeature } from '../../data/drawings/pageContract';
import * as notify from '../../data/services';
import * as direction from '../../platform/direction';
import { dispatch, state } from '../../store/access';
import { IconModal } from './IconModal';
import { LineStyle } from './LineStyle';
import { NotesModal } from './NotesModal';
import { SearchResults } from './SearchResults';
import { SelectionInfo } from './SelectionInfo';
import { SelectionModal, type SelectionModalProps } from './SelectionModal';

const jid = 'map@object.quelm.test';
/**
 * A full JID; the part after the slash names the device.
 */
const user = 'ann@quelm.test/hh';
/**
 * Makes a feature whose id is its type unless one is given. The coordinates are longitude first,
 * then latitude.
 */
const feature = (type: string, properties = {}, id = type): SelectedFeature => ({
  id,
  label: '',
  geometry: { type: 'Point', coordinates: [4.9, 52.4] },
  properties: { type, ...properties },
  layer: { id: '', type: Layer.Annotation, remote: false },
});
/**
 * The first two share the id 'rect' and differ only in their lock.
 */
const [rect, locked, ann] = [feature('rect'), feature('rect', { lock: true }), feature('resource', {}, user)];

const press = jest.fn();
/**
 * Each callback reports to the one press mock with its own name in front, so a single assertion
 * covers both who was called and with what.
 */
const callbacks = Object.fromEntries(
  ['onDelete', 'onViewResources', 'onViewProfile', 'onAnnotations', 'onColor', 'onLineStyle', 'onLock'].map((name) => [
    name,
    (...values: unknown[]) => void press(name, ...values),
  ]),
);
/**
 * canHide has no callback to go with it, so 'Hide' must be absent from each row below.
 */
const all = { canDelete: true, canColor: true, canSetLineStyle: true, canSetLineEndings: true, canLock: true, canHide: true };

// Flags in a row override those in all. With several things, color and line style go away although
// they are allowed, and the buttons for kinds come in. The last two rows of several show both
// directions of the lock button.
test.each<[string, SelectedFeature[], Partial<SelectionModalProps>, string[]]>([
  ['one drawing', [rect], {}, ['Delete Selection', 'Set Pen Color', 'Line Style', 'Lock Selection']],
  ['a locked one', [locked], { canDelete: false, canColor: false }, ['Unlock Selection']],
  ['several', [ann, rect, locked], {}, ['Delete Selection', 'Users', 'Annotations', 'Lock Selection']],
  ['somebody beside a locked one', [ann, locked], { canDelete: false }, ['Users', 'Annotations', 'Unlock Selection']],
  ['somebody', [ann], { canDelete: false, canColor: false, canSetLineStyle: false, canLock: false }, ['View Profile']],
])('what is offered for %s', (_, selection, flags, expected) => {
  const screen = renderScreen(
    <SelectionModal color="#f00" gridSize={4} textSize={1} selection={selection} {...callbacks} {...all} {...flags} />,
  );
  // Compares the complete list, so an extra button or another order fails as well. The label is
  // read under either name it may have as a prop.
  expect(screen.getAllByRole('button').map(({ props }) => props.accessibilityLabel ?? props['aria-label'])).toEqual(expected);
});

test('a profile is asked for by the user, not by the device', () => {
  // No flags are given, so the profile button is the only one and getByRole, which throws on more
  // than one match, finds it.
  const screen = renderScreen(<SelectionModal color="" gridSize={4} textSize={1} selection={[ann]} {...callbacks} />);
  fireEvent.press(screen.getByRole('button'));
  expect(press).toHaveBeenLastCalledWith('onViewProfile', 'ann@quelm.test');
});

test('a line style is told of at once and after every change; the close button first closes what is open', () => {
  // Replaced by a mock to count the vibrations without the real service.
  const vibrate = jest.spyOn(notify.ServiceRegistry.Notification, 'createVibration').mockReturnValue(undefined);
  const [onUpdate, onClose] = [jest.fn(), jest.fn()];
  const screen = renderScreen(<LineStyle visible title="Line" start={1} end={1} thickness={4} onUpdate={onUpdate} onClose={onClose} />);
  // The values are reported at mounting, before anything is pressed.
  expect(onUpdate.mock.calls).toEqual([[{ start: 1, end: 1, thickness: 4 }]]);
  fireEvent.press(screen.getByLabelText('End: None'));
  screen.getByText('Line: End');
  fireEvent.press(screen.getByLabelText('Arrow'));
  fireEvent.press(screen.getByLabelText('Arrow'));
  expect(vibrate).toHaveBeenCalledTimes(2);
  // The report at mounting and two more. The start and the thickness stay as they were, only the
  // end has gone from 1 to 2.
  expect(onUpdate).toHaveBeenCalledTimes(3);
  expect(onUpdate).toHaveBeenLastCalledWith({ start: 1, end: 2, thickness: 4 });
  // Goes back from the open part and must not reach onClose; only the next press does.
  fireEvent.press(screen.getByLabelText('Back'));
  expect(onClose).not.toHaveBeenCalled();
  fireEvent.press(screen.getByLabelText('Close'));
  expect(onClose).toHaveBeenCalled();
});

test('a thickness that is typed is what was typed, and never less than a line has', () => {
  // Makes ThicknessSlider show its number box, since a slider has no text to type into.
  jest.spyOn(direction, 'isRightToLeft').mockReturnValue(true);
  const onUpdate = jest.fn();
  const screen = renderScreen(<LineStyle visible title="Line" start={1} end={1} thickness={4} onUpdate={onUpdate} onClose={jest.fn()} />);
  fireEvent.press(screen.getByLabelText('Thickness: 4px'));
  const box = screen.getByLabelText('Thickness');
  const type = (text: string) => fireEvent.changeText(box, text);
  type('');
  // Types a 6 behind whatever the box holds after being emptied. Had the old 4 come back, this
  // would be '46'; the expected 6 proves that the box stayed empty.
  type(`${box.props.value}6`);
  expect(onUpdate).toHaveBeenLastCalledWith({ start: 1, end: 1, thickness: 6 });
  type('');
  // Leaving the box empty gives the least thickness, 1.
  fireEvent(box, 'blur');
  expect(onUpdate).toHaveBeenLastCalledWith({ start: 1, end: 1, thickness: 1 });
  jest.mocked(direction.isRightToLeft).mockRestore();
});

/**
 * Renders the panel with show set, as it draws nothing without it, and with the selection as loose
 * arguments.
 */
const strip = (tool: string, ...selection: SelectedFeature[]) =>
  renderScreen(<SelectionInfo show onClose={jest.fn()} onPanToSearchMarker={jest.fn()} tool={tool} selection={selection} />);

test('where somebody is, as far as the device has measured it', () => {
  // Stored under the full JID, the id the panel looks up. The values are strings, and two of them
  // are unknown in different ways, one empty and one null.
  const resource = { full_jid: user, lat: '52.370216', lon: '4.895168', bearing: '0', speed: '2.6', altitude: '', accuracy: null };
  dispatch({ type: 'BATCH_UPDATE_RESOURCES', resources: [{ id: user, resource }] });
  // Six significant digits are kept: 4.895168 becomes 4.89517. The speed of 2.6 is rounded to 3,
  // and a bearing of '0' is a real value and not a missing one.
  const texts = ['52.3702° N, 4.89517° E', '52.3702° N', '4.89517° E', '0°', '3m/s'];
  const screen = strip('navMenu', ann);
  for (const text of texts) screen.getByText(text);
  // One for the altitude and one for the accuracy.
  expect(screen.getAllByText('N/A')).toHaveLength(2);
});

test('how long ago a drawing was changed follows the time, by the clock of the server', () => {
  jest.useFakeTimers({ now: Date.parse('2027-01-01T12:00:00Z') });
  // The server is two hours ahead of the device. The change is stamped 14:00 by the server, so
  // measured with the device's noon it would lie in the future, not a few seconds back.
  setSystemOffset(performance.now(), Date.parse('2027-01-01T14:00:00Z'));
  const screen = strip('select', feature('rect', { modifiedBy: 'ann@quelm.test/hh', modifiedAt: '2027-01-01T14:00:00Z' }));
  screen.getByText(/a few seconds ago/);
  // Lets the timer of the line fire five times. It sets state, hence act.
  act(() => jest.advanceTimersByTime(5 * 60_000));
  screen.getByText(/5 minutes ago/);
  jest.useRealTimers();
});

/**
 * Half of the longest title: 9000 letters are cut to the first 250, an ellipsis and the last 250,
 * 501 in all.
 */
const HALF = 'x'.repeat(250);

// In the second row the empty Name wins over styleUrl, so the title is empty instead of falling
// through to '#a'.
test.each([
  ['the stored label', [feature('icon', { label: 'Old' }, 'hydrant')], 'Hydrant'],
  ['the first attribute that names it, even an empty one', [feature('x', { Name: '', styleUrl: '#a' })], ''],
  ['their number', [rect, ann], '2 selected items'],
  ['no more of a name without end than a line holds', [feature('text', { label: 'x'.repeat(9000) })], `${HALF}…${HALF}`],
])('the title of a selection: %s', (_, selection, title) => {
  // Runs for each row, but only the first selects this id; there the stored 'Hydrant' must win
  // over the 'Old' passed in.
  dispatch(addFeature({ jid, feature: feature('icon', { label: 'Hydrant' }, 'hydrant') }));
  // Without a title there is no heading either.
  expect(strip('select', ...selection).queryByRole('heading')?.props.children ?? '').toBe(title);
});

test('notes are edited in lines, and not at all once the drawing is locked', () => {
  // Stored with <br> between the lines, while the editor shows and takes real line breaks. Adding
  // it again under the same id replaces the lock.
  const note = (lock: boolean) =>
    dispatch(addFeature({ jid, feature: feature('icon', { label: 'A', notes: 'one<br>two', lock }, 'note') }));
  note(false);
  const onSave = jest.fn();
  // Only the id is passed, so label and notes must come from the store.
  const screen = renderScreen(<NotesModal selection={[{ id: 'note' }]} show onClose={jest.fn()} onSave={onSave} />);
  fireEvent.press(screen.getByText('Notes'));
  fireEvent.changeText(screen.getByDisplayValue('one\ntwo'), 'one\nthree');
  // Two buttons are called 'Confirm' while a field is open. The last one closes the field, and the
  // one that remains then saves.
  fireEvent.press(screen.getAllByLabelText('Confirm').at(-1)!);
  fireEvent.press(screen.getByLabelText('Confirm'));
  expect(onSave.mock.calls).toEqual([[{ label: 'A', notes: 'one<br>three' }]]);
  // Locks the drawing while the editor is still open. The press that follows must not save, so the
  // count stays at one.
  act(() => void note(true));
  fireEvent.press(screen.getByLabelText('Confirm'));
  expect(onSave).toHaveBeenCalledTimes(1);
});

test('what has been typed outlives a touch of the map, until it is cancelled', () => {
  dispatch(addFeature({ jid, feature: feature('icon', { label: 'Gate' }, 'gate') }));
  const editor = (show: boolean) => <NotesModal selection={[{ id: 'gate' }]} show={show} onClose={jest.fn()} onSave={jest.fn()} />;
  const screen = renderScreen(editor(true));
  // Hides and shows the same mounted component, so its typed text can survive; a new render would
  // start from the stored label.
  const reopen = () => [false, true].forEach((show) => screen.rerender(editor(show)));
  fireEvent.press(screen.getByText('Label'));
  fireEvent.changeText(screen.getByDisplayValue('Gate'), 'Gate, no water');
  fireEvent.press(screen.getAllByLabelText('Confirm').at(-1)!);
  reopen();
  screen.getByText('Gate, no water');
  // Cancelling throws the typed text away, so reopening shows the stored 'Gate' again.
  fireEvent.press(screen.getByLabelText('Cancel'));
  reopen();
  screen.getByText('Gate');
});

test('who leaves the icon tool puts the stamp down', () => {
  const screen = renderScreen(<IconModal onPlaceIcon={jest.fn()} />);
  act(() => void dispatch(toggleStamping()));
  // Checks the start first: the action is a toggle, and without this a stamp already up would go
  // down here and let the test pass for nothing.
  expect(state().whiteboards.isStamping).toBe(true);
  screen.unmount();
  expect(state().whiteboards.isStamping).toBe(false);
});

test('the map goes to the address in the middle, though that has come to rest before it is drawn as the chosen one', () => {
  const panTo = jest.fn();
  // The first result gets no longitude, as index 0 becomes undefined; the others get 1 and 2.
  const results = ['Harbour', 'Quay', 'Old Harbour'].map((label, index) => ({ label, lat: 52, lon: index || undefined }));
  const screen = renderScreen(<SearchResults searchResults={results} onPanToSearchMarker={panTo} />);
  // The test renderer measures nothing, so the width has to be reported by hand before scrolling
  // can be turned into a position.
  fireEvent(
    screen.root.find(({ props }: { props: { onLayout?: unknown } }) => props.onLayout),
    'layout',
    { nativeEvent: { layout: { width: 100 } } },
  );
  // Both events share one act, so the scroll comes to rest before the newly chosen result is
  // rendered. At a width of 100, the offset 70 puts 'Quay' in the middle.
  act(() => {
    fireEvent.scroll(screen.getByText('Quay'), { nativeEvent: { contentOffset: { x: 70 } } });
    fireEvent(screen.getByText('Quay'), 'momentumScrollEnd');
  });
  // 'Harbour' is reported first, without a position as it lacks a longitude. 'Quay' follows once,
  // with longitude before latitude.
  expect(panTo.mock.calls).toEqual([
    [undefined, 'Harbour', undefined],
    [[1, 52], 'Quay', undefined],
  ]);
});
