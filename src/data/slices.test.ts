import type { Action } from '../store/slice';
import { clearState } from './account/actions';
import { language, setLanguage } from './account/language';
import { emergencyAlert, EmergencyAlertActions } from './alerts/emergencyAlert';
import { mapPresentation, MapPresentationActions, PRESENTATION_DEFAULTS } from './drawings/mapPresentation';
import { CHANNEL_STATE, pushToTalk, SESSION_STATE, setChannelBroadcaster, setChannelState, setSessionState } from './pushToTalk/slice';
import { UploadActions, uploads } from './transfers/uploads';

const after = <S>(reducer: (state: S | undefined, action: Action) => S, ...actions: Action[]) =>
  actions.reduce<S | undefined>(reducer, undefined);

test('an answered alert is over only once it has been cleared', () => {
  const raised = [EmergencyAlertActions.alert('g1', 'bob/hh.1'), EmergencyAlertActions.alert('g2', 'ann/hh.2')];
  const events = { g1: { target: 'bob/hh.1' }, g2: { target: 'ann/hh.2' } };
  expect(after(emergencyAlert, ...raised)).toMatchObject({ alert: 'g2', events });
  expect(after(emergencyAlert, ...raised, EmergencyAlertActions.alertResponse())).toMatchObject({ alert: null, events });
  expect(after(emergencyAlert, ...raised, EmergencyAlertActions.alertClear())).toMatchObject({ alert: null, events: { g1: events.g1 } });
});

test('the channel knows who talks until it is open again, and is busy while the session is lost', () => {
  const talking = [setChannelBroadcaster('bob'), setChannelState(CHANNEL_STATE.BROADCASTING)];
  const lost = setSessionState(SESSION_STATE.DISCONNECTED);
  expect(after(pushToTalk, ...talking)?.channel).toEqual({ broadcaster: 'bob', state: CHANNEL_STATE.BROADCASTING });
  expect(after(pushToTalk, ...talking, setChannelState(CHANNEL_STATE.OPEN))?.channel).toEqual({ state: CHANNEL_STATE.OPEN });
  expect(after(pushToTalk, ...talking, lost)?.channel).toEqual({ broadcaster: 'bob', state: CHANNEL_STATE.BUSY });
  expect(after(pushToTalk, lost)?.channel).toBeNull();
});

test('the language that somebody has chosen is still the chosen one after a log-out', () => {
  expect(after(language, setLanguage('de'), clearState())).toBe('de');
});

test("a set's own map presentation outlives new defaults of the server", () => {
  const own = MapPresentationActions.update('g1', 'user', 'iconSize', 40);
  const server = { type: 'SET_SETTINGS', settings: { map_defaults_json: { user: { labelSize: 20 } } } };
  const changed = after(mapPresentation, own, server)!;
  expect(changed.g1.user).toEqual({ ...PRESENTATION_DEFAULTS.user, iconSize: 40 });
  expect(changed.base).toEqual({ ...PRESENTATION_DEFAULTS, user: { ...PRESENTATION_DEFAULTS.user, labelSize: 20 } });
  expect(after(mapPresentation, own, server, MapPresentationActions.setDefault('g1'))!.base).toEqual(changed.g1);
  expect(after(mapPresentation, own, server, MapPresentationActions.reset())).toEqual({ base: PRESENTATION_DEFAULTS });
});

test('an upload stands in the list once, and only when it was announced', () => {
  const announce = UploadActions.update('1', 'a.jpg', '/a.jpg', 'image/jpeg', 5);
  const progress = (id: string) => UploadActions.updateProgress(id, 50, 2);
  const list = after(uploads, announce, progress('1'), progress('2'), announce);
  expect(list).toMatchObject({ tasks: ['1'], details: { 1: { name: 'a.jpg', progress: 50, state: 5 }, 2: { progress: 50 } } });
  expect(after(uploads, announce, UploadActions.delete('1'))).toEqual({ tasks: [], details: {} });
});
