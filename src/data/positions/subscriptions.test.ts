import { AppState } from '../../platform/appState';
import { AppStore } from '../../root/store';
import type { AppAction } from '../../store/access';
import { receiveResources } from './receive';
import { hasPlace } from './records';
import { updateIntegrationResources, updateMetadata } from './slices';
import { closeSubscriptions, openSubscriptions, SubscriptionApi, Subscriptions } from './subscriptions';

const { dispatch, getState } = AppStore;
const team = 'g1@group.localhost';
const device = 'bob@localhost/hh.bob';

type Reply = Awaited<ReturnType<typeof SubscriptionApi.subscribe>>;

const post = jest.spyOn(SubscriptionApi, 'subscribe');
const answer = (body: Reply['body']) => post.mockResolvedValue({ status: 200, body });
const subscribe = (sets: string[], id?: string) => dispatch(Subscriptions.subscribe({ presence: sets }, true, id));
const nextRefresh = () => jest.advanceTimersByTimeAsync(300_000);

beforeEach(() => {
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'queueMicrotask', 'nextTick'] });
  post.mockReset();
  answer({ current: {}, expires_seconds: 600 });
});
afterEach(async () => {
  await Subscriptions.terminate();
  jest.useRealTimers();
});

test('everything that is wanted is asked for together, until its view closes', async () => {
  subscribe([team, 'a@group.localhost'], 'map');
  const roster = subscribe([team, 'b@group.localhost'], 'roster');
  expect(post).toHaveBeenLastCalledWith({ presence: [team, 'a@group.localhost', 'b@group.localhost'], initial: true });
  subscribe(['c@group.localhost'], 'roster');
  roster.unsubscribe();
  await nextRefresh();
  expect(post).toHaveBeenLastCalledWith({ presence: [team, 'a@group.localhost', 'c@group.localhost'], initial: true });
});

test('out of sight nothing is asked for, and afterwards all that is wanted by then', async () => {
  const seen = jest.spyOn(AppState, 'current').mockReturnValue('background');
  openSubscriptions();
  subscribe([team], 'map');
  await nextRefresh();
  expect(post).not.toHaveBeenCalled();
  seen.mockReturnValue('active');
  openSubscriptions();
  expect(post).toHaveBeenLastCalledWith({ presence: [team], initial: true });
});

test.each([undefined, 0, -1, 'soon', 1e9])('an expiry of %p does not make requests run wild', async (expiry) => {
  answer({ current: {}, expires_seconds: expiry });
  subscribe([team]);
  await jest.advanceTimersByTimeAsync(299_000);
  expect(post).toHaveBeenCalledTimes(1);
});

test('an answer that comes after the closing changes nothing', async () => {
  let reply = (_: Reply) => {};
  post.mockReturnValue(new Promise((resolve) => (reply = resolve)));
  openSubscriptions();
  subscribe([team]);
  closeSubscriptions();
  reply({ status: 200, body: { current: { presence: { [device]: { presence: 'online' } } }, expires_seconds: 600 } });
  await nextRefresh();
  expect(getState().resources[device]).toBeUndefined();
  expect(post).toHaveBeenCalledTimes(1);
});

test('what is pushed while the answer is on its way is newer than the answer', async () => {
  const cat = 'cat@localhost/hh.cat';
  const push = (id: string, resource: object) => dispatch({ type: 'BATCH_UPDATE_RESOURCES', resources: [{ id, resource }] });
  const members = ['bob@localhost', 'cat@localhost'].map((user) => ({ user, jid: user, affiliation: 'member' }));
  dispatch({ type: 'UPDATE_AFFILIATIONS', sets: { [team]: members } });
  push(device, { presence: 'online', lat: 52, lon: 5 });
  push(cat, { presence: 'unavailable' });
  let reply = (_: Reply) => {};
  post.mockReturnValue(new Promise((resolve) => (reply = resolve)));
  subscribe([team]);
  push(device, { lat: 52, lon: 6 });
  push(cat, { presence: 'online' });
  dispatch(updateMetadata({ truck: { id: 'truck', crew: 4 } }));
  const location = { [device]: { lat: 52, lon: 5.5 }, [cat]: { lat: 53, lon: 7 } };
  const ext_loc_metadata = [{ id: 'truck', crew: 3 }];
  reply({ status: 200, body: { current: { presence: { [device]: { presence: 'unavailable' } }, location, ext_loc_metadata } } });
  await jest.advanceTimersByTimeAsync(0);
  expect(getState().metadata.truck.crew).toBe(4);
  expect(getState().resources).toMatchObject({
    [device]: { presence: 'unavailable', lat: 52, lon: 6 },
    [cat]: { presence: 'online', lat: 53, lon: 7 },
  });
});

