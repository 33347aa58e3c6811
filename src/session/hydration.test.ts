import { updateWhiteboardView } from '../data/drawings/actions';
import { LocalDatabase } from '../net/database';
import { AppStore } from '../root/store';
import { hydrateStore } from './hydration';

const { dispatch, getState } = AppStore;

test('whom a map follows since a moment ago stays followed while the settings of the account are read again', async () => {
  await LocalDatabase.initialize('alice');
  await LocalDatabase.getTable('settings').set('whiteboardViews', { alpha: { zoom: 12, trackedResource: '' }, bravo: { zoom: 9 } });
  const reading = dispatch(hydrateStore());
  dispatch(updateWhiteboardView('alpha', { trackedResource: 'bob' }));
  await reading;
  expect(getState().whiteboardViews).toEqual({ alpha: { zoom: 12, trackedResource: 'bob' }, bravo: { zoom: 9 } });
});
