/*
 * Plays through conversations with a clock set by hand, to check which messages the chat shows and
 * which are late. `receive` and `look` move the server time before they dispatch, so the order of
 * calls in a test is its course of time. A reading from readingOf stands for one opening of the
 * chat: `shown` uses the stored one until a test replaces it.
 */
import { unsyncState } from '../account/sessionActions';
import { setSystemOffset } from '../../net/xmpp/time';
import { AppStore } from '../../root/store';
import { notifyMessage } from '../chat/actions';
import { filteredChat } from '../chat/selectors';
import { clearNewMessages } from '../chat/slices';
import { storeHistories } from '../sets/organisation';
import { updateGroups } from '../sets/records';
import { setDefaultDept, setMe, updateGroupFilters } from '../sets/workspace';
import { lateMessages } from './late';
import { readingOf } from './messages';

const { dispatch, getState } = AppStore;
const [TEAM, DEPT] = ['g1@group.h', 'd1@agency.h'];
const at = (time: string) => `2027-01-01T${time}:00Z`;

beforeEach(() => {
  dispatch({ type: 'CLEAR_STATE' });
  dispatch(setMe('me@h'));
  dispatch(setDefaultDept(DEPT));
  dispatch(updateGroups({ [TEAM]: { jid: TEAM, created: at('09:00') } }));
  dispatch({ type: 'TOGGLE_ACTIVE_GROUP', jid: TEAM });
  dispatch(updateGroupFilters(TEAM, [TEAM]));
});
// The clock is not part of the store, so CLEAR_STATE does not put it back.
afterAll(() => setSystemOffset(performance.now(), Date.now()));

/** By somebody else, or by me, with the time at which it was written and that at which it comes. */
const receive = (id: string, to: string, written: string, comes = written, from = 'bob@h/hh.2') => {
  // Has to come before the dispatch, so that the message arrives at `comes`, which may be long
  // after it was written.
  setSystemOffset(performance.now(), Date.parse(at(comes)));
  dispatch(notifyMessage({ id, type: 'text', to, from, body: id, delay: at(written) }));
};
const look = (time: string) => {
  setSystemOffset(performance.now(), Date.parse(at(time)));
  dispatch(clearNewMessages([TEAM, DEPT]));
};
const shown = () => filteredChat(getState(), reading).map(({ id }) => id);
let reading = readingOf(getState());

// The group dates from 09:00 and all three orders from before. Order 1 was read at 08:10, before
// the first reading, and stays out. Orders 2 and 3 are read while that reading lasts and remain,
// until a new one drops them.
test('an order from before a group shows in its new chat when nobody has read it, for as long as the chat is open', () => {
  receive('1', DEPT, '08:00');
  look('08:10');
  receive('2', DEPT, '08:20');
  reading = readingOf(getState());
  expect(shown()).toEqual(['2']);
  look('09:10');
  receive('3', DEPT, '08:30', '09:20');
  look('09:30');
  expect(shown()).toEqual(['2', '3']);
  reading = readingOf(getState());
  expect(shown()).toEqual([]);
});

test('a lost connection does not make news of what was read in an incident of which only a group is mine', () => {
  const INCIDENT = 'i1@incident.h';
  dispatch(updateGroups({ [TEAM]: { jid: TEAM, active: true, incident: INCIDENT } }));
  dispatch({ type: 'BUILD_PERMISSIONS', permissions: { [TEAM]: {} } });
  dispatch(
    storeHistories([{ jid: INCIDENT, 'chat(number=10)': [{ id: '1', from: 'bob@h', to: INCIDENT, body: 'Old', delay: at('08:00') }] }]),
  );
  setSystemOffset(performance.now(), Date.parse(at('08:10')));
  dispatch(clearNewMessages([INCIDENT]));
  receive('2', INCIDENT, '08:30');
  // The loss at 08:50 must leave the look of 08:10 in force: message 1 stays read and 2 unread.
  dispatch(unsyncState(at('08:50')));
  reading = readingOf(getState());
  expect(shown()).toEqual(['2']);
});

test('late is what stands above something that was read before it came', () => {
  const late = () => lateMessages(getState(), readingOf(getState())).map(({ id }) => id);
  receive('1', TEAM, '10:00');
  receive('2', DEPT, '10:10');
  expect(late()).toEqual([]);
  look('10:11');
  receive('3', TEAM, '10:12');
  receive('4', TEAM, '10:05', '10:13');
  receive('5', TEAM, '10:11', '10:14');
  // By time the chat runs 1, 4, 2, 5, 3. Message 4 stands above 2, which was read and has a lower
  // number, so it is late. Below 5 there is only 3, which is unread itself, so 5 is not.
  expect(late()).toEqual(['4']);
  look('10:15');
  expect(late()).toEqual([]);
});
