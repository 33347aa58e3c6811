/*
 * Runs announceNews against the real AppStore and checks which marks it leaves. A test first
 * stores cursors with setContainersState, which say how far this device has looked, then hands
 * over containers as a listing would bring them, and reads newFiles, newMessages or
 * objectsLoading. Since the tests share one store, each ends with CLEAR_STATE; cursors left behind
 * would also decide whether the next call counts as a first start.
 */
import { getServerTime } from '../../net/xmpp/time';
import { AppStore } from '../../root/store';
import { unsyncState } from '../account/sessionActions';
import { LOAD_PENDING, setContainersState } from '../files/objectSlices';
import { receiveFiles } from '../files/receive';
import { trackContainer } from '../files/slices';
import { ServiceRegistry } from '../services';
import { updateGroups } from '../sets/records';
import { announceNews } from './connect';
import { noteToldOfFiles } from './seen';

const { dispatch, getState } = AppStore;

// With a file at 09:30, a mark needs `objectNotifications` to be older and the file not to be
// covered by a listing. Objects listed at 09:00 do not cover it, those listed at 09:30 do, since
// equal times count as listed. Without `objects` nothing is covered, so the mark is set.
test.each([
  ['since I last looked', { objects: '09:00', objectNotifications: '09:00' }, true],
  ['while the connection was silent, and were listed all the same', { objects: '09:30', objectNotifications: '09:00' }, false],
  ['before I looked', { objects: '09:00', objectNotifications: '10:00' }, false],
  ['in a group whose files have never been listed', { objectNotifications: '09:00' }, true],
])('after a new connection a group is marked for files that have come %s', (_, seen, isMarked) => {
  const jid = 'g1@group.h';
  dispatch(setContainersState({ [jid]: seen }));
  dispatch(announceNews([{ jid, containerTimestamp: '09:30', notificationTimestamps: { file: '09:30' } }]));
  expect(jid in getState().newFiles).toBe(isMarked);
  dispatch({ type: 'CLEAR_STATE' });
});

test.each([
  ['that was pushed just before the connection was lost', true, 900, false],
  ['that has come after it was lost', true, 2000, true],
  ['that has come as soon as it was lost, though nothing was pushed before', false, 100, true],
])('a group is marked for a file %s: the server tells its time in whole seconds', (_, isPushed, later, isMarked) => {
  const jid = 'g1@group.h';
  const now = getServerTime();
  dispatch(updateGroups({ [jid]: { jid, active: true } }));
  dispatch({ type: 'BUILD_PERMISSIONS', permissions: { [jid]: {} } });
  dispatch(setContainersState({ [jid]: { objects: '2027-01-01', objectNotifications: '2027-01-01' } }));
  const object = { jid: 'plan@object.h', type: 'application/pdf', name: 'Plan', nodes: [] };
  // The object has no places, so there is none that could be marked as new by this push itself.
  // What counts is that the group was told of a file before the loss.
  if (isPushed) dispatch(receiveFiles([{ node: `group:${jid}:objects?type=share`, object }]));
  dispatch(unsyncState(new Date(now).toISOString()));
  // `later` is counted in milliseconds from the loss. After a push, 900 is still within the second
  // that the server's rounding leaves open, and 2000 is beyond it.
  dispatch(announceNews([{ jid, notificationTimestamps: { file: new Date(now + later).toISOString() } }]));
  expect(jid in getState().newFiles).toBe(isMarked);
  noteToldOfFiles(jid, '');
  dispatch({ type: 'CLEAR_STATE' });
});

test('new files of a group that has let me go while the app was closed mark nothing', () => {
  const [mine, left] = ['g1@group.h', 'g2@group.h'];
  for (const jid of [mine, left]) dispatch(trackContainer(jid));
  // Without cursors this is a first start, so the group is not announced as new. The second group
  // is missing from the containers, and its mark is cleared for that reason alone.
  dispatch(announceNews([{ jid: mine }]));
  expect(getState().newFiles).toEqual({ [mine]: [] });
  dispatch({ type: 'CLEAR_STATE' });
});

test('an order in a group into which I was put while the connection was lost is marked', () => {
  jest.spyOn(ServiceRegistry.Notification, 'createLegacy').mockReturnValue(undefined as never);
  const [old, jid] = ['g1@group.h', 'g2@group.h'];
  // Some cursor must exist, or the call would count as a first start and the second group would
  // not be new.
  dispatch(setContainersState({ [old]: { objects: '2027', objectNotifications: '2027', chatNotifications: '2027' } }));
  const order = { id: '7', type: 'group', to: jid, from: 'bob@h/hh.2', body: 'Meet at pier 4', delay: '2027-01-02T10:00:00Z' };
  const loss = { since: '2027-01-02T09:00:00Z', invites: {} };
  // The new group has no chat cursor to compare with, so the mark comes from the loss: the order
  // of 10:00 is later than 09:00. A loss also leads to notifyOnce, hence the mock above.
  dispatch(announceNews([{ jid: old }, { jid, 'chat(number=10)': [order] }], [], loss));
  expect(getState().newMessages).toEqual({ [jid]: true });
  dispatch({ type: 'CLEAR_STATE' });
});

test('a conversation without a message is not marked, whatever its time', () => {
  const jid = 'g1@group.h';
  dispatch(setContainersState({ [jid]: { objects: '2027', objectNotifications: '2027', chatNotifications: '2027-01-01' } }));
  // The chat time is newer than the cursor and would suffice for a mark, but the empty list of
  // messages rules it out.
  dispatch(announceNews([{ jid, notificationTimestamps: { chat: '2027-01-02' }, 'chat(number=10)': [] }]));
  expect(getState().newMessages).toEqual({});
  dispatch({ type: 'CLEAR_STATE' });
});

test('a clock that was ahead hides nothing that comes later', () => {
  const [jid, ahead] = ['g1@group.h', '2999-01-01'];
  dispatch(setContainersState({ [jid]: { objects: ahead, objectNotifications: ahead, chatNotifications: ahead } }));
  // Compared as they stand, cursors of 2999 would make everything from 2998 look old. The three
  // marks appear only because withoutFuture lowers such cursors without dropping them: with no
  // `objectNotifications` the group would be taken for a new one and its files would not be set to
  // load.
  dispatch(announceNews([{ jid, containerTimestamp: '2998-01-01', notificationTimestamps: { file: '2998-01-01', chat: '2998-01-01' } }]));
  const { newFiles, newMessages, objectsLoading } = getState();
  expect([newFiles, newMessages, objectsLoading]).toEqual([{ [jid]: expect.anything() }, { [jid]: true }, { [jid]: LOAD_PENDING }]);
  dispatch({ type: 'CLEAR_STATE' });
});
