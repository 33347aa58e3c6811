/*
 * Checks how chat messages are parsed, sorted into conversations, announced and cleared. The
 * parsing tests compare plain objects. The others dispatch to the app's one real store and look at
 * the resulting state, so what a test leaves there is still present for the next unless it
 * dispatches CLEAR_STATE. Notices, alarms and uploads are replaced by spies, which count the calls
 * that would have reached the platform.
 */
import { DOMParser } from '../../core/xml';
import { setSystemOffset } from '../../net/xmpp/time';
import { AppStore } from '../../root/store';
import { EmergencyAlertActions } from '../alerts/emergencyAlert';
import { setResource } from '../positions/slices';
import { ServiceRegistry } from '../services';
import { registerSideEffects } from '../sideEffects';
import { updateGroups, updateIncidents } from '../sets/records';
import type { SetRecord } from '../sets/types';
import { setMe } from '../sets/workspace';
import { chatAttachmentError, notifyMessage, setPendingAttachment } from './actions';
import { Message, readHistory, type MessageRecord } from './message';
import { clearAllGroupMessages, clearAllNewMessages, clearChatMessages } from './slices';

const { dispatch, getState } = AppStore;
registerSideEffects();
const VERSION = Message.VERSION_EMERGENCY_PREFIX;

// A HIDE needs its second bar: '(~)HIDE|7' stays a text, while '(~)HIDE|7|' hides message 7 with
// an empty body. What follows that bar is taken whole, further bars included. The emergency prefix
// counts only with VERSION; without it the same kind of body is an ordinary broadcast, prefix and
// all.
test.each([
  ['(~)HIDE|7|Sorry | wrong', 'group', VERSION, { type: 'hide', targetMessageId: '7', body: 'Sorry | wrong' }],
  ['(~)HIDE|7', 'group', VERSION, { type: 'text', body: '(~)HIDE|7' }],
  ['(~)HIDE|7|', 'incident', undefined, { type: 'hide', targetMessageId: '7', body: '' }],
  ['(~)EMERGENCY| Emergency Alert', 'incident', VERSION, { type: 'emergency', body: 'Emergency Alert' }],
  ['(~)EMERGENCY|Help', 'incident', undefined, { type: 'broadcast', body: '(~)EMERGENCY|Help' }],
  ['Hello', 'agency', VERSION, { type: 'broadcast' }],
  ['Hello', 'chat', VERSION, { type: 'text', targetMessageId: null }],
])('"%s" of type "%s" is read alike from a push and from the history', (body, type, version, expected) => {
  const record = { id: '1', type, to: 'g1@group.h', from: 'bob@h/hh.1', body, delay: '2025-01-01T12:00:00Z' };
  const xml = `<message id="1" type="${type}" to="g1@group.h" from="bob@h/hh.1"><body>${body}</body><delay stamp="${record.delay}"/></message>`;
  const pushed = Message.fromXML(version, new DOMParser().parseFromString(xml).documentElement!).toObject();
  expect(pushed).toMatchObject({ ...record, ...expected });
  // The null, the record without a body and the one without a sender are dropped. toMatchObject
  // also compares the length of an array, so exactly one message must be left.
  expect(readHistory(version, [null, { ...record, body: undefined }, { ...record, from: null }, record])).toMatchObject([
    { ...record, ...expected },
  ]);
});

test('a stranger’s odd message costs nobody the conversation', () => {
  const odd = {
    id: 7,
    to: 'g1@group.h',
    from: 'bob@h/hh.1',
    fromAlias: 12,
    toAlias: {},
    body: 112,
    delay: '2025-01-01T12:00:00Z',
    attachmentInfo: 5,
  };
  const history = readHistory(undefined, [odd, { ...odd, from: 'nobody' }, { ...odd, delay: 'soon' }, 'text']);
  // Numbers become strings, and an alias or attachment of the wrong kind is left undefined. A
  // sender or a time that cannot be read costs the whole message, but not its neighbours.
  expect(history).toMatchObject([{ id: '7', fromAlias: '12', toAlias: undefined, body: '112', attachmentInfo: undefined }]);
});

test.each([
  ['text', { body: 'Help' }],
  ['emergency', { body: '(~)EMERGENCY|Help' }],
  ['hide', { body: '(~)HIDE|7|Help' }],
  ['broadcast', { body: 'Help', broadcast: true }],
] as const)('a message of type "%s" travels in the way the server knows', (type, expected) => {
  // The last argument, '7', is given to all four types, but toEqual lets it appear just in the
  // body of the hide.
  const message = new Message('1', type, 'g1@group.h', 'Alpha', 'me@h/hh.1', 'Me', 'Help', 'now', null, null, '7');
  expect(message.toRequest()).toEqual({ to: 'g1@group.h', delay: 'now', attachment: null, ...expected });
});

