/*
 * Plays whole downloads and deletions of offline parts against a pretended tile server. Messages
 * to the app land in `told`, from which `hear` takes them, and each request is noted in `asked`
 * before `answer` decides its status. The tile store is shared by all tests, so each scenario has
 * a layer id of its own and looks at the last part in the list, which is the newest.
 */
import { until } from '../../scripts/testing/until';
import { OfflineViewState, type Extent, type MapLayer, type PageMessage } from '../../src/data/drawings/pageContract';
import { createOfflineViews } from './offline';
import { tileLayer } from './tiles';
import { TileStore } from './tileStore';

const { DOWNLOADED, CANCELLED, ERROR } = OfflineViewState;
const DAY = 86_400_000;

const told: PageMessage[] = [];
// A navigator without `storage` makes the reported usage and quota undefined.
Object.assign(globalThis, { navigator: {}, ReactNativeWebView: { postMessage: (text: string) => told.push(JSON.parse(text)) } });
/**
 * Takes the message out once it is found, so that the next wait for the same type does not get an
 * old one.
 */
const hear = <Type extends PageMessage['type']>(type: Type) =>
  until(() => {
    const index = told.findIndex((message) => message.type === type);
    return index < 0 ? undefined : (told.splice(index, 1)[0] as Extract<PageMessage, { type: Type }>);
  });

/** What the server has for "z/x/y". */
let answer: (place: string) => number | Promise<number>;
const asked: string[] = [];
jest.spyOn(globalThis, 'fetch').mockImplementation(async (address) => {
  const place = String(address).replace('https://tiles.test/', '');
  asked.push(place);
  const status = await answer(place);
  // The time in the text shows later which download a tile came from. A status such as 204 allows
  // no body, hence null.
  return new Response(status === 200 ? `${place} at ${Date.now()}` : null, { status, headers: { 'Content-Type': 'image/png' } });
});

/**
 * Half the width of the Web Mercator square in metres, rounded down, so that the extent stays just
 * inside the world.
 */
const WORLD = 20_037_508;
const open = (id: string, extent: Extent = [-WORLD, -WORLD, WORLD, WORLD]) => {
  const layer: MapLayer = {
    id,
    name: id,
    protocol: 'xyz',
    projection: 'EPSG:3857',
    options: { direct: { url: 'https://tiles.test/{z}/{x}/{y}', minZoom: 0, maxZoom: 4 } },
  };
  const map = { getSize: () => [1, 1], getView: () => ({ calculateExtent: () => extent }) };
  const page = createOfflineViews(map as never, () => ({ layer, tiles: tileLayer(layer) }));
  return {
    ...page,
    /** Gives how it has ended. */
    keep: async (name: string) => {
      // Has to come before the download, which does nothing without an offer. The counts of the
      // answer go back unchanged, so all levels are wanted.
      page.createOfflineView();
      const { zoomTileCounts } = await hear('offlineViewCreated');
      // From here on the list holds only what this download asks for.
      asked.length = 0;
      page.downloadOfflineView({ name, zoomTileCounts });
      return (await hear('offlineViewDownloadCompleted')).state;
    },
    list: async () => {
      page.getOfflineViews();
      const { info = [] } = await hear('offlineViews');
      return info.map(({ name, state, upToZoomLevel }) => [name, state, upToZoomLevel]);
    },
  };
};

const textOf = async (key: string) => (await TileStore.tile(key))?.tile.text();

// A tile that the server does not have is a gap and leaves the part complete. A refusal is a
// failure: level 4 is then not whole, and 3 is the highest that is.
test.each([
  [204, DOWNLOADED, 4],
  [404, DOWNLOADED, 4],
  [410, DOWNLOADED, 4],
  [403, ERROR, 3],
])('a layer that answers %d for one tile', async (status, state, upTo) => {
  answer = (place) => (place === '4/9/10' ? status : 200);
  const page = open(`gap ${status}`);
  expect(await page.keep('Sea')).toBe(state);
  expect((await page.list()).at(-1)).toEqual(['Sea', state, upTo]);
});

