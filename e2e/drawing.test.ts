/*
 * Draws on a group's shared map by touch as Alice and checks on Bob's page that the same drawings
 * arrive, while Carol has no page and posts to the server directly. Drawings are read from the
 * whiteboard's items inside the iframe, not from pixels, and sees repeats that reading until a
 * condition holds. The pages are opened once and stay open for all tests, so selection, zoom and
 * drawings carry over from one test to the next. That is why tests compare with the ids known at
 * their start and tidy up at their end.
 */
import type { Browser, Frame, Locator, Page } from 'playwright-core';
import { openApp } from '../scripts/testing/app';
import { launchChromium } from '../scripts/testing/chromium';
import { startServer, type Colleague, type TestServer } from '../scripts/testing/server';
import { drag, fingersOn, reach, type Place } from '../scripts/testing/touch';
import { until } from '../scripts/testing/until';

/**
 * place is the first point of the drawing as rounded map coordinates joined by a comma, so 10.4
 * and 20.6 give "10,21". A move shows as a change of this text.
 */
type Drawn = { id: string; type: string; place: string };
type Person = {
  page: Page;
  map: Frame;
  /** The map, or the image that is drawn on. */
  surface: Locator;
  /**
   * way is the distance to travel from the start, not the point to end at.
   */
  stroke: (from: Place, way: Place) => Promise<void>;
  drawings: () => Promise<Drawn[]>;
};

/** Water, on which nothing has been drawn yet. */
const WATER = [4.9095, 52.3805];

let browser: Browser;
let server: TestServer;
let alice: Person;
let bob: Person;
let carol: Colleague;
/**
 * The id of the group's map, which beforeAll fetches and which addresses the items that Carol
 * posts.
 */
let board: string;

/**
 * Runs inside the iframe. While the bridge or its whiteboard isn't there yet the result is an
 * empty list, so callers can simply ask again.
 */
const drawingsOf = (map: Frame): Promise<Drawn[]> =>
  map.evaluate(() =>
    [...((window as any).bridge?.whiteboard?.items.values() ?? [])]
      .filter(({ layer, type }) => layer.id === 'annotations' && type !== 'resource' && type !== 'file')
      .map(({ id, type, parts }) => ({ id, type, place: parts[0][0].map(Math.round).join() })),
  );

/** Somebody with the map of the same group before them. */
const openMap = async (name: string): Promise<Person> => {
  const page = await openApp(browser, server, name);
  await page.getByRole('button', { name: 'Alpha Team', exact: true }).click();
  await page.getByRole('tab', { name: /^Map/ }).click();
  const map = (await (await page.waitForSelector('iframe')).contentFrame())!;
  // People and files may stand there before the drawings have come.
  await until(async () => (await drawingsOf(map)).length);
  // The place goes in as an argument because the function runs in the frame and can't see WATER.
  // All later positions in pixels count on this centre and on zoom 17.
  await map.evaluate((place) => (window as any).bridge.panToCoordinates(place, 17), WATER);
  await map.waitForFunction(() => (window as any).bridge.whiteboard.view.getZoom() === 17);
  // From now on a tap selects.
  await page.getByRole('button', { name: 'Pan Tool' }).click();
  // A locator is looked up anew at each use, so strokes also land on an image opened later, while
  // map and drawings stay with the frame found above.
  const surface = page.frameLocator('iframe').locator('#ol');
  const fingers = await fingersOn(page);
  return {
    page,
    map,
    surface,
    async stroke(from, way) {
      const { x, y } = await reach(surface, from);
      await fingers('touchStart', { x, y });
      // Four equal steps: a way of 110 by 80 moves the finger on by 27.5 and 20 each time, ending
      // exactly at the full distance.
      for (const share of [0.25, 0.5, 0.75, 1]) await fingers('touchMove', { x: x + share * way.x, y: y + share * way.y });
      await fingers('touchEnd');
    },
    drawings: () => drawingsOf(map),
  };
};

beforeAll(async () => {
  [browser, server] = await Promise.all([launchChromium(), startServer()]);
  [alice, bob, carol] = await Promise.all([openMap('alice'), openMap('bob'), server.signIn('carol')]);
  // The group is asked for with an empty object, and the reply names its map.
  const { reply } = await carol.post('/api/requestItems', { q: JSON.stringify({ 'g1@group.localhost': {} }) });
  board = reply.groups['g1@group.localhost'].map;
});
afterAll(() => Promise.all([browser.close(), server.stop()]));

