import { flushSaves } from '../core/delayedSaves';
import { nextLogin } from '../core/loginNumber';
import { isRecord, mapValues, pickBy } from '../core/utils';
import { LocalDatabase } from '../net/database';
import { AppStore } from '../root/store';
import { STORE_REHYDRATE } from '../store/rehydrate';
import { clearState } from './account/actions';
import { NotificationConfigActions } from './alerts/notificationConfig';
import { updateWhiteboardView } from './drawings/actions';
import { hydrateStore } from './encryptedStore';
import { setConfiguration, toggleSoftButton } from './pushToTalk/slice';
import { updateGroupFilters } from './sets/workspace';
import { registerSideEffects } from './sideEffects';
import { KEPT } from './storedSettings';

const { dispatch, getState } = AppStore;

const logIn = async (account: string) => {
  nextLogin();
  await LocalDatabase.initialize(account);
  await dispatch(hydrateStore());
};
const logOut = () => {
  flushSaves();
  nextLogin();
  dispatch(clearState());
};
/** The slices that are kept whole. */
const kept = () => pickBy<unknown>(getState(), (_, name) => name in KEPT && !KEPT[name as keyof typeof KEPT]!.part);

beforeAll(registerSideEffects);
afterEach(logOut);

test('everything that an account keeps is back at its next log-in, and whoever signs in between begins anew', async () => {
  await logIn('alice');
  const start = kept();
  const changed = mapValues(start, (value, name) => (isRecord(value) ? { ...value, own: [name] } : name));
  dispatch({ type: STORE_REHYDRATE, payload: { ...getState(), ...changed } });
  logOut();
  await logIn('grace');
  expect(kept()).toEqual(start);
  logOut();
  await logIn('alice');
  expect(kept()).toEqual(changed);
});

test('the talk button that somebody has hidden stays so, also when the service has gone meanwhile', async () => {
  await logIn('bob');
  dispatch(setConfiguration({ integration: 1, type: 'zello' }));
  dispatch(toggleSoftButton());
  dispatch({ type: 'PTT_REMOVE_CONFIGURATION' });
  logOut();
  await logIn('bob');
  expect(getState().pushToTalk).toMatchObject({ enabled: true, softButton: false });
});

test('what is changed while the settings are read holds, also for the next time, and takes nothing else away', async () => {
  await logIn('carol');
  dispatch(NotificationConfigActions.update({ ...getState().notificationConfig, vibrate: false }));
  dispatch(updateGroupFilters('alpha', ['alpha', 'bravo']));
  dispatch(updateWhiteboardView('alpha', { zoom: 12, trackedResource: '' }));
  dispatch(updateWhiteboardView('bravo', { zoom: 9 }));
  logOut();

  nextLogin();
  const reading = dispatch(hydrateStore());
  dispatch(NotificationConfigActions.update({ ...getState().notificationConfig, sound: false }));
  dispatch(updateGroupFilters('charlie', ['charlie']));
  dispatch(updateWhiteboardView('alpha', { trackedResource: 'bob' }));
  await reading;
  for (let time = 0; time < 2; time++) {
    expect(getState()).toMatchObject({
      notificationConfig: { sound: false, vibrate: false },
      groupFilters: { alpha: ['alpha', 'bravo'], charlie: ['charlie'] },
      whiteboardViews: { alpha: { zoom: 12, trackedResource: 'bob' }, bravo: { zoom: 9 } },
    });
    logOut();
    await logIn('carol');
  }
});
