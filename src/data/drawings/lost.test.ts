import { signInApp } from '../../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../../scripts/testing/server';
import { AppStore } from '../../root/store';
import { getWhiteboard } from './actions';

let server: TestServer;
afterAll(() => server?.stop());

test('one lost answer leaves no map without its drawings', async () => {
  server = await startServer();
  const app = await signInApp(server, 'alice');
  await app.connect();
  const { dispatch, getState } = AppStore;
  const map = getState().groups['g1@group.localhost'].map!;
  await server.control('spoil', { path: '/api/objects/whiteboard', status: 503, times: 1 });
  await dispatch(getWhiteboard(map));
  expect(Object.keys(getState().whiteboards[map]?.features ?? {})).toContain('f1');
  await app.disconnect();
});