/** Waits until somebody's map shows what is looked for. */
const sees = <T>({ drawings }: Person, find: (all: Drawn[]) => T) => until(async () => find(await drawings()));
/**
 * The name has to match in full, otherwise "red" would also find every button with these letters
 * somewhere in its name.
 */
const press = ({ page }: Person, name: string) => page.getByRole('button', { name, exact: true }).click();
/**
 * The same button opens and closes the list of tools, so the list must be closed when this is
 * called.
 */
const choose = async (person: Person, tool: string) => {
  await press(person, 'Drawing Tools');
  await press(person, tool);
};
const typed = async ({ page }: Person, text: string) => {
  await page.getByRole('textbox').fill(text);
  await page.getByRole('button', { name: 'Confirm' }).click();
};

/** Of what the tests of each kind draw. */
const MIDDLE = { x: 175, y: 290 };
/**
 * Runs from (120, 250) to (230, 330), whose midpoint is (175, 290), that is MIDDLE. A later touch
 * there meets a straight line as well as a shape spanned between the two ends.
 */
const across = (person: Person) => person.stroke({ x: 120, y: 250 }, { x: 110, y: 80 });
/**
 * Each entry pairs the type that the whiteboard gives the item with the steps that draw it. Every
 * draw has to leave something at MIDDLE, where the test takes hold of it.
 */
const KINDS: [type: string, draw: (person: Person) => Promise<unknown>][] = [
  ['pen', (person) => choose(person, 'Freehand').then(() => across(person))],
  ['circle', (person) => choose(person, 'Circle').then(() => across(person))],
  ['rect', (person) => choose(person, 'Rectangle').then(() => across(person))],
  ['measure', (person) => choose(person, 'Measurement').then(() => across(person))],
  ['grid', (person) => choose(person, 'Search Grid').then(() => across(person))],
  ['qvbx', (person) => choose(person, 'Oriented Box').then(() => across(person))],
  [
    'linestring',
    async (person) => {
      await choose(person, 'Line');
      // Undo takes back the third tap, at (60, 400). What is left runs from (120, 250) to (230,
      // 330), the same line as across, so MIDDLE lies on it.
      for (const [x, y] of [[120, 250], [230, 330], [60, 400]]) await person.surface.tap({ position: { x, y } }); // prettier-ignore
      await press(person, 'Undo');
      await press(person, 'Done');
    },
  ],
  [
    'text',
    async (person) => {
      await choose(person, 'Text');
      await typed(person, 'Ladder');
      await person.surface.tap({ position: MIDDLE });
    },
  ],
  [
    'icon',
    async (person) => {
      await press(person, 'Icons, Icon Palette');
      await press(person, 'red');
      await person.surface.tap({ position: MIDDLE });
    },
  ],
];

test.each(KINDS)('a %s is drawn, moved, deleted and brought back by touch, and the other sees it', async (type, draw) => {
  // The map already holds drawings, perhaps of the same type, so the new one is told by an id that
  // wasn't there before.
  const known = new Set((await alice.drawings()).map(({ id }) => id));
  await draw(alice);
  const { id, place } = await sees(bob, (all) => all.find((one) => one.type === type && !known.has(one.id)));
  // What has just been drawn is held, and follows the finger.
  await alice.page.getByRole('button', { name: 'Delete Selection' }).waitFor();
  // Pulls the drawing 60 pixels down, from MIDDLE to (175, 350).
  await alice.stroke(MIDDLE, { x: 0, y: 60 });
  await sees(bob, (all) => all.some((one) => one.id === id && one.place !== place));
  await press(alice, 'Delete Selection');
  await sees(bob, (all) => !all.some((one) => one.id === id));
  // Three steps were done, so three are undone in reverse: the deletion, the move and the drawing
  // itself. Bob has to see each result before the next press, otherwise a wrong step in between
  // could go unnoticed.
  await press(alice, 'Undo');
  await sees(bob, (all) => all.some((one) => one.id === id));
  await press(alice, 'Undo');
  await sees(bob, (all) => all.some((one) => one.id === id && one.place === place));
  await press(alice, 'Undo');
  await sees(bob, (all) => !all.some((one) => one.id === id));
  // Ends with as many drawings as at the start, so nothing is left over for the next kind.
  expect(await alice.drawings()).toHaveLength(known.size);
});

