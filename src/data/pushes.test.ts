/*
 * Checks that pushed frames end up in the store as they should. The first table sends each frame
 * through a test server to a signed-in app and waits until the state shows it. The later tests
 * hand frames straight to handleFrame and call deliverPushes themselves, which lets them look at a
 * whole burst as one delivery. Store and session are shared by all tests and never reset, so the
 * order counts: a case that deletes something needs the earlier case that added it.
 */
import pick from 'lodash/pick';
import { signInApp, until } from '../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { DOMParser } from '../core/xml';
import { AppStore } from '../root/store';
import type { State } from '../store/access';
import { WhiteboardApi } from './drawings/whiteboardApi';
import { handleFrame } from './frames';
import { deliverPushes } from './pushes';
import { ServiceRegistry } from './services';
import { TaskManager } from './tasks/taskManager';

const { getState, subscribe } = AppStore;
const group = 'g1@group.localhost';
const map = '502@object.localhost';
const bob = 'bob@localhost/hh.bob';
/** Another device of mine: the app asks for nobody's record. */
const phone = 'alice@localhost/hh.2';

/**
 * The content goes in as it is, so a case that wants escaped quotes has to bring them along.
 */
const items = (node: string, content: string) =>
  `<message xmlns="jabber:client"><event><items node="${node}">${content}</items></event></message>`;

const file = (name: string, more = '', node = 9001) =>
  `<item id="o"><object id="${node}@object.localhost"><name>${name}</name><type>image/jpeg</type><modified_by>${bob}</modified_by>${more}
    <nodes>[{"nodeId":${node},"parentNodeId":21,"owner":"${group}","tree_path":[${node},21]}]</nodes></object></item>`;
const message = (id: string, to = group) =>
  `<item id="${id}"><message id="${id}" type="group" to="${to}" from="${to}/${bob}"><body>Hello</body><delay stamp="2025-01-01T12:00:00Z"/></message></item>`;
/**
 * What is passed as inside lands within the text element, after its properties; one of the frames
 * below uses this to hide a profile in a drawing.
 */
const drawing = (id: string, inside = '') =>
  `<item id="${id}"><feature xmlns="ostrevan:wb"><text value="Exit"><coordinates>4.9,52.3</coordinates><properties><type>text</type></properties>${inside}</text></feature></item>`;
const position = (device: string, fields: string) => `<item id="loc:${device}"><geoloc>${fields}</geoloc></item>`;

let server: TestServer;
let alice: Awaited<ReturnType<typeof signInApp>>;

/**
 * Goes past server and connection, so that many frames can be handled in one synchronous run.
 */
const parse = (frame: string) => handleFrame(new DOMParser().parseFromString(frame), 'localhost', 0);

beforeAll(async () => {
  server = await startServer();
  alice = await signInApp(server, 'alice');
  await alice.connect();
  // Set up only after the connect, so that the requests of the sign-in are not counted. The spy
  // still lets each request through to the server.
  requests = jest.spyOn(globalThis, 'fetch');
});
afterAll(async () => {
  await alice.disconnect();
  await server.stop();
});

const upload = jest.spyOn(ServiceRegistry.Upload, 'remoteUpdate');
/**
 * Assigned in beforeAll. The helper below reads it only while a case runs, which is later than the
 * building of the table.
 */
let requests: jest.SpiedFunction<typeof fetch>;
/**
 * Compares only the end of the address, so the host and port of the test server do not matter.
 */
const asked = (path: string) => requests.mock.calls.some(([address]) => String(address).endsWith(path));
/**
 * Created while the module loads, because the table below writes the task's id into a frame before
 * beforeAll has run.
 */
const task = TaskManager.create('Test', {});

