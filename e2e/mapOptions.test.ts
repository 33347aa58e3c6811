/*
 * Drives the map and its options in a real browser against a test server, and judges the outcome
 * partly by colour, either of a pixel on the map's canvas or of a picture the server has stored.
 * The browser, the server and the page of alice are started once and shared, so what one test
 * leaves open, offline or rerouted is met by the next. The map lives in an iframe: openMap yields
 * its frame, goTo moves it, and shows waits for what its middle looks like.
 */
import type { Browser, Frame, Page } from 'playwright-core';
import { openApp } from '../scripts/testing/app';
import { launchChromium } from '../scripts/testing/chromium';
import { startServer, type TestServer } from '../scripts/testing/server';
import { holdBack, notice, press } from '../scripts/testing/steps';
import { toLonLat } from '../server/town';

/** As the sample town is drawn, by day and at night. */
const WATER = [168, 208, 230];
const DARK_WATER = [12, 44, 64];
const HOSE = [255, 0, 0];
const ON_THE_HOSE = [4.90885, 52.37809];
const [ON_THE_RIVER, IN_TOWN] = [toLonLat([-20, 180]), toLonLat([-105, -150])];

let browser: Browser;
let server: TestServer;
let alice: Page;

beforeAll(async () => {
  [browser, server] = await Promise.all([launchChromium(), startServer()]);
  alice = await openApp(browser, server, 'alice');
  await press(alice, 'Alpha Team');
});
afterAll(() => Promise.all([browser.close(), server.stop()]));

/**
 * The frame is of use only once its bridge has a whiteboard, which goTo reads. It is tied to its
 * iframe, so it has to be fetched again whenever the iframe has gone.
 */
const openMap = async (): Promise<Frame> => {
  await alice.getByRole('tab', { name: /^Map/ }).tap();
  const map = (await (await alice.waitForSelector('iframe')).contentFrame())!;
  await map.waitForFunction(() => (window as any).bridge?.whiteboard);
  return map;
};

/** The map glides there, and tells the app where it is only when it has reached the zoom. */
const goTo = async (map: Frame, place: number[], zoom: number) => {
  await map.evaluate(([to, level]) => (window as any).bridge.panToCoordinates(to, level), [place, zoom] as const);
  // A map that is already at this zoom passes at once, perhaps still on its way, so whoever needs
  // the place itself goes on to wait with shows.
  await map.waitForFunction((level) => (window as any).bridge.whiteboard.view.getZoom() === level, zoom);
};

/** Waits until the middle of the map is water, or town. */
const shows = (map: Frame, isWater: boolean, colour = WATER) =>
  map.waitForFunction(
    ([water, wanted]) => {
      const canvas = document.querySelector<HTMLCanvasElement>('.ol-layers canvas');
      if (!canvas?.width) return false;
      const [x, y] = [canvas.width / 2, canvas.height / 2];
      const colour = [...canvas.getContext('2d')!.getImageData(x, y, 1, 1).data].slice(0, 3);
      // The largest difference in one channel decides. Town needs more than 20 and a bright pixel:
      // black is 230 away from WATER, but its lowest channel is 0, so it is not taken for town.
      // From 8 to 20 it is neither, and the wait goes on.
      const gap = Math.max(...colour.map((part, index) => Math.abs(part - water[index])));
      // Where no tile is there is nothing but black.
      return wanted ? gap < 8 : gap > 20 && Math.min(...colour) > 120;
    },
    [colour, isWater] as const,
  );

/** The colours of a stored picture, at places counted from its middle. */
const coloursOf = async (picture: Buffer, places: number[][]) => {
  const page = await browser.newPage();
  const colours = await page.evaluate(
    async ([content, spots]) => {
      const image = new Image();
      image.src = `data:image/png;base64,${content}`;
      // Until it is decoded, the image has no size to give the canvas and nothing to draw.
      await image.decode();
      const context = Object.assign(document.createElement('canvas'), { width: image.width, height: image.height }).getContext('2d')!;
      context.drawImage(image, 0, 0);
      return spots.map(([x, y]) => [...context.getImageData(image.width / 2 + x, image.height / 2 + y, 1, 1).data].slice(0, 3));
    },
    [picture.toString('base64'), places] as const,
  );
  await page.close();
  return colours;
};

test('a snapshot shows the town and what is drawn on it, and others find it among the files', async () => {
  const map = await openMap();
  const grace = await server.signIn('grace');
  await grace.connect();
  // Once around the world: the same place.
  await goTo(map, [ON_THE_HOSE[0] + 360, ON_THE_HOSE[1]], 17);

  await press(alice, 'Options', 'Snapshot', 'Take Snapshot');
  const folder = await grace.frame('<name>Snapshots</name>');
  // The frame may carry its JSON with the quotes written as entities, so those are undone before
  // the id is read. The id then helps to pick out the frame about the picture.
  const [, node] = /"nodeId": ?(\d+)/.exec(folder.replaceAll('&quot;', '"').replaceAll('&#34;', '"'))!;
  const picture = await grace.frame('<name>Snapshot-Alpha Team-', node);
  const [, uri] = /<uri>([^<]+)/.exec(picture)!;
  // Fetched outside the browser, so the cookie has to be given by hand; it is that of grace, not
  // of alice, who took the picture.
  const stored = await fetch(`${server.url}/api/objects/dl/${uri}`, { headers: { cookie: grace.cookie() } });
  const [middle, river] = await coloursOf(Buffer.from(await stored.arrayBuffer()), [
    [0, 0],
    [-50, -120],
  ]);
  expect(middle).toEqual(HOSE);
  expect(river).toEqual(WATER);
});

