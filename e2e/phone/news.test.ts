import { setTimeout as wait } from 'node:timers/promises';
import { closePhones, createTrustingDevice, openApp, type Phone } from '../../scripts/testing/phone/phone';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { until } from '../../scripts/testing/until';

const [ALPHA, BRAVO, CHARLIE, TEAM_2, DIVERS] = [1, 2, 3, 4, 11].map((number) => `g${number}@group.localhost`);
const [HARBOUR, STATION] = ['i1@incident.localhost', 'd3@agency.localhost'];
const [GROUPS, MESSAGES, FILES] = ['Groups and Incidents', 'Messages', 'Files'];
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

const [OLD_PLAN, OLD_MAP] = ['Old plan.png', 'Old map.png'];
const publish = async (set: string, name: string) => {
  const picture = '<wb xmlns="ostrevan:wb"><layers><layer base="true" type="image"><uri>f/quay.png</uri></layer></layers></wb>';
  const item = `<item><object xmlns="ostrevan"><name>${name}</name><type>application/x-vnd.ostrevan.wb</type>${picture}</object></item>`;
  const alice = await server.signIn('alice');
  const { reply } = await alice.post('/api/objects/publish', { set, container: 'share', item });
  return reply.result2[0].json.jid as string;
};
/** Name → file. */
const old: Record<string, string> = {};

const share = (name: string, set: string) => async () => {
  const alice = await server.signIn('alice');
  const { reply } = await alice.post('/api/requestItems', { q: JSON.stringify({ [set]: {} }) });
  const root = String(reply.groups[set].rootNodeId);
  await alice.post('/api/objects/share', { object_jid: old[name], share_to_jid: set, sharing_type: 'readonly', destination_node_id: root });
  return marked(name);
};

type News = {
  /** How it comes; gives the text that somebody finds at the end of the marks. */
  bring: () => Promise<string>;
  /** What one presses to get there. */
  way: string[];
  /** How far that goes before it has come. */
  near?: string[];
  /** What one presses there. */
  then?: string[];
};

const NEWS: Record<string, News> = {
  'a message': { bring: write('bob', ALPHA), way: [GROUPS, 'Alpha Team', MESSAGES] },
  'an order to an incident of which only a group is mine': { bring: write('bob', HARBOUR), way: [GROUPS, 'Pumps', MESSAGES] },
  'an order to my other department': { bring: write('henry', STATION), way: [MESSAGES] },
  'a file': {
    bring: async () => {
      await publish(ALPHA, 'New plan.png');
      return marked('New plan.png');
    },
    way: [GROUPS, 'Alpha Team', FILES],
    then: ['New plan.png', 'Back'],
  },
  'a file that others have had for long': {
    bring: share(OLD_PLAN, ALPHA),
    way: [GROUPS, 'Alpha Team', FILES],
    then: [OLD_PLAN, 'Back'],
  },
  'a file that others have had for long, in a group whose files nobody has opened here': {
    bring: share(OLD_MAP, TEAM_2),
    way: [GROUPS, 'Team 2', FILES],
    then: [OLD_MAP, 'Back'],
  },
  'a group': {
    bring: async () => {
      await server.control('join', { user: 'carol', set: DIVERS, affiliation: 'member' });
      return 'Dive Team, PTT test, Connected';
    },
    way: [GROUPS, 'Dive Team'],
    near: [GROUPS],
  },
  'an invitation': {
    bring: async () => {
      await server.control('invite', { user: 'carol', set: CHARLIE });
      return 'Dismiss';
    },
    way: [GROUPS, 'Invitation to Charlie Team'],
    near: [GROUPS],
    then: ['Dismiss'],
  },
};

/** An invitation has a colour and a name of its own. */
const marked = (step: string) => (step.startsWith('Invitation') ? step : `${step}, New Content`);
/** The title of the screen has the name of its tab. */
const home = (phone: Phone) => phone.press('Map', /^Groups and Incidents/, 'My Workspace');
/** So long stays marked what was new when a chat opened, and so far is a phone behind the server, which tells its time in whole seconds. */
const SECOND = 1000;

/** The system ends an app that somebody has left a while ago. */
const end = async (phone: Phone) => {
  phone.leave();
  await wait(SECOND);
  phone.kill();
};

