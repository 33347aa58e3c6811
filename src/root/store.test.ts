/*
 * Runs the app's real store against a test server that is started and signed in to once for all
 * tests here. The tests share that one store and server, so their order counts: the icon size that
 * the first test saves is still on the server in the second, which expects it back. Tests that
 * need an empty state dispatch clearState themselves instead of building a new store.
 */
import { signInApp, until } from '../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { flushSaves } from '../core/delayedSaves';
import { nextLogin } from '../core/loginNumber';
import { clearState } from '../data/account/actions';
import { ProfileApi } from '../data/account/profileApi';
import { syncStore } from '../data/account/remoteSettings';
import { MapPresentationActions } from '../data/drawings/mapPresentation';
import { toggleActiveGroup } from '../data/sets/actions';
import { updateGroups } from '../data/sets/records';
import { registerSideEffects } from '../data/sideEffects';
import { setRoute } from '../data/view/navigation';
import { AppStore } from './store';

const { dispatch, getState } = AppStore;
let server: TestServer;

beforeAll(async () => {
  registerSideEffects();
  server = await startServer();
  await signInApp(server, 'alice');
});
afterAll(() => server.stop());

test('how somebody wants the map to look comes back from the server, and nothing else changes', async () => {
  await dispatch(syncStore());
  await server.control('spoil', { path: '/user/set_user_settings', status: 503 });
  dispatch(MapPresentationActions.update('g1', 'user', 'iconSize', 40));
  // The state is cleared only once the server gives settings back. Before that there would be
  // nothing for the second sync to fetch.
  await until(() => ProfileApi.getSettings('mobile'));
  nextLogin();
  dispatch(clearState());
  const before = getState();
  await dispatch(syncStore());
  const { mapPresentation, ...others } = getState();
  expect(mapPresentation.g1.user.iconSize).toBe(40);
  // toBe compares by identity, so a slice that was rebuilt with equal contents fails here too.
  for (const [name, slice] of Object.entries(others)) expect(slice).toBe(before[name as keyof typeof before]);
});

test('who changes the look of the map before the server has told of the own one loses neither', async () => {
  nextLogin();
  dispatch(clearState());
  await server.control('spoil', { path: '/user/get_user_settings', status: 503 });
  // Not awaited yet: the label size has to change while the sync is still under way.
  const synced = dispatch(syncStore());
  dispatch(MapPresentationActions.update('base', 'user', 'labelSize', 20));
  flushSaves();
  await synced;
  flushSaves();
  // The label size was chosen in this test, whereas g1 can only come from the server, where the
  // test before left it.
  const chosen = { base: { user: { labelSize: 20 } }, g1: { user: { iconSize: 40 } } };
  expect(getState().mapPresentation).toMatchObject(chosen);
  await until(async () => (await ProfileApi.getSettings('mobile')).mapPresentation.base.user.labelSize === 20);
  expect(await ProfileApi.getSettings('mobile')).toMatchObject({ mapPresentation: chosen });
});

test('a route names a folder only with a whole number', () => {
  const set = 'g1@group.localhost';
  dispatch(toggleActiveGroup(set));
  const folder = () => getState().fileManagerNav[set]['/command/files'];
  // The rows build on each other. The first one sets 12, and the next three expect 12 because
  // their part names no whole number and leaves the folder alone. The last one shows that 0 counts
  // as a number and not as a missing one.
  for (const [part, nodeId] of [
    ['/12?x=1', 12],
    ['', 12],
    ['/', 12],
    ['/7f1c-upload', 12],
    ['/0', 0],
  ] as const) {
    dispatch(setRoute(`/command/files${part}`));
    expect(folder()).toBe(nodeId);
  }
});

test('a set that is about to be deleted is put in front of the user once until the log-out', () => {
  const unused = { lifecycleStatus: { state: 'inactive' } };
  const update = () => dispatch(updateGroups({ g1: unused, g2: { ...unused, incident: 'i1' }, g3: unused }));
  const warned = () => getState().lifecycle.pendingActions;
  dispatch(clearState());
  update();
  expect(warned()).toEqual(['g1', 'g3']);
  // Emptying the list is not a log-out: the same update afterwards brings neither g1 nor g3 back.
  // Only clearState makes them new again. g2 is in no list because it belongs to an incident.
  dispatch({ type: 'lifecyclePendingActions/clear' });
  update();
  expect(warned()).toEqual([]);
  dispatch(clearState());
  update();
  expect(warned()).toEqual(['g1', 'g3']);
});
