/*
 * Follows the map inside Alice's page while Bob, who has a session but no page, walks, draws and
 * erases. Changes go in through Bob's requests or the server's control, and the tests wait until
 * the items held by the map itself show them. Alice, Bob and the server are shared and the tests
 * build on each other: the third takes Alice out of the group in which the first two work, and the
 * last brings in Frank on a page of his own.
 */
import type { Browser, Frame, Page } from 'playwright-core';
import { openApp } from '../scripts/testing/app';
import { launchChromium } from '../scripts/testing/chromium';
import { startServer, type Colleague, type TestServer } from '../scripts/testing/server';
import { drag } from '../scripts/testing/touch';
import { until } from '../scripts/testing/until';

const ALPHA = 'g1@group.localhost';
const BOB = 'bob@localhost/hh.test-bob';
const FILE = '9001@object.localhost';
const FIELDS =
  '<name>Fire.jpg</name><type>image/jpeg</type><mappable>True</mappable><latitude>52.378</latitude><longitude>4.909</longitude>';

let browser: Browser;
let server: TestServer;
let alice: Page;
let bob: Colleague;
let board: string;
let rootNodeId: number;
const outside: string[] = [];

beforeAll(async () => {
  [browser, server] = await Promise.all([launchChromium(), startServer()]);
  [alice, bob] = await Promise.all([openApp(browser, server, 'alice'), server.signIn('bob')]);
  await bob.connect();
  // Asks for the group's board, to which the drawings go, and its root folder, under which the
  // uploaded file is placed.
  const { reply } = await bob.post('/api/requestItems', { q: JSON.stringify({ [ALPHA]: {} }) });
  ({ map: board, rootNodeId } = reply.groups[ALPHA]);
  alice.on('request', (request) => {
    // Data and blob addresses need no network and are passed over; anything else that does not
    // begin with the server's address is noted.
    if (request.url().startsWith('http') && !request.url().startsWith(server.url)) outside.push(request.url());
  });
});
afterAll(() => Promise.all([browser.close(), server.stop()]));

/** What the page itself has on its surface: "id x y", to the metre. */
const shown = (map: Frame) =>
  map.evaluate(() => {
    const { items } = (window as any).bridge.whiteboard;
    return [...items.values()].map(({ id, parts }: any) => [id, ...parts[0][0].map(Math.round)].join(' ')) as string[];
  });

const openMap = async (): Promise<Frame> => {
  // A pattern and not the exact name, because the tab's name grows when there is something new.
  await alice.getByRole('tab', { name: /^Map/ }).click();
  const map = (await (await alice.waitForSelector('iframe')).contentFrame())!;
  // The frame is there before its script has set up the whiteboard, and `shown` would fail until
  // then.
  await map.waitForFunction(() => (window as any).bridge?.whiteboard);
  return map;
};

/** Waits until what is shown has changed as wanted; gives how long that took. */
const untilShown = async (map: Frame, isSo: (items: string[]) => boolean) => {
  const start = performance.now();
  await until(async () => isSo(await shown(map)));
  return performance.now() - start;
};
/**
 * The space after the id matters: without it "new" would also match an item called "newer".
 */
const has = (id: string) => (items: string[]) => items.some((item) => item.startsWith(`${id} `));
const lacks = (id: string) => (items: string[]) => !has(id)(items);

const walk = (lon: number) => bob.post('/api/session/own_location', JSON.stringify({ lat: 52.378, lon, mode: 'auto', source: 'gps' }));
const draw = (id: string) =>
  bob.post('/api/objects/whiteboard/update', {
    jid: board,
    item: `<item id="${id}"><feature xmlns="ostrevan:wb"><text value="Here"><coordinates>4.91,52.378</coordinates><properties><type>text</type></properties></text></feature></item>`,
  });