/** Where somebody is when it comes, and how they come back from there. `left` is what they still have to press. */
type Place = {
  go?: (phone: Phone, near: string[]) => unknown;
  comeBack?: (phone: Phone) => unknown;
  left?: (news: Required<Pick<News, 'way' | 'near'>>) => string[];
  /** How often the phone tells of it. */
  notices?: number;
  /** Text → the one that is there instead. */
  exceptions?: Record<string, string>;
};
/** Nobody knows of a list that is new here since when a file has been in its place: the group and the tab are marked, and no row is. */
const UNKNOWN = { [marked(OLD_PLAN)]: OLD_PLAN, [marked(OLD_MAP)]: OLD_MAP };
const PLACES: Record<string, Place> = {
  'in another set': {},
  'on another tab': { go: (phone, near) => phone.press(...near, 'Archive'), left: ({ way, near }) => way.slice(near.length - 1) },
  'on that screen': { go: (phone, near) => phone.press(...near), left: ({ way, near }) => way.slice(near.length) },
  'away, with the phone in the pocket': { go: (phone) => phone.leave(), comeBack: (phone) => phone.open() },
  'on that screen, with the phone in the pocket, where the system ends the app': {
    go: async (phone, near) => {
      await phone.press(...near);
      await wait(SECOND);
      phone.leave();
    },
    comeBack: async (phone) => {
      await end(phone);
      phone.open();
    },
    exceptions: UNKNOWN,
  },
  'without a connection': {
    go: ({ device }) => device.setOnline(false),
    comeBack: ({ device }) => device.setOnline(true),
    exceptions: { [marked(OLD_MAP)]: OLD_MAP },
  },
  'away, with the app closed': {
    go: end,
    comeBack: (phone) => phone.open(),
    notices: 0,
    exceptions: UNKNOWN,
  },
};

test.each(Object.keys(PLACES))('who is %s finds all that is new by its marks, which are gone then', async (name) => {
  const { go, comeBack, left = ({ way }) => way, notices = 1, exceptions = {} } = PLACES[name];
  for (const file of [OLD_PLAN, OLD_MAP]) old[file] = await publish(BRAVO, file);
  const carol = await openApp(server, 'carol');
  await carol.press('Back');
  for (const { bring, way, near = way, then = [] } of Object.values(NEWS)) {
    await home(carol);
    await go?.(carol, near);
    const before = carol.device.notices;
    const text = await bring();
    await comeBack?.(carol);
    for (const step of left({ way, near })) await carol.press(marked(step));
    await carol.see(exceptions[text] ?? text);
    expect(carol.device.notices - before).toBe(notices);
    await carol.press(...then);
    await wait(SECOND);
    await carol.miss(NEW);
  }
  await carol.press('Map', GROUPS);
  await end(carol);
  carol.open();
  const told = carol.device.notices;
  // After a start nobody knows whether somebody has looked at an invitation that has no answer.
  await carol.press(marked(GROUPS), 'Invitation to Charlie Team', 'Decline');
  await carol.miss(NEW);
  await carol.miss('Invitation to Charlie Team');
  expect(carol.device.notices).toBe(told);
});

test('whoever reads at the end is led to what was written in a dead zone, and its marks stay until then', async () => {
  const [carol, bob] = await Promise.all([openApp(server, 'carol'), server.signIn('bob')]);
  await carol.press('Back');
  await server.control('talk', { set: ALPHA, count: 30 });
  await carol.press('Alpha Team, New Content', `${MESSAGES}, New Content`);
  await carol.see('Message 30');
  await wait(SECOND);
  await bob.post('/api/groups/chat/set', { target: ALPHA, text: 'Found her', delay: new Date(Date.now() - 60_000).toISOString() });
  await carol.see('New Message(s)');
  await carol.press(GROUPS, `${MESSAGES}, New Content`, 'New Message(s)');
  await until(() => carol.canReach('Found her'));
  await carol.miss('New Message(s)');
  await carol.press('Map');
  expect(carol.has(NEW)).toBe(false);
});

test('on a small phone held across, what the server has refused can be sent again in the control centre', async () => {
  const device = createTrustingDevice();
  Object.assign(device.window, { width: 360, height: 640 });
  const carol = await openApp(server, 'carol', device);
  await server.control('spoil', { path: '/api/groups/chat/set', status: 400, reason: 'Too long' });
  await carol.press('Back', 'Alpha Team', MESSAGES);
  await carol.write(/^To:/, 'Two more boats');
  await carol.press('Send');
  device.turn();
  await carol.press(/Failed to send, Connected$/);
  await carol.see('message - error');
  await carol.press('Retry');
  await carol.see('No New Notifications');
});
