/*
 * Checks tracking from end to end: the app runs as carol against a test server, and grace, a
 * colleague with a connection of her own, receives what others would see. Fixes are fed in by hand
 * and the device's tracking module is spied on. The tests share one store, server and session, so
 * those about tracking first set the mode that they start from.
 */
import { signInApp, until } from '../../../scripts/testing/appSession';
import { startServer, type Colleague, type TestServer } from '../../../scripts/testing/server';
import type { Connection } from '../connection';
import { TRACKING_AUTO, TRACKING_INCOGNITO, TRACKING_MANUAL, TRACKING_TACTICAL } from './slices';
import { AppStore } from '../../root/store';
import { DeviceLocationModule } from '../../platform/deviceLocation';
import { reportFix } from '../../platform/locationTypes';
import { dialogs } from '../../platform/overlays';
import { Permissions } from '../../platform/permissions';
import { LocalDatabase } from '../../net/database';
import { processOfflineQueue } from '../../net/queue';
import { XmppClient } from '../../net/xmpp/client';
import { restoreTracking } from './connect';
import { Subscriptions } from './subscriptions';
import { checkTrackingMode, setTrackingMode } from './tracking';

const { dispatch, getState } = AppStore;
const team = 'g1@group.localhost';
const bob = 'bob@localhost/hh.bob';

let server: TestServer;
let carol: Awaited<ReturnType<typeof signInApp>>;
let grace: Colleague;

const settings = () => LocalDatabase.getTable('settings');
const tracking = jest.spyOn(DeviceLocationModule, 'startLocationTracking');
const stopping = jest.spyOn(DeviceLocationModule, 'stopLocationTracking');
/**
 * The interval of the latest start of tracking; undefined if there was none since the calls were
 * last cleared.
 */
const interval = () => tracking.mock.lastCall?.[0].interval;
/**
 * Only the longitude varies, so that it tells the fixes apart in what arrives.
 */
const walk = (longitude: number) => reportFix({ longitude, latitude: 52, heading: 0, speed: 1, accuracy: 5, altitude: 0 });

beforeAll(async () => {
  server = await startServer();
  grace = await server.signIn('grace');
  await grace.connect();
  await grace.post('/api/session/subscribe', JSON.stringify({ presence: [team], location: [team], initial: true }));
  carol = await signInApp(server, 'carol');
  await carol.connect();
  // Permissions count as granted from here on, so that no dialog holds up a change of mode. One
  // test takes one away again in order to be asked.
  for (const permission of Object.values(Permissions)) await settings().set(permission, true);
});
afterAll(async () => {
  // Tracking has to end before the connection and the server do.
  await setTrackingMode(TRACKING_MANUAL);
  await carol.disconnect();
  await server.stop();
});
// Forgets the calls but leaves the spies in place.
beforeEach(() => jest.clearAllMocks());

test('I see where my colleagues are, and that they come and go', async () => {
  dispatch(Subscriptions.subscribe({ presence: [team], location: [team] }, true, 'map'));
  await until(({ resources }) => resources[bob]?.presence === 'online' && resources[bob].lat);
  await server.control('walk', { user: 'bob', lat: 52.1, lon: 4.1 });
  await until(({ resources }) => resources[bob].lat === 52.1);
  await server.control('appear', { user: 'bob', presence: 'offline' });
  // Going offline removes a colleague's device from the store altogether.
  await until(({ resources }) => !resources[bob]);
});

test('my colleagues see where I am, and no more once I have disabled it', async () => {
  await setTrackingMode(TRACKING_AUTO);
  walk(4.25);
  expect(await grace.frame('<geoloc>', carol.id)).toContain('<lon>4.25</lon>');
  expect(getState().resources[carol.id]).toMatchObject({ lon: 4.25, mode: 'auto' });
  expect(await settings().get('location')).toMatchObject({ lon: 4.25 });
  await setTrackingMode(TRACKING_INCOGNITO);
  await grace.frame('<retract', carol.id);
  // My own device stays in the store when it is withdrawn and only loses its place.
  await until(({ resources }) => resources[carol.id].lon === undefined);
});