test('two fingers move the map whatever the hand holds; one that comes late costs no line', async () => {
  const zoom = () => alice.map.evaluate(() => (window as any).bridge.whiteboard.view.getZoom() as number);
  const fingers = await fingersOn(alice.page);
  const [before, known] = [await zoom(), new Set((await alice.drawings()).map(({ id }) => id))];
  const isNew = ({ id }: Drawn) => !known.has(id);

  await choose(alice, 'Freehand');
  const { x, y } = await reach(alice.surface, { x: 180, y: 200 });
  // Both fingers touch down together, 60 pixels apart. Each then moves outwards by up to 50, so
  // the gap grows to 160 while the point between them stays where it was.
  await fingers('touchStart', { x, y }, { x: x + 60, y });
  for (const apart of [10, 20, 30, 40, 50]) await fingers('touchMove', { x: x - apart, y }, { x: x + 60 + apart, y });
  await fingers('touchEnd');
  await until(async () => (await zoom()) >= before + 0.5);
  // Freehand is still chosen here, so a pinch taken for a stroke would show up as a new drawing.
  expect((await alice.drawings()).filter(isNew)).toEqual([]);

  await fingers('touchStart', { x, y });
  for (const way of [30, 60, 90]) await fingers('touchMove', { x: x + way, y });
  // So late that nobody takes it for the second finger of a pinch.
  await alice.page.waitForTimeout(400);
  const palm = { x: x + 100, y: y + 250 };
  // The event lists both points: the first finger where it last was, at x + 90, and the palm 250
  // pixels below. The line then goes on to x + 95 while the palm rests.
  await fingers('touchStart', { x: x + 90, y }, palm);
  await fingers('touchMove', { x: x + 95, y }, palm);
  await fingers('touchEnd');
  await sees(bob, (all) => all.some((one) => one.type === 'pen' && isNew(one)));
  await press(alice, 'Delete Selection');
  // The pinch has changed the zoom. Later tests touch fixed positions, so the map goes back to its
  // centre and to zoom 17.
  await alice.map.evaluate((place) => (window as any).bridge.panToCoordinates(place, 17), WATER);
  await until(async () => (await zoom()) === 17);
});

test('the talk button that was moved over the list of tools is still there once that has closed', async () => {
  const { page } = alice;
  const talk = page.getByRole('button', { name: 'PTT', exact: true });
  const top = async () => (await talk.boundingBox())!.y;
  const before = await top();
  await press(alice, 'Drawing Tools');
  // y counts downwards, so a smaller value means that the button has risen, here by more than 200
  // pixels to make room for the list.
  await until(async () => (await top()) < before - 200);
  const raised = await top();
  await drag(page.getByLabel('Move', { exact: true }), { x: 0, y: 250 });
  await until(async () => (await top()) > raised + 200);
  await press(alice, 'Drawing Tools');
  // Closing the list must bring back the very first height, neither the raised one nor the one it
  // was dragged to.
  await until(async () => (await top()) === before);
});

const [LON, LAT] = WATER;
/**
 * Four corners around WATER, with the first repeated to close the ring. It comes to about
 * 4.9093,52.3804: 0.0002 degrees west and 0.0001 south of the centre.
 */
const square = [[-1, -1], [1, -1], [1, 1], [-1, 1], [-1, -1]].map(([x, y]) => [LON + x * 2e-4, LAT + y * 1e-4].join()).join(' '); // prettier-ignore

test('what somebody has locked or protected does not follow a finger', async () => {
  // The mark serves both as the item's id and as the name of its property. Both items have the
  // same square, one upon the other.
  for (const mark of ['lock', 'QM_READ_ONLY']) {
    const properties = `<properties><type>rect</type><fill>FF000040</fill><${mark} data_type="bool">true</${mark}></properties>`;
    const feature = `<feature xmlns="ostrevan:wb"><linestring><coordinates>${square}</coordinates>${properties}</linestring></feature>`;
    await carol.post('/api/objects/whiteboard/update', { jid: board, item: `<item id="${mark}">${feature}</item>` });
  }
  const areKept = (all: Drawn[]) => all.filter(({ id }) => id === 'lock' || id === 'QM_READ_ONLY');
  // The condition is false until both items have come; after that it yields the items themselves,
  // places included, to compare with later.
  const before = await sees(alice, (all) => areKept(all).length === 2 && areKept(all));
  // Without a position the tap goes to the centre of the surface, where both squares lie, and so
  // selects the two at once.
  await alice.surface.tap();
  await alice.page.getByRole('heading', { name: '2 selected items' }).waitFor();
  await alice.stroke({ x: 206, y: 412 }, { x: 0, y: -40 });
  expect(areKept(await alice.drawings())).toEqual(before);
  await press(alice, 'Close');
});

