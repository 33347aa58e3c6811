/*
 * Plays one user through the real store against a test server, while a colleague's connection
 * shows what others get to see. It is one long test whose steps build on each other: placing by
 * hand, coming back online, clearing, and a placement that a clearing overtakes.
 */
import { signInApp, until } from '../../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../../scripts/testing/server';
import { LocalDatabase } from '../../net/database';
import { xmppClose, XmppClient } from '../../net/xmpp/client';
import { AppStore } from '../../root/store';
import type { Connection } from '../connection';
import { clearLocation, deadReckonMe } from './byHand';
import { createMyResource, sendMyResource } from './connect';
import * as publisher from './publishing';
import { TRACKING_MANUAL } from './slices';

const { dispatch, getState } = AppStore;
let server: TestServer;

beforeAll(async () => void (server = await startServer()));
afterAll(async () => {
  xmppClose();
  await server?.stop();
});

test('my colleagues see me where I place myself, and nowhere once I have cleared that', async () => {
  const grace = await server.signIn('grace');
  await grace.connect();
  await grace.post('/api/session/subscribe', JSON.stringify({ location: ['g1@group.localhost'], initial: true }));
  const carol = await signInApp(server, 'carol');
  await carol.connect();

  dispatch(deadReckonMe([4.5, 52.5]));
  expect(await grace.frame('<geoloc>', carol.id)).toContain('<lon>4.5</lon>');
  await until(({ trackingMode }) => trackingMode === TRACKING_MANUAL);
  expect(getState().resources[carol.id]).toMatchObject({ lon: 4.5, lat: 52.5, mode: 'manual', source: 'user', presence: 'online' });

  // As after a start: the place is known to the server alone when the connection comes back.
  dispatch({ type: 'CLEAR_LOCATION', id: carol.id });
  const own = jest.spyOn(XmppClient, 'sendOwnLocation');
  // Without a `source`, and in manual mode, the second step has to return early: a record without
  // a place would go out with `no_loc` and take the place from everybody's map.
  [createMyResource, sendMyResource].forEach((step) => void step({ isWanted: () => true } as Connection));
  expect(own).not.toHaveBeenCalled();

  dispatch(clearLocation());
  await grace.frame('<retract', carol.id);
  expect(getState().resources[carol.id]).toMatchObject({ lon: undefined, presence: 'online' });

  // Nor does a place appear later that was held up until then.
  const send = jest.spyOn(XmppClient, 'sendLocation');
  // This one request hangs until its signal is aborted; the next one, the withdrawal, goes out for
  // real.
  jest
    .spyOn(globalThis, 'fetch')
    .mockImplementationOnce(
      (_, options) => new Promise((__, reject) => options!.signal!.addEventListener('abort', () => reject(new Error('Ended')))),
    );
  // Not awaited here, since only the clearing below ends the request.
  const held = publisher.deadReckon(carol.id, [4.6, 52.6]);
  await publisher.clearLocation(carol.id);
  await held;
  // An aborted request is not kept for later, so nothing is left in the table and the queue has
  // sent nothing.
  expect([await LocalDatabase.getTable('locations').first(1), send.mock.calls]).toEqual([[], []]);
});