test('a part that is kept again goes on where it was, and after a day each tile waits for its successor', async () => {
  answer = () => 200;
  const page = open('again');
  await page.keep('Town');
  await page.keep('Town');
  // All tiles are younger than a day, so the second download finds them and asks for nothing.
  expect(asked).toEqual([]);
  const old = await textOf('again/4/1/1');
  // A full day after the tiles were kept, none counts as young any more and each is asked for
  // again.
  const later = Date.now() + DAY;
  const clock = jest.spyOn(Date, 'now').mockReturnValue(later);
  answer = (place) => (place.startsWith('4/') ? 403 : 200);
  expect(await page.keep('Town')).toBe(ERROR);
  expect(await textOf('again/3/1/1')).toBe(`3/1/1 at ${later}`);
  // Level 4 is refused this time, and the old tile has to survive that. This is why the part ends
  // in an error and still reaches level 4.
  expect(await textOf('again/4/1/1')).toBe(old);
  expect((await page.list()).at(-1)).toEqual(['Town', ERROR, 4]);
  clock.mockRestore();
});

test('a cancelled part names the highest level that is there', async () => {
  const page = open('cancelled');
  answer = (place) => {
    // Levels come from low to high, so the first request for level 4 cancels when level 3 has been
    // handed out.
    if (place.startsWith('4/')) page.cancelDownloadOfflineView();
    return 200;
  };
  expect(await page.keep('Province')).toBe(CANCELLED);
  expect((await page.list()).at(-1)).toEqual(['Province', CANCELLED, 3]);
});

test('a full device ends a download early, and has room again', async () => {
  answer = () => 200;
  // Taken before the spy is set, so that the pretended version can still save for real.
  const { saveTile } = TileStore;
  const save = jest.spyOn(TileStore, 'saveTile');
  save.mockImplementation(async (key, tile) => {
    // Levels 0 to 2 fit and the first tile of level 3 does not, which is why the part reaches
    // level 2.
    if (key.startsWith('full/3')) throw new DOMException('Full', 'QuotaExceededError');
    // What has been kept free until then is large.
    expect((await TileStore.tile('reserve'))?.tile.size ?? 5e7).toBe(5e7);
    return saveTile(key, tile);
  });
  const page = open('full');
  expect(await page.keep('Country')).toBe(ERROR);
  expect(await TileStore.tile('reserve')).toBeUndefined();
  expect((await page.list()).at(-1)).toEqual(['Country', ERROR, 2]);
  save.mockRestore();
});

test('a deleted part leaves the tiles that another one needs, also when the page was left in the middle', async () => {
  answer = () => 200;
  const page = open('shared');
  await page.keep('World');
  await open('shared', [0, 0, WORLD, WORLD]).keep('East');
  // The first cleaning never ends, as if the page were closed after the part was marked and before
  // its tiles went. The next call is the real one again.
  jest.spyOn(TileStore, 'clean').mockReturnValueOnce(new Promise(() => {}));
  page.getOfflineViews();
  const { info = [] } = await hear('offlineViews');
  page.deleteOfflineView({ id: info.find(({ name }) => name === 'World')!.id });
  await until(async () => (await TileStore.views()).some(({ isDeleted }) => isDeleted));
  expect((await page.list()).map(([name]) => name)).not.toContain('World');

  // Opening anew takes up the deletion that was left. The record goes after the tiles, so its
  // absence means that the cleaning is done.
  open('shared');
  await until(async () => !(await TileStore.views()).some(({ isDeleted }) => isDeleted));
  // At level 4 the eastern part covers x from 8 to 15 and y from 0 to 7. The first two keys lie in
  // it; 10/8 is too far south, and 1/3 and 7/7 are too far west.
  const keys = ['shared/4/9/3', 'shared/4/10/7', 'shared/4/10/8', 'shared/4/1/3', 'shared/4/7/7'];
  const left = await Promise.all(keys.map(async (key) => !!(await TileStore.tile(key))));
  expect(left).toEqual([true, true, false, false, false]);
});