describe('a pushed message', () => {
  const notify = jest.spyOn(ServiceRegistry.Notification, 'createLegacy').mockReturnValue(undefined as never);
  const alarm = jest.spyOn(ServiceRegistry.Notification, 'startEmergencyAlarm').mockReturnValue(undefined as never);

  // CLEAR_STATE comes first, so that it cannot undo the identity set after it. Without enable(),
  // notifyMessages would announce an emergency as an ordinary message and raise no alarm.
  beforeEach(() => {
    jest.clearAllMocks();
    dispatch({ type: 'CLEAR_STATE' });
    dispatch(setMe('me@h'));
    dispatch(setResource('hh.1'));
    dispatch(EmergencyAlertActions.enable());
  });

  const push = (fields: Partial<MessageRecord>) =>
    dispatch(notifyMessage({ id: '1', type: 'text', to: 'g1@group.h', from: 'bob@h/hh.2', body: 'Hello', delay: 'now', ...fields }));

  // One-to-one messages lie under my own JID, whichever side wrote them. Sent from hh.1, which is
  // this device, a message gives no notice; from hh.9 it does. In the last case 'x' is no set, so
  // the bare JID of the sender names the conversation.
  test.each<[string, Partial<MessageRecord>, string, number]>([
    ['by somebody else', {}, 'g1@group.h', 1],
    ['to me alone', { to: 'me@h' }, 'me@h', 1],
    ['by me to somebody else', { to: 'bob@h', from: 'me@h/hh.1' }, 'me@h', 0],
    ['by me on another device', { from: 'me@h/hh.9' }, 'g1@group.h', 1],
    ['that takes another one back', { type: 'hide', targetMessageId: '0' }, 'g1@group.h', 0],
    ['to something unknown', { to: 'x', from: 'g7@group.h:8443/bob@h/hh.2' }, 'g7@group.h:8443', 1],
  ])('%s goes to its conversation', (_, fields, conversation, notices) => {
    push(fields);
    expect(Object.keys(getState().chat)).toEqual([conversation]);
    expect(getState().newMessages).toEqual(notices ? { [conversation]: true } : {});
    expect(notify).toHaveBeenCalledTimes(notices);
  });

  test.each([
    ['g1@group.h', 'g1@group.h'],
    ['', 'me@h'],
  ])('that is an emergency for "%s" raises the alarm in place of a notice', (to, place) => {
    // The same call comes under two ids and must ring once. With an empty recipient the place
    // follows from the sender, a user, and so is my own JID.
    for (const id of ['1', '2']) push({ id, type: 'emergency', to, delay: `${place} now` });
    expect(alarm).toHaveBeenCalledTimes(1);
    expect(notify).not.toHaveBeenCalled();
    expect(getState().emergencyAlert.alert).toBe(place);
  });

  test('that is an emergency names the caller, whatever the device is called', () => {
    // The caller's device is named like this phone's full address. Were the end of the address
    // enough to tell who wrote it, the call would pass for my own and stay silent.
    const from = 'bob@h/me@h/hh.1';
    const xml = `<message id="1" type="group" to="g1@group.h" from="g1@group.h/${from}"><body>(~)EMERGENCY|</body><delay stamp="now"/></message>`;
    dispatch(notifyMessage(Message.fromXML(VERSION, new DOMParser().parseFromString(xml).documentElement!).toObject()));
    expect(getState().emergencyAlert.events['g1@group.h']?.target).toBe(from);
  });

  test.each([
    ['a department', 'd1@agency.h', 'me@h'],
    ['an incident in which I work', 'i1@incident.h', 'i1@incident.h'],
    ['an incident of which one group is mine', 'i2@incident.h', 'g2@group.h'],
  ])('that is an emergency in %s leads to a set that I can open', (_, to, place) => {
    const set = (jid: string, incident?: string) => ({ [jid]: { jid, incident, active: true } as SetRecord });
    dispatch(updateIncidents({ ...set('i1@incident.h'), ...set('i2@incident.h') }));
    dispatch(updateGroups({ ...set('g1@group.h'), ...set('g2@group.h', 'i2@incident.h') }));
    // The incident i2 is left out here, so a call in it has to lead to g2, the group that is
    // assigned to it. The department has no such group and falls back to my own JID.
    dispatch({ type: 'BUILD_PERMISSIONS', permissions: { 'g1@group.h': {}, 'g2@group.h': {}, 'i1@incident.h': {} } });
    push({ type: 'emergency', to, delay: `${to} now` });
    expect(getState().emergencyAlert.alert).toBe(place);
  });
});