// Each row has a name, a frame and a check that must fail before the push and hold after it. Rows
// build on one another: 'a deleted file' removes the 9001 that the row before it has added, and
// the withdrawn position is the one pushed just above it.
test.each<[string, string, (state: State) => unknown]>([
  ['a message', items(`group:${group}:chat`, message('7')), ({ chat }) => chat[group]?.['7']?.from === bob],
  [
    'quick texts, in their order',
    items(
      'dept:d1@agency.localhost:quicktext',
      `<item id="q"><quicktext order="2" abbrev="B">Back</quicktext><quicktext order="0" abbrev="OK">Okay</quicktext></item>`,
    ),
    ({ depts }) => depts['d1@agency.localhost'].quicktext?.map(({ abbr }) => abbr).join() === 'OK,B',
  ],
  [
    'a renamed group',
    items(
      `group:${group}:profile`,
      `<item id="p"><json class="qm:group-profile">{&quot;jid&quot;:&quot;${group}&quot;,&quot;name&quot;:&quot;Renamed&quot;}</json></item>`,
    ),
    ({ groups }) => groups[group].name === 'Renamed',
  ],
  [
    'a name out of a web page',
    items(
      `group:${group}:profile`,
      `<item id="p"><json class="qm:group-profile">{"jid":"${group}","name":"&amp;quot;A&amp;quot;"}</json></item>`,
    ),
    ({ groups }) => groups[group].name === '&quot;A&quot;',
  ],
  [
    'a name whose quotes are escaped twice',
    items(
      `group:${group}:profile`,
      `<item id="p"><json class="qm:group-profile">{~jid~:~${group}~,~name~:~Boats~}</json></item>`.replaceAll('~', '&amp;quot;'),
    ),
    ({ groups }) => groups[group].name === 'Boats',
  ],
  [
    'a new member',
    items(
      `group:${group}:users`,
      '<item id="xmpp:erin@localhost"><affil><name>Erin</name><affiliation>member</affiliation></affil></item>',
    ),
    ({ affiliations }) => affiliations[group].some(({ member }) => member === 'erin@localhost'),
  ],
  [
    'an invitation',
    items(
      'user:alice@localhost:invites',
      '<item id="invite:alice@localhost"><user><status>pending</status><invited-to><jid-bare>g11@group.localhost</jid-bare><name>Divers</name></invited-to></user></item>',
    ),
    ({ invites }) => invites['g11@group.localhost']?.['alice@localhost'].name === 'Divers',
  ],
  [
    'a file, which is new to me',
    items(`group:${group}:objects?type=share`, file('a.jpg', '<mappable>1</mappable><extradata>{"width":3}</extradata>')),
    ({ objects, newFiles }) => {
      // The width out of the extradata JSON is expected on the record itself and as a number,
      // whereas mappable stays the text of its element.
      const pushed = objects.get('9001@object.localhost');
      return pushed?.mappable === '1' && pushed.width === 3 && newFiles[group]?.includes(9001);
    },
  ],
  [
    'a deleted file',
    items(`group:${group}:objects?type=share`, '<retract id="9001"/>'),
    ({ objects }) => !objects.get('9001@object.localhost'),
  ],
  ['a drawing', items(`object:${map}`, drawing('f1')), ({ whiteboards }) => whiteboards[map]?.features?.f1.properties.label === 'Exit'],
  ['a deleted drawing', items(`object:${map}`, '<retract id="f1"/>'), ({ whiteboards }) => !whiteboards[map].features?.f1],
  [
    'a position',
    items('ostrevan:loc', position(phone, '<lat>52.5</lat><lon>4.9</lon><accuracy>12.5</accuracy>')),
    ({ resources }) => resources[phone]?.lat === 52.5 && resources[phone].accuracy === '12.5',
  ],
  ['a withdrawn position', items('ostrevan:loc', `<retract id="loc:${phone}"/>`), ({ resources }) => resources[phone].lat === undefined],
  [
    'presence',
    items('ostrevan:presence', `<item id="${phone}"><presence type="unavailable"/><dept id="d1@agency.localhost"/></item>`),
    ({ resources }) => resources[phone].presence === 'unavailable',
  ],
  [
    'a report',
    items('sitrep:publish', '<item id="s">{"jid":"8@object.localhost"}</item>'),
    () => asked('/api/objects/sitrep?q=["8@object.localhost"]'),
  ],
  [
    'my state as a lone worker',
    items('ostrevan:vigilance', '<item id="v:alice@localhost">{"state":"pending"}</item>'),
    (state) => state.vigilance === 'pending',
  ],
  [
    'outside positions, beside one of nobody',
    items('ostrevan:integration:7:location_external', '<item id="y">null</item><item id="x">{"full_jid":"boat"}</item>'),
    (state) => state.integrations['7']?.boat,
  ],
  [
    'their descriptions',
    items('ostrevan:ext_loc_metadata', '<item id="y">null</item><item id="x">{"id":"boat","name":"Boat"}</item>'),
    ({ metadata }) => metadata.boat?.name === 'Boat',
  ],
  [
    'an outside service',
    '<message from="integration.localhost">{"type":"new_integration","data":{"id":"9","type":"radio"}}</message>',
    ({ settings }) => settings.external_integrations?.radio,
  ],
  [
    'the answer of an outside service',
    `<message from="integration.localhost" seq="${task.getId()}">{"data":1}</message>`,
    () => task.completed,
  ],
  [
    'the end of an upload',
    items('user:alice@localhost:uploads', '<item id="u"><file_upload id="u1" url="f/a.jpg" state="finished"/></item>'),
    () => upload.mock.calls.some(([id]) => id === 'u1'),
  ],
])('what the server pushes arrives: %s', async (_, frame, read) => {
  // Without this a row could pass on what was there already. It also means that a deletion row
  // fails when it is run alone, since its object is then absent from the start.
  expect(read(getState())).toBeFalsy();
  await server.control('push', { user: 'alice', frame });
  await until(read);
});

