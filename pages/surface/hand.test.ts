/*
 * Plays pointer events and taps to a hand on a real scene, then checks what lies on the surface
 * and what the app is told. `holdIcon` gives each test a scene of its own with a gesture already
 * under way. The messages land in `told`, which all tests share, so it is emptied before the part
 * that counts.
 */
import type MapBrowserEvent from 'ol/MapBrowserEvent';
import { FEATURE_CODE, GEOMETRY_TYPE, writeItem, type ItemFields } from '../../src/data/drawings/mapCommands';
import type { Position } from '../../src/data/drawings/pageContract';
import { frameOf } from './frame';
import { createHand } from './hand';
import { createScene } from './scene';
import { image } from './space';

const told: { type: string; features?: any }[] = [];
Object.assign(globalThis, { ReactNativeWebView: { postMessage: (text: string) => told.push(JSON.parse(text)) } });

/** One point of the surface is one pixel, and its origin lies in the middle. */
const frame = frameOf(image, { center: [0, 0], resolution: 1, rotation: 0, width: 400, height: 400 });

/**
 * `fields` comes last, so a row can turn or lock the icon in spite of the defaults.
 */
const icon = (coordinates: Position, fields: Partial<ItemFields> = {}) =>
  writeItem(GEOMETRY_TYPE.POINT, FEATURE_CODE.ICON, { coordinates, colors: [], selectable: true, rotation: 0, ...fields });

/** Somebody whose finger rests on a selected icon. */
const holdIcon = () => {
  const ignore = () => {};
  const scene = createScene(image, ignore, ignore);
  const hand = createHand({
    space: image,
    scene,
    frame: () => frame,
    clusters: () => [],
    missing: () => new Set(),
    miss: ignore,
    repaint: ignore,
  });
  // The original event offers no coalesced events, so a drag moves the gesture just once, to
  // `pixel`.
  const finger = (type: string, pixel: Position = [200, 200], fingers = 1) =>
    hand.interaction.handleEvent({
      type,
      pixel,
      activePointers: Array(fingers).fill({}),
      originalEvent: { preventDefault: ignore },
      map: {},
    } as unknown as MapBrowserEvent);
  scene.create('valve', icon([0, 0]));
  scene.select(['valve']);
  hand.setTool('select');
  // Pixel [200, 200] is the icon's place [0, 0]. Selection and tool must come before the touch: a
  // gesture takes hold only of what is selected, and `setTool` cancels one that has begun.
  finger('pointerdown');
  told.length = 0;
  return { scene, hand, finger };
};

test.each<[string, () => unknown[] | undefined, moves: boolean, place: string | undefined, told: object[]]>([
  ['nobody else does anything', () => icon([0, 0]), true, '30,0', [{ type: 'icon' }]],
  ['somebody turns it', () => icon([0, 0], { rotation: 90 }), true, '30,0', [{ type: 'icon' }]],
  ['somebody moves it', () => icon([50, 50]), true, '30,0', [{ type: 'icon' }]],
  ['somebody moves it, and the finger does not', () => icon([50, 50]), false, '50,50', []],
  ['somebody moves and locks it', () => icon([50, 50], { lock: true }), true, '50,50', []],
  ['somebody deletes it', () => undefined, true, undefined, []],
])('a held drawing goes with the finger, unless it is not free any more: %s', (_, change, moves, place, properties) => {
  const { scene, finger } = holdIcon();
  // Thirty pixels to the right are 30 units at resolution 1, hence the "30,0" of the table.
  if (moves) finger('pointerdrag', [230, 200]);
  const changed = change();
  if (changed) scene.create('valve', changed);
  else scene.remove('valve');
  // Only lifting writes to the scene. The finger's place wins over somebody else's 50,50 if it has
  // moved; a locked or deleted item is passed over.
  finger('pointerup', [230, 200]);
  expect(scene.items.get('valve')?.parts[0][0].join()).toBe(place);
  const updates = told.filter(({ type }) => type === 'updatedFeatures').flatMap(({ features }) => features.features);
  // A rotation that somebody else has set must not be sent back as if this gesture had made it, so
  // the second row expects the type alone.
  expect(updates.map((feature) => feature.properties)).toEqual(properties);
});

test('the map stays where it is until the finger that draws is lifted', () => {
  const { hand, finger } = holdIcon();
  const moved: string[] = [];
  // Only one move can wait: "caller" takes the place of "home". After the lift nothing is held,
  // and a move runs at once.
  for (const to of ['home', 'caller']) hand.whenLifted(() => moved.push(to));
  expect(moved).toEqual([]);
  finger('pointerup');
  hand.whenLifted(() => moved.push('home'));
  expect(moved).toEqual(['caller', 'home']);
});

test('two hurried taps on one place put one icon there', () => {
  const { scene, hand } = holdIcon();
  hand.setTool('icon');
  // The tap at 104 is 4 pixels from the first, less than `NEAR`, and is dropped. The one at 300 is
  // just as hurried but far away, so it counts.
  for (const x of [100, 104, 300]) hand.tap([x, 100]);
  expect([...scene.items.values()].map(({ parts }) => parts[0][0].join())).toEqual(['0,0', '-100,100', '100,100']);
});

test('the second of two hurried taps on the button that asks for a place chooses none', () => {
  const { hand } = holdIcon();
  // The clock must stand still before `setTool`, which notes the time. The tap at 1250 comes 250
  // ms later, within `HURRY`; the one at 1400 comes after 400 and names pixel [400, 200], which is
  // [200, 0].
  const clock = jest.spyOn(performance, 'now').mockReturnValue(1000);
  hand.setTool('coord.home');
  for (const at of [1250, 1400]) {
    clock.mockReturnValue(at);
    hand.tap([at - 1000, 200]);
  }
  // Restored before the check, so that a failure does not leave later tests with a stopped clock.
  clock.mockRestore();
  expect(told).toEqual([expect.objectContaining({ type: 'coords', coords: [200, 0] })]);
});

test('a text is touched along its whole length', () => {
  const { scene, hand } = holdIcon();
  const fields = { coordinates: [0, 100], label: 'Staging area north', textSize: 2, colors: [], selectable: true };
  scene.create('text', writeItem(GEOMETRY_TYPE.POINT, FEATURE_CODE.TEXT, fields));
  // The text has its middle at pixel [200, 100]. 300 is far beyond a finger's reach of that middle
  // and hits only because of the length; 350 lies past the end.
  const hits = [190, 300, 350].map((x) => {
    hand.tap([x, 100]);
    return [...scene.selected].join();
  });
  expect(hits).toEqual(['text', 'text', '']);
});

test('what is left of a selection is told once, after the last of the deleted', async () => {
  const { scene } = holdIcon();
  const ids = ['a', 'b', 'c', 'd'];
  ids.forEach((id) => scene.create(id, icon([0, 0])));
  scene.select(ids);
  told.length = 0;
  ids.slice(1).forEach(scene.remove);
  // The removals run in one go; this lets work that was put off to a microtask happen before
  // `told` is read.
  await Promise.resolve();
  expect(told.map(({ features }) => features.map(({ id }: { id: string }) => id))).toEqual([['a']]);
});