test('what a server sends again when the app connects is no news', () => {
  const notify = jest.spyOn(ServiceRegistry.Notification, 'createLegacy').mockReturnValue(undefined as never);
  const alarm = jest.spyOn(ServiceRegistry.Notification, 'startEmergencyAlarm').mockReturnValue(undefined as never);
  notify.mockClear();
  alarm.mockClear();
  const item = { id: '5', type: 'text' as const, to: 'g1@group.h', from: 'bob@h/hh.2', body: 'Old', delay: '2025-01-01T12:00:00Z' };
  dispatch({ type: 'CLEAR_STATE' });
  dispatch(EmergencyAlertActions.enable());
  dispatch({ type: 'ADD_CHAT_MESSAGES', jid: 'g1@group.h', messages: [item] });
  dispatch(notifyMessage(item));
  expect([notify.mock.calls.length, getState().newMessages]).toEqual([0, {}]);
  // Id 6 is not known yet, but its time is long past and there is no connection, so it is no news
  // and must not ring.
  dispatch(notifyMessage({ ...item, id: '6', type: 'emergency' }));
  expect(alarm).not.toHaveBeenCalled();

  // The clock of whoever called is two days ahead, and the app starts again a day later.
  const [now, DAY] = [Date.now(), 86_400_000];
  const call = { ...item, id: '7', type: 'emergency' as const, delay: new Date(now + 2 * DAY).toISOString() };
  const clock = jest.spyOn(Date, 'now');
  for (let start = 1; start <= 2; start++) {
    clock.mockReturnValue(now + start * DAY);
    const kept = getState().emergencyAlert;
    dispatch({ type: 'CLEAR_STATE' });
    // Imitates a restart: the open alert is gone, but what else the slice held is given back, and
    // with it the memory of calls that have alarmed.
    dispatch(EmergencyAlertActions.restore({ ...kept, alert: null }));
    dispatch(EmergencyAlertActions.enable());
    dispatch(notifyMessage(call));
    // The alarm count runs on over both starts, so 1 in the second round means that nothing was
    // added. By then the clock shows the very time of the call, so its age cannot be what keeps it
    // quiet.
    expect([alarm.mock.calls.length, Object.keys(getState().newMessages).length]).toEqual([1, start === 1 ? 1 : 0]);
  }
  // Later tests read Date.now again and need the real time.
  clock.mockRestore();
});

test('a photo that cannot be sent marks its message, in a private conversation too', () => {
  dispatch(setMe('me@h'));
  const written = { id: 'own', type: 'text' as const, to: 'bob@h', body: '', from: 'me@h/hh.1', delay: '', pending: true };
  dispatch({ type: 'ADD_CHAT_MESSAGES', jid: 'me@h', messages: [written] });
  // The address is bob's, but the message lies under 'me@h'; the action has to translate it, or
  // the error would miss the message.
  dispatch(chatAttachmentError('bob@h', 'own', 'roof.jpg'));
  dispatch(chatAttachmentError('bob@h', 'other', 'roof.jpg'));
  dispatch(clearAllGroupMessages('me@h'));
  expect(getState().chat).toMatchObject({ 'me@h': { own: { pending: true, error: { filename: 'roof.jpg' } } } });
});

test('a history is cleared for one address, and what its people have not got yet stays there', () => {
  const message = { type: 'text' as const, body: '', from: 'me@h/hh.1', delay: '' };
  const messages = (to: string) => [
    { ...message, to, id: 'read' },
    { ...message, to, id: 'waits', pending: true },
  ];
  for (const jid of ['me@h', 'g1@group.h', 'g2@group.h']) dispatch({ type: 'ADD_CHAT_MESSAGES', jid, messages: messages(jid) });
  dispatch(clearChatMessages('g1@group.h'));
  const { 'me@h': mine, 'g1@group.h': cleared, 'g2@group.h': other } = getState().chat;
  // Only g1 was cleared. It loses 'read' and keeps 'waits', which is still pending; the other two
  // conversations keep both.
  expect([mine, cleared, other].map(Object.keys)).toEqual([['read', 'waits'], ['waits'], ['read', 'waits']]);
});

test('another photo for the same recipient ends the upload of the one before', () => {
  // The cancelling fails on purpose: the rejection must be swallowed, and the new photo must take
  // the place of the old one all the same.
  const cancel = jest.spyOn(ServiceRegistry.Upload, 'cancel').mockRejectedValue(new Error('Too late'));
  dispatch(setPendingAttachment('g1@group.h', { attachmentId: 'a', uploadId: 'a' }));
  dispatch(setPendingAttachment('g1@group.h', { attachmentId: 'b', uploadId: 'b' }));
  // The first photo finds no upload before it, so there is a single cancel, for 'a'.
  expect(cancel.mock.calls).toEqual([['a']]);
  expect(getState().pendingAttachments['g1@group.h']).toEqual([{ attachmentId: 'b', uploadId: 'b' }]);
});

test('on a phone whose clock is an hour ahead, messages of the next hour are not seen already', () => {
  const serverTime = Date.now() - 3_600_000;
  setSystemOffset(performance.now(), serverTime);
  // Had the phone's own clock been used, the difference would be 3,600,000 ms, far above the
  // 60,000 allowed.
  expect(Math.abs(Date.parse(clearAllNewMessages().now) - serverTime)).toBeLessThan(60_000);
  // The offset is kept outside the store and would outlast this test.
  setSystemOffset(performance.now(), Date.now());
});