test('a burst of pushes becomes one store change of each kind, and asks for no map that is known', () => {
  // Answers with nothing in place of a request, and counts the calls for the expectation at the
  // end.
  const maps = jest.spyOn(WhiteboardApi, 'get').mockResolvedValue(undefined);
  const changes = { resources: 0, objects: 0, chat: 0, newMessages: 0, groups: 0, whiteboards: 0 };
  let before = getState();
  const stop = subscribe(() => {
    const now = getState();
    // A slice that a change leaves alone keeps its reference, so a different reference counts as
    // one change of that slice. One dispatch that touches two slices adds one to each.
    for (const key of Object.keys(changes) as (keyof typeof changes)[]) if (now[key] !== before[key]) changes[key] += 1;
    before = now;
  });
  // Seven frames in each of 100 rounds make 700. The loop never awaits, so no timer can deliver a
  // part of them in between.
  for (let number = 0; number < 100; number++) {
    const device = `alice@localhost/hh.${number}`;
    parse(items('ostrevan:loc', position(device, '<lat>52</lat><lon>4</lon>')));
    parse(items('ostrevan:presence', `<item id="${device}"><presence type="online"/></item>`));
    parse(items(`group:${group}:objects?type=share`, file(`${number}.jpg`, '', 7000 + number)));
    // Files 8000 to 8099 were never added here, so their removal has to get by without a record.
    parse(items(`group:${group}:objects?type=share`, `<retract id="${8000 + number}"/>`));
    // The rounds go through g1 to g5 in turn, so each group is renamed 20 times. Round 99 gives 99
    // % 5 + 1 = 5, which is why g5 must end as Team 99.
    const [set, name] = [`g${(number % 5) + 1}@group.localhost`, `Team ${number}`];
    parse(items(`group:${set}:chat`, message(String(7000 + number), set)));
    parse(items(`group:${set}:profile`, `<item id="p"><json class="qm:group-profile">${JSON.stringify({ jid: set, name })}</json></item>`));
    parse(items(`object:${map}`, drawing(`f${7000 + number}`)));
  }
  deliverPushes();
  stop();
  expect(getState().resources['alice@localhost/hh.99']).toMatchObject({ lat: 52, presence: 'online' });
  expect(getState().groups['g5@group.localhost'].name).toBe('Team 99');
  // Positions and presence share the one change of resources, just as new and removed files share
  // that of objects.
  expect(changes).toEqual({ resources: 1, objects: 1, chat: 1, newMessages: 1, groups: 1, whiteboards: 1 });
  // The drawing rows above have already brought this map into the store, so 100 more drawings on
  // it give no reason to fetch it.
  expect(maps).not.toHaveBeenCalled();
  maps.mockRestore();
});

