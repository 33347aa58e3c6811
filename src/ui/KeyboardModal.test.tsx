/*
 * Drives the modal from outside: a request is put into the store, the drawn buttons are pressed,
 * and the tests look at what the handlers, the store and a `setValue` listener received. That
 * listener is set up afresh for each test and collects into `answers`. A request that names it in
 * `listeners` also decides how long it lives, which is what `listens` finds out.
 */
import { act, fireEvent, screen, within } from '@testing-library/react-native';
import { renderScreen } from '../../scripts/testing/render';
import { clearState } from '../data/account/actions';
import type { ModalMetadata } from '../data/view/modalMetadata';
import { showModal } from '../data/view/slices';
import { Events } from '../platform/events';
import { dispatch, state } from '../store/access';
import { isNotEmpty } from './validators';

const ask = (metadata: ModalMetadata) => act(() => void dispatch(showModal(metadata)));
const press = (name: string | RegExp, role = 'button') => fireEvent.press(screen.getByRole(role as 'button', { name }));
const isOpen = () => !!state().modalMetadata;

let answers: unknown[];
let listener: string;
beforeEach(() => {
  answers = [];
  listener = Events.addListener('setValue', (answer) => answers.push(answer));
  // The screen has no content of its own: `renderScreen` brings the modal along, and the requests
  // fill it.
  renderScreen(<></>);
});
afterEach(() => Events.removeListener(listener));
/**
 * Sends a probe and takes it out of `answers` again. With one answer held, a live listener makes
 * it two, `splice(1)` removes the probe and the result is true; without a listener nothing is
 * removed and it is false.
 */
const listens = () => {
  const before = answers.length;
  Events.emit('setValue', 'still there');
  return answers.splice(before).length > 0;
};

test('a text is handed to its opener, and the listeners go', () => {
  const onSubmit = jest.fn(() => true);
  ask({ type: 'input', label: 'Name', value: 'Plan', validators: [isNotEmpty], listeners: [listener], onSubmit });
  fireEvent.changeText(screen.getByDisplayValue('Plan'), '');
  press('Confirm');
  expect(onSubmit).not.toHaveBeenCalled();
  fireEvent.changeText(screen.getByDisplayValue(''), 'Report');
  press('Confirm');
  expect([onSubmit.mock.calls, answers, isOpen(), listens()]).toEqual([[['Report']], ['Report'], false, false]);
});

// Only a truthy result closes the question. A promise is truthy, so it closes at once, although
// this one resolves to false. `answers` stays empty throughout, because a confirmation emits no
// `setValue`.
test.each([
  ['nothing', undefined, true],
  ['false', false, true],
  ['true', true, false],
  ['a promise', Promise.resolve(false), false],
])('after a handler that returns %s the question is open: %s', (_, result, open) => {
  ask({ type: 'confirm', label: 'Delete?', onSubmit: () => result });
  press('Confirm');
  expect([isOpen(), answers]).toEqual([open, []]);
  // Takes away the question that the first two rows leave open.
  act(() => void dispatch(clearState()));
});

test('a handler that asks the next question keeps it open, and the first answer does not reach it', () => {
  // It has the type and the starting value of the first request, so a typed "Report" that survived
  // the change would show in place of "Plan".
  const next: ModalMetadata = { type: 'input', label: 'New name', value: 'Plan' };
  ask({ type: 'input', label: 'Name', value: 'Plan', listeners: [listener], onSubmit: () => void dispatch(showModal(next)) });
  fireEvent.changeText(screen.getByDisplayValue('Plan'), 'Report');
  press('Confirm');
  expect([screen.queryByText('New name'), screen.queryByDisplayValue('Plan')]).not.toContain(null);
  expect(listens()).toBe(false);
  press('Cancel');
});

test('a request that names a listener again keeps it; a log-out takes it away', () => {
  ask({ type: 'confirm', listeners: [listener] });
  ask({ type: 'confirm', label: 'Sure?', listeners: [listener] });
  expect(listens()).toBe(true);
  act(() => void dispatch(clearState()));
  expect([screen.queryByText('Sure?'), listens()]).toEqual([null, false]);
});

