import { signInApp, until } from '../../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../../scripts/testing/server';
import { stopOfflineQueue, queuedRequests } from '../../net/queue';
import { addChatMessages } from '../chat/actions';
import { flushSaves } from '../../core/delayedSaves';
import { nextLogin } from '../../core/loginNumber';
import { FEATURE_LAYER } from '../files/objectTypes';
import { fetchGroupData } from '../sets/loading';
import { AppStore } from '../../root/store';
import { setAppForeGround } from '../view/slices';
import { removeFeatures, toggleTrackingTrails, updateFeatures, updateWhiteboardView } from './actions';
import { FeatureLayerActions } from './featureLayers';

const { dispatch, getState } = AppStore;
const BOARD = '5@object.localhost';
const point = { type: 'Point', coordinates: [4.9, 52.3] };

let server: TestServer;
beforeAll(async () => {
  server = await startServer();
  await signInApp(server, 'alice');
});
afterAll(() => {
  stopOfflineQueue();
  return server.stop();
});

test('an edit keeps what it does not name, and only what people draw goes to the server', async () => {
  const marker = { id: 'f2', geometry: point, properties: { type: 'marker' } };
  dispatch(updateFeatures(BOARD, [{ id: 'f1', geometry: point, properties: { type: 'text', label: 'Gate', color: 'FF0000' } }]));
  dispatch(updateFeatures(BOARD, [{ id: 'f1', properties: { label: 'Gate 2' } }, marker]));
  const f1 = { id: 'f1', geometry: point, properties: { type: 'text', label: 'Gate 2', color: 'FF0000' } };
  expect(getState().whiteboards[BOARD].features).toEqual({ f1 });
  // The same drawing on another whiteboard waits on its own.
  dispatch(updateFeatures('6@object.localhost', [f1]));
  flushSaves();
  // An edit that waits would bring back what has been deleted since.
  dispatch(updateFeatures(BOARD, [f1]));
  dispatch(removeFeatures(BOARD, [f1, marker]));
  flushSaves();
  await until(async () => (await queuedRequests()).length >= 3);
  expect((await queuedRequests()).map(({ type, request }) => ({ type, ...request }))).toMatchObject([
    { type: 'feature', jid: BOARD, geoJson: f1 },
    { type: 'feature', jid: '6@object.localhost', geoJson: f1 },
    { type: 'feature-delete', jid: BOARD, featureId: 'f1' },
  ]);
});

test('a picture in the chat can be drawn on', () => {
  const attachmentInfo = { uri: 'f/a.png', thumbnailUrl: 'f/t.png', width: 640, height: 480 };
  const message = { id: '1', type: 'text', to: 'g1@group.localhost', from: 'bob@localhost/hh.1', body: '', delay: '' } as const;
  dispatch(addChatMessages('g1@group.localhost', [{ ...message, attachment: { jid: '7@object.localhost' }, attachmentInfo }]));
  expect(getState().whiteboards['7@object.localhost']).toEqual({ extent: [0, 0, 640, 480], imageUrl: 'f/a.png' });
});

test('the way of a device begins where it was last seen', () => {
  const [MAP, BOB] = ['g1@group.localhost', 'bob@localhost/hh.1'];
  dispatch({ type: 'SET_ROUTE', route: '/command/maps' });
  dispatch(setAppForeGround(true));
  const fix = { lat: 52, lon: 5, timestamp: '2025-01-01T12:00:00.000Z' };
  dispatch({ type: 'UPDATE_RESOURCE', id: BOB, resource: { full_jid: BOB, ...fix } });
  dispatch(updateWhiteboardView(MAP, { zoom: 12 }));
  dispatch(toggleTrackingTrails(MAP, BOB));
  expect(getState().locations[BOB]).toEqual([fix]);
  expect(getState().whiteboardViews[MAP]).toMatchObject({ zoom: 12, trackingTrails: { [BOB]: fix.timestamp } });

  dispatch(toggleTrackingTrails(MAP, BOB));
  expect(getState().locations[BOB]).toEqual([{ ...fix, trailEnd: true }]);
  expect(getState().whiteboardViews[MAP]).toEqual({ zoom: 12, trackingTrails: {} });
});

test('layers are loaded one at a time, and none after a log-out', async () => {
  await dispatch(fetchGroupData({ 'g1@group.localhost': 1, 'g2@group.localhost': 1 }));
  const layers = getState()
    .objects.values()
    .flatMap(({ jid, type }) => (type === FEATURE_LAYER ? [jid] : []));
  expect(layers.length).toBeGreaterThan(1);

  const plainFetch = globalThis.fetch;
  const running = { now: 0, most: 0 };
  const spy = jest.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    running.most = Math.max(running.most, ++running.now);
    return plainFetch(...request).finally(() => (running.now -= 1));
  });
  await dispatch(FeatureLayerActions.fetch(layers));
  expect(Object.keys(getState().featureLayers).sort()).toEqual([...layers].sort());
  expect(running.most).toBe(1);

  const late = dispatch(FeatureLayerActions.fetch(layers));
  nextLogin();
  dispatch({ type: 'CLEAR_STATE' });
  await late;
  expect(getState().featureLayers).toEqual({});
  spy.mockRestore();
});
