/*
 * Times a frame of the whiteboard map while a touch gesture drags it, and holds a crowded group's
 * map against a quiet one. Each turn pans the quiet map first and then the crowded one on the same
 * page, while a timer goes on sending moves to the server. That way both readings carry the same
 * load.
 */
import type { Page } from 'playwright-core';
import { reach } from '../../testing/touch';
import { enterGroup, toolsOf, type ScreenMeasurement } from '../chromium';

const CROWDED = { jid: 'g1@group.localhost', name: 'Alpha Team' };
const QUIET = { jid: 'g5@group.localhost', name: 'Team 10' };
const PEOPLE = 2000;
const DRAWINGS = 1000;
const MOVES_PER_SECOND = 100;
/** So many times as long as on a map without anybody. */
const LONGEST = 1.1;
/** Whatever else the machine does only adds to a reading, so the best one counts. */
const TURNS = 3;

export const openMap = async (page: Page, { name } = QUIET) => {
  await page.getByRole('tab', { name: 'Groups and Incidents' }).click();
  await enterGroup(page, name);
  await page.getByRole('tab', { name: /^Map/ }).click();
  const map = (await (await page.waitForSelector('iframe')).contentFrame())!;
  // The frame can be there before its script has set up the bridge. An empty item map is enough to
  // go on, as an object is truthy.
  await map.waitForFunction(() => (window as unknown as { bridge?: Bridge }).bridge?.whiteboard.items);
  return map;
};

/** How long a frame takes at the average while a finger moves the map to and fro. */
const panning = async (page: Page, map: Awaited<ReturnType<typeof openMap>>) => {
  await reach(map.locator('#ol'));
  // Deliberately not awaited here: frames are counted for four seconds while the gestures below
  // run. Awaiting it now would time a map at rest. 240 frames in 4,000 ms would give about 16.7
  // ms.
  const counting = map.evaluate(async () => {
    const start = performance.now();
    let frames = 0;
    for (; performance.now() - start < 4000; frames++) await new Promise(requestAnimationFrame);
    return (performance.now() - start) / frames;
  });
  const tools = await toolsOf(page);
  const finger = { x: 200, y: 500, gestureSourceType: 'touch', speed: 500, preventFling: true } as const;
  // The ways add up to nothing, so the finger's path ends where it began; 250 down goes with 125
  // across.
  for (const way of [250, -250, 250, -250])
    await tools.send('Input.synthesizeScrollGesture', { ...finger, yDistance: way, xDistance: way / 2 });
  return counting;
};

export const measure: ScreenMeasurement = async ({ server, signIn }) => {
  await server.control('crowd', { set: CROWDED.jid, people: PEOPLE, drawings: DRAWINGS });
  const page = await signIn();
  let number = 0;
  const walk = () => {
    const place = { lat: 52.37 + Math.random() / 60, lon: 4.9 + Math.random() / 60, speed: 1 };
    // Runs from p1 to p2000 and then starts over, about every 20 seconds at 100 moves a second.
    void server.control('walk', { user: `p${(number++ % PEOPLE) + 1}`, ...place });
  };
  const walking = setInterval(walk, 1000 / MOVES_PER_SECOND);
  const [empty, full]: number[][] = [[], []];
  for (let turn = 0; turn < TURNS; turn++) {
    empty.push(await panning(page, await openMap(page, QUIET)));
    const map = await openMap(page, CROWDED);
    // Panning starts only with more than 3,000 items there, so that filling the map is not part of
    // the reading.
    await map.waitForFunction((count) => (window as unknown as { bridge: Bridge }).bridge.whiteboard.items.size > count, PEOPLE + DRAWINGS);
    full.push(await panning(page, map));
  }
  clearInterval(walking);
  const basis = `${LONGEST} × a frame of an empty map`;
  return [
    {
      name: 'One frame of a moved map with 2,000 people and 1,000 drawings',
      ms: Math.min(...full),
      limit: LONGEST * Math.min(...empty),
      basis,
    },
  ];
};

type Bridge = { whiteboard: { items: ReadonlyMap<string, unknown> } };