test('without a connection one draws, moves and deletes as ever, and afterwards the other has each drawing once', async () => {
  // Draws a level line from x 120 to 230 at the given height and returns it by its new id. It
  // stays selected until letGo.
  const drawPen = async (y: number) => {
    const known = new Set((await alice.drawings()).map(({ id }) => id));
    await choose(alice, 'Freehand');
    await alice.stroke({ x: 120, y }, { x: 110, y: 0 });
    return sees(alice, (all) => all.find(({ id }) => !known.has(id)));
  };
  const letGo = () => press(alice, 'Close');
  const gone = await drawPen(220);
  await letGo();
  const moved = await drawPen(300);
  // Bob must have this line before the connection goes, so that the later move concerns a drawing
  // he already knows.
  await sees(bob, (all) => all.some(({ id }) => id === moved.id));
  // Offline comes first, so that the page can't connect again once the server has dropped it.
  await alice.page.context().setOffline(true);
  await server.control('drop', { user: 'alice' });

  // The line at height 300 is still selected and is moved to 360. The tap at (160, 220) then meets
  // the other line, and the new one at 420 keeps clear of both.
  await alice.stroke({ x: 160, y: 300 }, { x: 0, y: 60 });
  await letGo();
  await alice.surface.tap({ position: { x: 160, y: 220 } });
  await press(alice, 'Delete Selection');
  const drawn = await drawPen(420);
  const own = await alice.drawings();
  expect(own.map(({ id }) => id)).toEqual(expect.arrayContaining([moved.id, drawn.id]));
  expect(own.find(({ id }) => id === moved.id)!.place).not.toBe(moved.place);
  expect(own.some(({ id }) => id === gone.id)).toBe(false);

  await alice.page.context().setOffline(false);
  // The order of items may differ between the two maps, so they are sorted by id. A drawing that
  // arrived twice would make the texts differ.
  const sorted = (all: Drawn[]) => JSON.stringify([...all].sort((a, b) => a.id.localeCompare(b.id)));
  await sees(bob, (all) => sorted(all) === sorted(own));
  await sees(alice, (all) => sorted(all) === sorted(own));
});

test('one swipe leads to the next image of a folder; whoever takes a pen draws on it, for all', async () => {
  const { page } = alice;
  const open = async ({ page }: Person, image: string) => {
    await page.getByRole('tab', { name: /^Files/ }).click();
    for (const name of ['Plans', 'Flood gates', image]) await page.getByText(name, { exact: true }).click();
    await page.getByRole('heading', { name: image }).waitFor();
  };
  await open(alice, 'Gate 1.png');
  /** The whole screen of the image: what is to be swiped lies over it. */
  const screen = page
    .locator('div', { has: page.getByRole('heading', { name: 'Gate 1.png' }) })
    .filter({ has: page.locator('iframe') })
    .last();
  // Starts at x 350 and goes 240 pixels to the left. The locator names Gate 1.png, so it no longer
  // matches once the next image is shown.
  await drag(screen, { x: -240, y: 0 }, { x: 350, y: 400 });
  await open(bob, 'Gate 2.png');
  await page.getByRole('heading', { name: 'Gate 2.png' }).waitFor();
  await choose(alice, 'Freehand');
  await across(alice);
  await page.getByRole('button', { name: 'Delete Selection' }).waitFor();
  await page.screenshot({ path: 'e2e/pictures/image drawn on.png' });
  // Bob's own map frame was found before the image was opened, so the frame of the image is looked
  // up afresh.
  const image = (await (await bob.page.waitForSelector('iframe')).contentFrame())!;
  await image.waitForFunction(() => (window as any).bridge?.whiteboard?.items.size > 0);
  await press(alice, 'Back');
  await page.getByText('Gate 3.png').waitFor();
});