const erase = (item: string) => bob.post('/api/objects/whiteboard/annotation/remove', { jid: board, item });
const upload = () => {
  const nodes = JSON.stringify([{ nodeId: 9001, parentNodeId: rootNodeId, owner: ALPHA, tree_path: [9001, rootNodeId] }]);
  const object = `<object id="${FILE}">${FIELDS}<nodes>${nodes}</nodes></object>`;
  return server.control('push', {
    frame: `<message><event><items node="group:${ALPHA}:objects?type=share"><item>${object}</item></items></event></message>`,
  });
};

test('an open map shows within a second where a colleague walks, what he draws and the files with a place', async () => {
  await alice.getByRole('button', { name: 'Alpha Team', exact: true }).click();
  const map = await openMap();
  // Five durations come together here: three steps, a drawing and a file. The third smallest is
  // checked, so 90, 120, 200, 1500 and 3000 would pass with 200.
  const times: number[] = [];
  for (const lon of [4.908, 4.909, 4.91]) {
    // Bob's mark keeps its id as he moves, so a new position is recognised by a line that was not
    // there before.
    const before = await shown(map);
    await walk(lon);
    times.push(await untilShown(map, (items) => items.some((item) => item.startsWith(BOB) && !before.includes(item))));
  }
  await draw('new');
  times.push(await untilShown(map, has('new')));
  await upload();
  times.push(await untilShown(map, has(FILE)));
  // The machine may be busy at one moment, but not all the time.
  expect(times.sort((a, b) => a - b)[2]).toBeLessThan(1000);
  await erase('new');
  await untilShown(map, lacks('new'));
});

test('after a tunnel the map stands as things stand now, and nobody had to touch it', async () => {
  const map = await openMap();
  await draw('old');
  await untilShown(map, has('old'));
  // Offline comes first, so that the page cannot connect again before Bob has made his changes.
  await alice.context().setOffline(true);
  await server.control('drop', { user: 'alice' });
  await Promise.all([erase('old'), draw('young'), walk(4.911)]);
  await alice.context().setOffline(false);
  await Promise.all([untilShown(map, lacks('old')), untilShown(map, has('young'))]);
});

test('who has left a set sees nothing of it any more, and the map asks nobody outside for anything', async () => {
  await server.control('join', { user: 'alice', set: ALPHA, affiliation: 'none' });
  // The old frame must be gone first, or `openMap` could take hold of it instead of the new one.
  await alice.waitForSelector('iframe', { state: 'detached' });
  const map = await openMap();
  await Promise.all([draw('secret'), walk(4.912)]);
  // Alice's own mark shows that the new map has been filled. Before that, finding nothing of Bob's
  // would prove nothing.
  await untilShown(map, (items) => items.some((item) => item.startsWith('alice@')));
  // Looks for Bob himself, the drawing left by the test before, the new one and the file.
  expect((await shown(map)).filter((item) => /^(bob|young|secret|9001)/.test(item))).toEqual([]);
  expect(outside).toEqual([]);
});

test('a silent map service keeps no call for help away, also after the map was moved and the line was cut', async () => {
  // The server itself says nothing: what a test holds back in the browser takes no connection there.
  await server.control('spoil', { path: '/tiles/*', status: 503, delay: 1e9, times: 1e9 });
  const frank = await openApp(browser, server, 'frank');
  // Set up before the tab is pressed, or the first request for a tile could be missed.
  const asked = frank.waitForRequest('**/tiles/**');
  await frank.getByRole('tab', { name: /^Map/ }).click();
  await asked;
  // Moving the map makes it want further tiles, while the first ones are still without an answer.
  await drag(frank.frameLocator('iframe').locator('#ol'), { x: 100, y: 250 });
  await server.control('drop', { user: 'frank' });
  // Called after the cut, so the alert can reach Frank only if the app connects anew although the
  // tiles are still being waited for.
  await server.control('emergency', { user: 'bob', set: ALPHA });
  await frank.getByRole('dialog', { name: 'Emergency Alert' }).getByText('Bob').waitFor();
});
