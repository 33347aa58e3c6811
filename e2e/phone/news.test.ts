import { setTimeout as wait } from 'node:timers/promises';
import { closePhones, openApp, type Phone } from '../../scripts/testing/phone/phone';
import { startServer, type TestServer } from '../../scripts/testing/server';

const [ALPHA, HARBOUR, STATION] = ['g1@group.localhost', 'i1@incident.localhost', 'd3@agency.localhost'];
const [GROUPS, MESSAGES] = ['Groups and Incidents', 'Messages'];
const NEW = /, New Content$/;

let server: TestServer;
let count = 0;

beforeEach(async () => void (server = await startServer()));
afterEach(async () => {
  closePhones();
  await server.stop();
});

const write = (user: string, set: string) => async () => {
  const text = `Order ${++count}`;
  await server.control('write', { user, set, text, broadcast: set !== ALPHA });
  return text;
};

/** What can be new: how it comes, with the text that somebody finds at the end of the marks, and what one presses to get there. */
const NEWS: Record<string, { bring: () => Promise<string>; way: string[] }> = {
  'a message': { bring: write('bob', ALPHA), way: [GROUPS, 'Alpha Team', MESSAGES] },
  'an order to an incident of which only a group is mine': { bring: write('bob', HARBOUR), way: [GROUPS, 'Pumps', MESSAGES] },
  'an order to my other department': { bring: write('henry', STATION), way: [MESSAGES] },
};

/** The title of the screen has the name of its tab. */
const home = (phone: Phone) => phone.press('Map', /^Groups and Incidents/, 'My Workspace');
/** So long stays marked what was new when a chat opened. */
const SECOND = 1000;

/** The system ends an app that somebody has left a while ago. */
const end = async (phone: Phone) => {
  phone.leave();
  await wait(SECOND);
  phone.kill();
};

/** Where somebody is when it comes, and how they come back from there. `left` is what they still have to press. */
type Place = {
  go?: (phone: Phone, way: string[]) => unknown;
  comeBack?: (phone: Phone) => unknown;
  left?: (way: string[]) => string[];
  /** How often the phone tells of it. */
  notices?: number;
};
const PLACES: Record<string, Place> = {
  'in another set': {},
  'on another tab': { go: (phone, way) => phone.press(...way, 'Archive'), left: (way) => way.slice(-1) },
  'on that screen': { go: (phone, way) => phone.press(...way), left: () => [] },
  'away, with the phone in the pocket': { go: (phone) => phone.leave(), comeBack: (phone) => phone.open() },
  'without a connection': { go: ({ device }) => device.setOnline(false), comeBack: ({ device }) => device.setOnline(true) },
  'away, with the app closed': { go: end, comeBack: (phone) => phone.open(), notices: 0 },
};

test.each(Object.keys(PLACES))('who is %s finds all that is new by its marks, which are gone then', async (name) => {
  const { go, comeBack, left = (way) => way, notices = 1 } = PLACES[name];
  const carol = await openApp(server, 'carol');
  await carol.press('Back');
  for (const { bring, way } of Object.values(NEWS)) {
    await home(carol);
    await go?.(carol, way);
    const before = carol.device.notices;
    const text = await bring();
    await comeBack?.(carol);
    for (const step of left(way)) await carol.press(`${step}, New Content`);
    await carol.see(text);
    await wait(SECOND);
    await carol.miss(NEW);
    expect(carol.device.notices - before).toBe(notices);
  }
  await carol.press('Map', GROUPS);
  await end(carol);
  carol.open();
  await carol.see(/, Connected$/);
  expect(carol.has(NEW)).toBe(false);
});
