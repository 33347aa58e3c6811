/*
 * Checks what alice can do with drawings on a shared map while bob, who has no page and speaks to
 * the server directly, puts them there and changes them. The map's frame, its board and the home
 * of the team are set up once in beforeAll; draw writes an item, tap finds it on alice's screen,
 * and stored and becomes look at what the server holds. The tests share one page and one board, so
 * a drawing that is left over is still there for those that follow.
 */
import type { Browser, Frame, Locator, Page } from 'playwright-core';
import { openApp } from '../scripts/testing/app';
import { launchChromium } from '../scripts/testing/chromium';
import { startServer, type Colleague, type TestServer } from '../scripts/testing/server';
import { fingersOn, reach, tapTwice } from '../scripts/testing/touch';
import { until } from '../scripts/testing/until';

const ALPHA = 'g1@group.localhost';

let browser: Browser;
let server: TestServer;
let alice: Page;
let map: Frame;
let surface: Locator;
let bob: Colleague;
let board: string;
let home: { latitude: number; longitude: number };

beforeAll(async () => {
  [browser, server] = await Promise.all([launchChromium(), startServer()]);
  [alice, bob] = await Promise.all([openApp(browser, server, 'alice'), server.signIn('bob')]);
  const { reply } = await bob.post('/api/requestItems', { q: JSON.stringify({ [ALPHA]: {} }) });
  home = reply.groups[ALPHA];
  board = reply.groups[ALPHA].map;
  // A locator looks its element up at each use, so this one can be made before the map is open and
  // still holds when the iframe is replaced.
  surface = alice.frameLocator('iframe').locator('#ol');
  await alice.getByRole('button', { name: 'Alpha Team', exact: true }).click();
  await alice.getByRole('tab', { name: /^Map/ }).click();
  map = (await (await alice.waitForSelector('iframe')).contentFrame())!;
  await map.waitForFunction(() => (window as any).bridge?.whiteboard);
  await button('Move, Pan Tool').click();
});
afterAll(() => Promise.all([browser.close(), server.stop()]));

/**
 * A string has to match the whole name, so 'Lock Selection' does not also find 'Unlock Selection';
 * a pattern matches as it is written.
 */
const button = (name: string | RegExp) => alice.getByRole('button', { name, exact: true });

type Properties = Record<string, string | number | boolean>;
const TYPES = { string: 'str', number: 'int', boolean: 'bool' } as Record<string, string>;

/** Bob puts an icon on the map, or changes it. */
const draw = (id: string, place: string, properties: Properties = {}) => {
  // What is passed in comes last and so overrides the defaults; { lock: true } ends up as a lock
  // element of type bool.
  const fields = Object.entries({ type: 'icon', color: 'FF0000', ...properties });
  const text = fields.map(([name, value]) => `<${name} data_type="${TYPES[typeof value]}">${value}</${name}>`).join('');
  const icon = `<icon uri="red.png"><coordinates>${place}</coordinates><label>${id}</label><properties>${text}</properties></icon>`;
  return bob.post('/api/objects/whiteboard/update', {
    jid: board,
    item: `<item id="${id}"><feature xmlns="ostrevan:wb">${icon}</feature></item>`,
  });
};

/** What the server has of a drawing; nothing once it is gone. */
const stored = async (id: string) => {
  const { reply } = await bob.get(`/api/objects/whiteboard?jid=${encodeURIComponent(board)}`);
  // The s flag lets the match run over line breaks, and the lazy part stops at the first closing
  // tag. The id goes into the pattern as it is, so it must hold no special characters.
  return new RegExp(`<item id="${id}".*?</item>`, 's').exec(reply)?.[0];
};
const becomes = (id: string, text: string) => until(async () => !!(await stored(id))?.includes(text));

/** Taps where a drawing lies, once the page has it. The map has been opened at the home of the team, and stays there. */
const tap = async (id: string) => {
  const place = await map.waitForFunction(
    ({ wanted, home }) => {
      const { items, view } = (window as any).bridge.whiteboard;
      const item = items.get(wanted);
      if (!item) return undefined;
      const metresPerDegree = 111319.49079327358;
      const north = (Math.log(Math.tan(((90 + home.latitude) * Math.PI) / 360)) * 180 * metresPerDegree) / Math.PI;
      // Metres on the map for one pixel, about 1.19 at zoom 17; there the 0.003 degrees between
      // HERE and THERE make some 280 pixels.
      const resolution = (360 * metresPerDegree) / 256 / 2 ** view.getZoom();
      const [x, y] = item.parts[0][0];
      // The screen counts downwards and the map northwards, hence the minus. The result is used as
      // a position on #ol, which holds as long as that fills the frame.
      return { x: innerWidth / 2 + (x - home.longitude * metresPerDegree) / resolution, y: innerHeight / 2 - (y - north) / resolution };
    },
    { wanted: id, home },
  );
  await surface.tap({ position: (await place.jsonValue())! });
};