test('how often the phone looks for its position follows the mode and my sets', async () => {
  await setTrackingMode(TRACKING_AUTO);
  expect([interval(), getState().trackingModeTactical]).toEqual([60_000, false]);
  await setTrackingMode(TRACKING_TACTICAL);
  expect([interval(), getState().trackingModeTactical]).toEqual([5_000, true]);
  // Back to the long interval first: otherwise the wait below would be over without the new set
  // having any effect.
  await setTrackingMode(TRACKING_AUTO);
  await server.control('join', { user: 'carol', set: 'g2@group.localhost', affiliation: 'member' });
  await until(() => interval() === 5_000);
  await setTrackingMode(TRACKING_MANUAL);
  expect(stopping).toHaveBeenCalled();
  expect(getState().trackingMode).toBe(TRACKING_MANUAL);
});

test('a choice that was overtaken while the user was asked has no effect', async () => {
  await setTrackingMode(TRACKING_INCOGNITO);
  await settings().delete(Permissions.ACCESS_FINE_LOCATION);
  jest.clearAllMocks();
  // Not awaited, since it goes on only when the dialog is answered further down.
  const automatic = setTrackingMode(TRACKING_AUTO);
  const again = checkTrackingMode();
  await until(() => dialogs.entries().length);
  // The manual choice is made while the question is still open, and the consent follows only after
  // it.
  const manual = setTrackingMode(TRACKING_MANUAL);
  const [{ id, value }] = dialogs.entries();
  dialogs.remove(id);
  value.buttons[0].onPress?.();
  await Promise.all([automatic, again, manual]);
  expect(getState().trackingMode).toBe(TRACKING_MANUAL);
  expect(tracking).not.toHaveBeenCalled();
  // The consent itself is kept, although the mode that it was asked for never starts.
  expect(await settings().get(Permissions.ACCESS_FINE_LOCATION)).toBe(true);
});

test('a choice that is made while a connect restores the last one holds', async () => {
  await setTrackingMode(TRACKING_AUTO);
  // The restoring runs on unawaited, so the choice on the next line falls into the middle of it.
  restoreTracking({ isWanted: () => true } as Connection);
  await setTrackingMode(TRACKING_MANUAL);
  await checkTrackingMode();
  expect(getState().trackingMode).toBe(TRACKING_MANUAL);
});

test('a position that is set by hand on another screen stops the phone from reporting its own', async () => {
  await setTrackingMode(TRACKING_AUTO);
  const geoloc = {
    full_jid: carol.id,
    locations: [{ timestamp: new Date().toISOString(), mode: 'manual', source: 'user', lat: 50, lon: 5 }],
  };
  // Posted straight to the server, past the app's own publishing: the app can learn of it only
  // through its connection, as it would from another screen.
  await fetch(`${server.url}/api/session/location`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
    body: new URLSearchParams({ geoloc: JSON.stringify(geoloc) }).toString(),
  });
  await until(({ resources, trackingMode }) => resources[carol.id].lat === 50 && trackingMode === TRACKING_MANUAL);
});

test('without a connection positions wait, go out together and in order, and none from before I have withdrawn mine', async () => {
  await setTrackingMode(TRACKING_AUTO);
  await carol.disconnect();
  // Reads what is kept without removing it; 999 is more than this test ever stores.
  const waiting = async () => (await LocalDatabase.getTable('locations').first(999)).map(({ value }) => JSON.parse(value));
  walk(4.5);
  await until(async () => (await waiting()).length === 1);
  // Makes the request of the withdrawal fail, so that the withdrawal has to be kept as well.
  await server.control('spoil', { path: '/api/session/location', status: 0 });
  await setTrackingMode(TRACKING_INCOGNITO);
  // The single row is now the withdrawal, which has no `locations`; the position 4.5 from before
  // it is gone.
  await until(async () => (await waiting()).length === 1 && !(await waiting())[0].locations);
  await setTrackingMode(TRACKING_AUTO);
  const send = jest.spyOn(XmppClient, 'sendLocation');
  // 150 positions behind the withdrawal make 151 rows, more than one portion of 100.
  for (let i = 1; i <= 150; i++) walk(5 + i / 1000);
  await until(async () => (await waiting()).length === 151);
  await carol.connect();
  processOfflineQueue();
  // The first fix, 5 + 1/1000, shows that the oldest one leads the first frame.
  await grace.frame('<geoloc>', carol.id, '<lon>5.001<');
  await until(async () => (await waiting()).length === 0);
  // The first portion begins with the withdrawal, which is taken alone and, as newer rows follow,
  // deleted without being sent. The 150 positions that remain then go out as 100 and 50.
  expect(send.mock.calls.map(([{ locations = [] }]: any) => locations.length)).toEqual([100, 50]);
});