test('who comes or goes while the answer is on its way has done so, even if the phone already had it so', async () => {
  const cat = 'cat@localhost/hh.cat';
  const members = ['bob@localhost', 'cat@localhost'].map((user) => ({ user, jid: user, affiliation: 'member' }));
  dispatch({ type: 'CLEAR_STATE' });
  dispatch({ type: 'UPDATE_AFFILIATIONS', sets: { [team]: members } });
  dispatch({ type: 'BATCH_UPDATE_RESOURCES', resources: [{ id: cat, resource: { presence: 'online' } }] });
  let reply = (_: Reply) => {};
  post.mockReturnValue(new Promise((resolve) => (reply = resolve)));
  subscribe([team]);
  receiveResources([
    { id: device, resource: { presence: 'offline' } },
    { id: cat, resource: { presence: 'online' } },
  ]);
  reply({
    status: 200,
    body: { current: { presence: { [device]: { presence: 'online' } }, location: { [device]: { lat: 52, lon: 5 } } } },
  });
  await jest.advanceTimersByTimeAsync(0);
  expect(getState().resources).toEqual({ [cat]: { presence: 'online' } });
});

test.each<[string, AppAction]>([
  ['a member', { type: 'UPDATE_AFFILIATIONS', sets: { [team]: [{ user: 'bob@localhost', affiliation: 'member' }] } }],
  ['somebody of that department', { type: 'UPDATE_USERS', users: { 'bob@localhost': { defaultDept: team } } }],
])('%s whom the answer lacks has gone', async (_, known) => {
  dispatch({ type: 'CLEAR_STATE' });
  dispatch(known);
  dispatch({ type: 'BATCH_UPDATE_RESOURCES', resources: [{ id: device, resource: { presence: 'online' } }] });
  subscribe([team]);
  await jest.advanceTimersByTimeAsync(0);
  expect(getState().resources).toEqual({});
});

test('who has withdrawn the own place while nobody could be told is there no more', async () => {
  const presence = { [device]: { presence: 'online' } };
  dispatch({ type: 'UPDATE_AFFILIATIONS', sets: { [team]: [{ user: 'bob@localhost', affiliation: 'member' }] } });
  dispatch({ type: 'BATCH_UPDATE_RESOURCES', resources: [{ id: device, resource: { presence: 'online', lat: 52, lon: 5 } }] });
  answer({ current: { presence, location: {} } });
  subscribe([team]);
  await jest.advanceTimersByTimeAsync(0);
  expect(hasPlace(getState().resources[device])).toBe(true);
  dispatch(Subscriptions.subscribe({ presence: [team], location: [team] }, true));
  await jest.advanceTimersByTimeAsync(0);
  expect(hasPlace(getState().resources[device])).toBe(false);
});

test('what an outside service has ended to report while nobody could be told is gone', async () => {
  const feed = 'integration:7:location_external';
  const boat = (id: string, group: number) => ({ id, full_jid: id, feed_ids: [group], latitude: 52, longitude: 4.9 });
  const [gone, kept, other] = [boat('a', 1), boat('b', 1), boat('c', 2)];
  dispatch(updateIntegrationResources('7', { a: gone, b: kept, c: other }));
  // Some services send numbers as texts.
  answer({ current: { [feed]: [{ ...kept, latitude: '52', longitude: '4.9' }] } });
  dispatch(Subscriptions.subscribe({ [feed]: ['1'] }, true));
  await jest.advanceTimersByTimeAsync(0);
  expect(getState().integrations['7']).toEqual({ b: kept, c: other });
});

test('a failed request is repeated while the subscriptions are open', async () => {
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  post.mockRejectedValue(new Error('network'));
  openSubscriptions();
  subscribe([team]);
  await jest.advanceTimersByTimeAsync(10_000);
  expect(post.mock.calls.length).toBeGreaterThan(2);
  // Once it works again, a new failure is as short as the first one.
  answer({ current: {}, expires_seconds: 600 });
  await jest.advanceTimersByTimeAsync(10_000);
  post.mockReset().mockRejectedValue(new Error('network'));
  subscribe([team]);
  await jest.advanceTimersByTimeAsync(1000);
  const repeated = post.mock.calls.length;
  expect(repeated).toBe(2);
  closeSubscriptions();
  await nextRefresh();
  expect(post).toHaveBeenCalledTimes(repeated);
});
