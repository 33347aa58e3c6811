/*
 * Checks that reading an account's saved choices back into the store does not overwrite newer
 * ones. The tests use the real store and the local database, and run hydrateStore while other
 * actions change the same slices. They share one store and one open database, and so each starts
 * from what the one before has left.
 */
import { SerialQueue } from '../core/serialQueue';
import { NotificationConfigActions } from '../data/alerts/notificationConfig';
import { updateWhiteboardView } from '../data/drawings/actions';
import { updateGroupFilters } from '../data/sets/actions';
import { addSet } from '../data/sets/membership';
import { LocalDatabase } from '../net/database';
import { AppStore } from '../root/store';
import { hydrateStore } from './hydration';

const { dispatch, getState } = AppStore;

test('which sets somebody shows together outlives a change of one of them in the middle of the log-in', async () => {
  await LocalDatabase.initialize('alice');
  await LocalDatabase.getTable('filters').set('alpha', ['alpha', 'bravo']);
  dispatch(addSet({ alpha: { jid: 'alpha', active: true } }, 'group'));
  await SerialQueue.last;
  await dispatch(hydrateStore());
  expect(getState().groupFilters.alpha).toEqual(['alpha', 'bravo']);
});

test('whom a map follows since a moment ago stays followed while the settings of the account are read again', async () => {
  await LocalDatabase.initialize('alice');
  await LocalDatabase.getTable('settings').set('whiteboardViews', { alpha: { zoom: 12, trackedResource: '' }, bravo: { zoom: 9 } });
  // Not awaited on purpose: the thunk runs up to its first await, and has taken its snapshot of
  // the store before the next line changes the view.
  const reading = dispatch(hydrateStore());
  dispatch(updateWhiteboardView('alpha', { trackedResource: 'bob' }));
  await reading;
  expect(getState().whiteboardViews).toEqual({ alpha: { zoom: 12, trackedResource: 'bob' }, bravo: { zoom: 9 } });
});

test('a choice that is made while the settings are read again after a lost connection holds, also for the next time', async () => {
  const { notificationConfig } = getState();
  dispatch(NotificationConfigActions.update(notificationConfig));
  await dispatch(updateGroupFilters('alpha', ['alpha']));
  const reading = dispatch(hydrateStore());
  dispatch(NotificationConfigActions.update({ ...notificationConfig, sound: false }));
  void dispatch(updateGroupFilters('alpha', ['alpha', 'charlie']));
  await reading;
  // The first round sees what the overtaken read has left. The second follows a read that nothing
  // disturbs, and so shows what was saved.
  for (let time = 0; time < 2; time++) {
    expect(getState()).toMatchObject({ notificationConfig: { sound: false }, groupFilters: { alpha: ['alpha', 'charlie'] } });
    await dispatch(hydrateStore());
  }
});