test('the listeners of a request go with it even when nobody has seen it', () => {
  // Both requests fall into one `act`, so nothing is drawn between them. The first listener can
  // therefore not be removed by a component that unmounts; the change in the store has to do it.
  act(() => {
    dispatch(showModal({ type: 'input', listeners: [listener] }));
    dispatch(showModal({ type: 'confirm', label: 'Sure?' }));
  });
  expect(listens()).toBe(false);
  press('Cancel');
});

test('a list that follows another is shown whole', () => {
  const list = (label: string, onSelect?: () => boolean): ModalMetadata => {
    return { type: 'select', label, hasSearch: true, options: [{ text: `${label} 1`, value: 1, onSelect }] };
  };
  // The handler opens the second list and then returns false, which keeps the modal open for it.
  // The typed "dep" matches "Department 1" but not "Team 1", so a leftover search would hide the
  // new row.
  ask(list('Department', () => (dispatch(showModal(list('Team'))), false)));
  fireEvent.changeText(screen.getByPlaceholderText('Search'), 'dep');
  press('Department 1', 'checkbox');
  expect(screen.getByRole('checkbox', { name: 'Team 1', checked: false })).toBeTruthy();
  press('Close');
});

test('a list of switches stays open, and its close button saves', () => {
  const changed = jest.fn();
  const save = jest.fn();
  const row = (text: string, selected: boolean) => ({
    text,
    value: text,
    selected,
    multiLayerSelect: true,
    onSelect: () => void changed(text),
  });
  const elsewhere = { text: 'More', noIcon: true, preventBatchOnSelect: true, onSelect: () => false };
  ask({
    type: 'select',
    batchOnSelect: true,
    options: [row('Names', true), row('Speeds', false), elsewhere, false],
    handleRequestClose: save,
  });
  // This row does not count as a change, so the button is still called "Close"; once switches have
  // been pressed it is "Save".
  press('More');
  expect(screen.getByRole('button', { name: 'Close' })).toBeTruthy();
  press('Names', 'checkbox');
  press('Speeds', 'checkbox');
  press('Speeds', 'checkbox');
  // "Names" went from on to off, "Speeds" from off to on and back. Each press still reaches
  // `changed`, hence three calls below.
  expect(screen.queryAllByRole('checkbox', { checked: true })).toEqual([]);
  press('Save');
  expect([changed.mock.calls.flat(), save.mock.calls.length, answers, isOpen()]).toEqual([['Names', 'Speeds', 'Speeds'], 1, [], false]);
});

test('members are answered in the order in which they were picked', () => {
  // The last one is a member of the group but not among the known users, so four members give
  // three rows.
  const names = ['Bea', 'adam', 'Carl', 'unknown'];
  const jid = (name: string) => `${name}@quelm.test`;
  const known = names.slice(0, 3).map((alias) => [jid(alias), { jid: jid(alias), alias, username: alias }]);
  const resources = ['Bea online', 'adam available', 'Carl unavailable'].map((text) => {
    const [name, presence] = text.split(' ');
    return { id: `${jid(name)}/hh`, resource: { full_jid: `${jid(name)}/hh`, presence } };
  });
  act(() => {
    dispatch({ type: 'UPDATE_USERS', users: Object.fromEntries(known) } as never);
    dispatch({ type: 'UPDATE_AFFILIATIONS', sets: { 'a@group.quelm.test': names.map((name) => ({ member: jid(name) })) } } as never);
    dispatch({ type: 'BATCH_UPDATE_RESOURCES', resources } as never);
  });
  ask({ type: 'multiselect', source: 'affiliations', selector: 'a@group.quelm.test' });
  // Those with a phone at hand come first.
  expect(screen.getAllByRole('checkbox').map((row) => within(row).getAllByText(/./)[0].props.children)).toEqual(['Bea', 'Carl', 'adam']);
  // A second press takes a name out, and a third puts it at the end: Bea, Carl, adam becomes Carl,
  // adam and then Carl, adam, Bea. The order of the keys in the store carries this to the answer.
  for (const name of ['Bea', 'Carl', 'adam', 'Bea', 'Bea']) press(name, 'checkbox');
  expect(Object.keys(state().newGroupUsers ?? {})).toEqual(['Carl', 'adam', 'Bea'].map(jid));
  press('Confirm');
  expect(answers).toEqual([['Carl', 'adam', 'Bea'].map(jid)]);
});