test('what comes and goes within a burst ends as it was pushed last', () => {
  const files = `group:${group}:objects?type=share`;
  parse(items(files, file('gone.jpg', '', 6001)));
  // One frame with two removals: 6001 was pushed just before and must be gone, while 6002 arrives
  // only afterwards and must stay. Collecting additions and removals apart, without their order,
  // would get one of them wrong.
  parse(items(files, '<retract id="6001"/><retract id="6002"/>'));
  parse(items(files, file('back.jpg', '', 6002)));
  parse(items('ostrevan:loc', `<retract id="loc:${phone}"/>`));
  parse(items('ostrevan:loc', position(phone, '<lat>51</lat><lon>4</lon>')));
  deliverPushes();
  const { objects, resources } = getState();
  expect([objects.get('6001@object.localhost'), objects.get('6002@object.localhost')?.name, resources[phone].lat]).toEqual([
    undefined,
    'back.jpg',
    51,
  ]);
});

// None of these frames may throw or disturb the rest of the state. The pile of elements is 100,000
// levels deep, enough to exhaust the stack of a handler that descends by recursion.
test.each([
  ['no XML', 'Hello <'],
  ['nothing', ''],
  ['a pile of elements', `${'<a>'.repeat(100_000)}${'</a>'.repeat(100_000)}`],
  ['entities that name each other', '<!DOCTYPE a [<!ENTITY b "cccccccc"><!ENTITY a "&b;&b;&b;&b;">]><a>&a;&a;&a;&a;</a>'],
  ['a message without its time', items(`group:${group}:chat`, '<item><message id="1"><body>x</body></message></item>')],
  [
    'a message from nobody',
    items(
      `group:${group}:chat`,
      '<item><message id="1" to="x" from="__proto__"><body>x</body><delay stamp="2025-01-01T12:00:00Z"/></message></item>',
    ),
  ],
  ['a profile of nobody', items('x', '<item><json class="qm:user-profile">null</json></item>')],
  ['a member without a name', items(`group:${group}:users`, '<item id="xmpp"><affil><affiliation>member</affiliation></affil></item>')],
  [
    'a file that lies nowhere',
    items('x', '<item><object id="5@object.localhost"><name>x</name><nodes>[{"nodeId":1}]</nodes></object></item>'),
  ],
  ['a position that is none', items('ostrevan:loc', position(phone, '<lat>north</lat><lon>4</lon>'))],
  [
    'a profile in a drawing',
    items(`object:${map}`, drawing('f2', `<json class="qm:group-profile">{"jid":"${group}","name":"Mine"}</json>`)),
  ],
  ['an answer that somebody else gives', `<message from="mallory@localhost" seq="0">{"data":1}</message>`],
])('a frame with %s harms nothing', (_, frame) => {
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  // A good frame goes ahead of the bad one into the same delivery, to show that the bad one does
  // not take it down too.
  parse(items('ostrevan:presence', '<item id="alice@localhost/hh.x"><presence type="online"/></item>'));
  const before = getState();
  parse(frame);
  deliverPushes();
  // These two are left out of the comparison: resources changes through the good frame, and
  // whiteboards may gain the drawing f2, which is valid apart from the profile inside it.
  const { resources, whiteboards, ...after } = getState();
  // Puts the earlier values over the present ones, so every remaining slice that existed before
  // must still have equal content.
  expect(after).toEqual({ ...after, ...pick(before, Object.keys(after)) });
  expect(resources['alice@localhost/hh.x'].presence).toBe('online');
});