// On the water, where nothing else lies.
const HERE = '4.9080,52.3796';
const THERE = '4.9110,52.3796';

test('in a mixed selection, what others have locked or protected stays as it is', async () => {
  // All three lie on one spot, so a single tap selects them together.
  await draw('locked', HERE, { lock: true });
  await draw('protected', HERE, { QM_READ_ONLY: true });
  await draw('free', HERE);
  await tap('free');
  await alice.getByText('3 selected items').waitFor();
  await alice.screenshot({ path: 'e2e/pictures/map mixed selection.png' });
  await button('Delete Selection').click();
  await until(async () => !(await stored('free')));
  await alice.getByText('2 selected items').waitFor();

  await button('Unlock Selection').click();
  await becomes('locked', '<lock data_type="bool">false</lock>');
  await button('Delete Selection').click();
  await until(async () => !(await stored('locked')));
  await alice.getByRole('heading', { name: 'protected' }).waitFor();
  expect(await button(/Selection/).count()).toBe(0);
  expect(await stored('protected')).toContain('QM_READ_ONLY');
  // It was drawn without a lock, so a lock element here would mean that unlocking had written to
  // it.
  expect(await stored('protected')).not.toContain('lock');
  await button('Close').click();
});

test('a glove that taps twice ends a line, and does not lock it with the button that comes next', async () => {
  await button('Drawing Tools').click();
  await button('Line').click();
  for (const x of [100, 300]) await surface.tap({ position: { x, y: 250 } });
  // The second tap may fall on a button that has come up in the meantime; that Lock Selection is
  // still on offer shows that it locked nothing.
  await tapTwice(button('Done'));
  await button('Lock Selection').waitFor();
  await button('Delete Selection').click();
});

test('what is selected follows what others do to it', async () => {
  await draw('valve', THERE);
  await tap('valve');
  await alice.getByRole('heading', { name: 'valve' }).waitFor();
  await alice.getByText(/^bob .*ago/i).waitFor();
  await draw('valve', THERE, { lock: true });
  // Alice touches nothing here: the button has to go because of bob's change alone.
  await button('Delete Selection').waitFor({ state: 'detached' });
  await button('Unlock Selection').click();
  await becomes('valve', '<lock data_type="bool">false</lock>');

  await button('Set Notes').click();
  await button(/^Notes/).click();
  await alice.getByRole('textbox').fill('Opens to the left\nKey at the gate');
  // Two windows can show this button at once, so the last one is pressed first and the remaining
  // one after it.
  await button('Confirm').last().click();
  await button('Confirm').click();
  await becomes('valve', 'Opens to the left');
  await alice.getByText('Key at the gate').waitFor();
  await alice.screenshot({ path: 'e2e/pictures/map selection.png' });
});

test('a colleague on the map can be followed, and written to', async () => {
  await bob.connect();
  await bob.post('/api/session/own_location', JSON.stringify({ lat: 52.3796, lon: 4.9095, mode: 'auto', source: 'gps' }));
  await tap(`${bob.jid}/${bob.resource}`);
  await alice.getByRole('heading', { name: 'Bob' }).waitFor();
  await button('Follow').click();
  await button('Unfollow').click();
  await button('Message').click();
  await alice.getByRole('textbox').fill('Where are you?');
  await button('Send').click();
  await bob.frame('Where are you?');
});

test('a finger that rests on the map brings a menu, and picks nothing from it when it is lifted', async () => {
  // The test before ends with a message being written, so the map is opened again and its frame
  // fetched anew.
  await alice.getByRole('tab', { name: /^Map/ }).click();
  map = (await (await alice.waitForSelector('iframe')).contentFrame())!;
  await map.waitForFunction(() => (window as any).bridge?.whiteboard);
  const touch = await fingersOn(alice);
  await touch('touchStart', await reach(surface, { x: 180, y: 260 }));
  // The finger is still down here. That Close can be pressed after it is lifted shows that the
  // menu has stayed.
  await button('Copy coordinates to clipboard').waitFor();
  await touch('touchEnd');
  await button('Close').click();
  await button('Copy coordinates to clipboard').waitFor({ state: 'detached' });
});