test('a late answer to an address search does not replace a newer one', async () => {
  await openMap();
  const search = async (text: string) => {
    await alice.getByRole('dialog').getByRole('textbox').fill(text);
    await press(alice, 'Confirm');
  };
  const answer = await holdBack(alice, '**/geocode/search*');
  await press(alice, 'Options', 'Find on Map', 'Lookup Address');
  // Set up before the search so that the answer cannot slip by; the text in the request's body
  // tells it from the newer one.
  const late = alice.waitForResponse((response) => !!response.request().postData()?.includes('Rope'));
  await search('Rope');
  await press(alice, 'Lookup Address');
  await search('Salt Lane 3');
  const found = alice.getByRole('button', { name: /Salt Lane 3/ });
  await found.waitFor();
  answer();
  await (await late).finished();
  // What is asked for now comes only after that has been shown.
  await alice.evaluate(async () => {
    await (await fetch('/version.txt')).text();
    await new Promise(requestAnimationFrame);
  });
  await found.waitFor();
  // Counting does not wait, so it tells something only after the steps above have given the late
  // answer time to show.
  expect(await alice.getByText(/Rope Street/).count()).toBe(0);
  await press(alice, 'Close');
});

test('the ground comes also when layers above it never answer', async () => {
  const map = await openMap();
  // A handler that neither answers a request nor passes it on leaves it hanging.
  await alice.route('**/silent/**', () => {});
  let waiting = 0;
  let most = 0;
  // Since nothing is answered, a request leaves the count only by failing, as when the map gives
  // it up; most keeps the highest count reached.
  alice.on('request', (request) => request.url().includes('silent') && (most = Math.max(most, ++waiting)));
  alice.on('requestfailed', (request) => request.url().includes('silent') && waiting--);
  const options = { direct: { url: '/silent/{z}/{x}/{y}' } };
  const layers = ['one', 'other'].map((id) => ({ id, name: id, protocol: 'xyz', projection: 'EPSG:3857', options }));
  const tell = (operation: string, given: unknown) =>
    map.evaluate(([name, text]) => (window as any).bridge[name](text), [operation, JSON.stringify(given)] as const);
  for (const layer of layers) await tell('addOverlayLayer', layer);
  // On the way they are asked for more tiles than the map has places for.
  for (const zoom of [14, 15, 16, 17, 18, 19]) {
    const ground = alice.waitForResponse((response) => response.url().includes(`/tiles/light/${zoom}/`));
    // Each level also moves on, from 0 at level 14 by 3000 a time to 15000 at level 19, so new
    // tiles are needed.
    await goTo(map, toLonLat([3000 * (zoom - 14), 3000]), zoom);
    await ground;
  }
  // The map waits for so many in all.
  expect(most).toBeLessThan(16);
  for (const { id } of layers) await tell('removeOverlayLayer', id);
});

test('a part of the map is kept for a tunnel, at each chosen level, and gets newer with the server’s', async () => {
  await goTo(await openMap(), toLonLat([-60, 0]), 16);
  await press(alice, 'Options', 'Download Map');
  await alice.getByRole('textbox').fill('Quay');
  await alice.getByRole('radio', { name: /^17/ }).tap();
  // A short cut costs a pause, not the map.
  await alice.context().setOffline(true);
  // Listening starts before the download does, and the connection comes back only after a request
  // for a tile has really failed.
  const lost = alice.waitForEvent('requestfailed', (request) => request.url().includes('/tiles/'));
  await press(alice, 'Start Download');
  await lost;
  await alice.context().setOffline(false);
  await notice(alice, 'Downloaded Offline Map "Quay"');
  await press(alice, 'Close');

  // Leaving the tab removes the iframe, and waiting for that keeps openMap from finding the old
  // one. The new frame has nothing left of what the old one held in memory.
  const reopenMap = async () => {
    await alice.getByRole('tab', { name: /^Groups/ }).tap();
    await alice.waitForSelector('iframe', { state: 'detached' });
    return openMap();
  };
  await alice.context().setOffline(true);
  const map = await reopenMap();
  for (const zoom of [16, 17]) {
    await goTo(map, ON_THE_RIVER, zoom);
    await shows(map, true);
    await goTo(map, IN_TOWN, zoom);
    await shows(map, false);
  }

  await alice.context().setOffline(false);
  // The page asks for light tiles and gets dark ones under the same address, as if the server had
  // newer ones.
  await alice.route('**/tiles/light/**', (route) => route.continue({ url: route.request().url().replace('light', 'dark') }));
  await goTo(map, ON_THE_RIVER, 16);
  await shows(await reopenMap(), true, DARK_WATER);
  await alice.unroute('**/tiles/light/**');
  // With the detour gone and no connection, dark water can only come from what has been kept on
  // this side.
  await alice.context().setOffline(true);
  await shows(await reopenMap(), true, DARK_WATER);

  await press(alice, 'Options', 'Offline Maps', 'Delete, Quay', 'Confirm');
  await alice.getByText('You have no offline maps.').waitFor();
  await press(alice, 'Close');
  await alice.context().setOffline(false);
});
