/*
 * Checks, through the app's store with its side effects registered, when the emergency alarm
 * starts and stops. The two platform calls are mocked to do no more than flip `sounds`, which the
 * tests read in place of a real alarm. The store lives on from one case to the next, so the cases
 * have to keep out of each other's way.
 */
import { clearState } from '../data/account/actions';
import { alarmForMissedCalls } from '../data/alerts/alarms';
import { EmergencyAlertActions } from '../data/alerts/emergencyAlert';
import { addChatMessages, notifyMessage } from '../data/chat/actions';
import { registerSideEffects } from '../data/sideEffects';
import { alarm } from '../platform/alarm';
import { AppStore } from '../root/store';

const { dispatch } = AppStore;
let sounds = false;
let minutes = 0;

beforeAll(() => {
  registerSideEffects();
  jest.spyOn(alarm, 'start').mockImplementation(() => void (sounds = true));
  jest.spyOn(alarm, 'stop').mockImplementation(() => void (sounds = false));
});

test.each([
  ['the response', EmergencyAlertActions.alertResponse()],
  ['a cleared emergency', EmergencyAlertActions.alertClear('7@group.quelm.test')],
  ['the log-out', clearState()],
])('the alarm sounds until %s', (_, end) => {
  // Each case goes one minute further back, which gives it an id and a time of its own: the second
  // one has the id "120000" and was sent 120 seconds ago.
  const minute = 60_000 * ++minutes;
  const message = {
    id: String(minute),
    to: '7@group.quelm.test',
    from: 'bob@quelm.test/hh.1',
    body: '',
    delay: new Date(Date.now() - minute).toISOString(),
  };
  dispatch(EmergencyAlertActions.enable());
  dispatch(notifyMessage({ ...message, type: 'emergency' }));
  expect(sounds).toBe(true);
  dispatch(end);
  expect(sounds).toBe(false);
});

test.each([
  ['another message', '7', true],
  ['one of the two that a browser has sent for it', '1', false],
])('a missed call whose sender has hidden %s', (_, targetMessageId, alarms) => {
  const team = '8@group.quelm.test';
  const call = { to: team, from: 'bob@quelm.test/hh.1', body: 'Help', delay: new Date().toISOString(), type: 'emergency' } as const;
  dispatch(clearState());
  dispatch(EmergencyAlertActions.enable());
  dispatch(EmergencyAlertActions.restore({ alert: null, events: {}, known: {}, begun: 0 }));
  // Both calls have the same sender, group, text and time. Hiding "1" has to silence "2" as well,
  // although nothing names it; hiding "7" matches neither, so the alarm still sounds.
  const hiding = { ...call, id: '3', type: 'hide', targetMessageId } as const;
  dispatch(addChatMessages(team, [{ ...call, id: '1' }, { ...call, id: '2' }, hiding]));
  dispatch(alarmForMissedCalls());
  expect(sounds).toBe(alarms);
});
