/*
 * Runs the app against a test server and publishes the drawings of one group twice, first plainly
 * and then with the answer to the publish request lost.
 */
import { signInApp, until } from '../../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../../scripts/testing/server';
import { toggleActiveGroup } from '../../data/sets/actions';
import { FEATURE_LAYER } from '../../data/files/objectTypes';
import { toasts } from '../../platform/overlays';
import { AppStore } from '../../root/store';
import { createFeatureLayer } from './snapshots';

let server: TestServer;
beforeAll(async () => void (server = await startServer()));
afterAll(() => server?.stop());

test('drawings that have been kept as a layer are not told to have failed when the answer is lost', async () => {
  const { connect } = await signInApp(server, 'alice');
  await connect();
  AppStore.dispatch(toggleActiveGroup('g1@group.localhost'));
  const layers = () =>
    AppStore.getState()
      .objects.values()
      .filter(({ type, name }) => type === FEATURE_LAYER && /^Alpha Team-/.test(name));
  createFeatureLayer();
  // The first layer has to be there before the server is told to spoil, or the loss would hit the
  // wrong request.
  await until(() => layers().length === 1);
  await server.control('spoil', { path: '/api/objects/publish', isLost: true });
  const asked = jest.spyOn(globalThis, 'fetch');
  createFeatureLayer();
  await until(() => layers().length === 2);
  // A failure message could come only after the requests have settled, so checking earlier would
  // prove nothing.
  await Promise.allSettled(asked.mock.results.map(({ value }) => value));
  expect(toasts.entries().map(({ value }) => value)).not.toContain('Failed to save snapshot');
});
