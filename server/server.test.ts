/*
 * Runs one server for all the tests and talks to it as clients do, with requests over HTTP and
 * pushes over a socket. A typical test signs people in, subscribes, connects, acts as one person
 * and then waits for a named frame on another's socket. The sample world is shared, so what one
 * test leaves behind is still there for the next; ids are therefore read from frames instead of
 * being fixed.
 */
import { execFile } from 'node:child_process';
import { join } from 'node:path';
import { WebSocket } from 'ws';
import { startServer, type TestServer } from '../scripts/testing/server';

let server: TestServer;
beforeAll(async () => void (server = await startServer()));
// The variable is still undefined when the start has failed, and a second error from here would
// only cover the first.
afterAll(() => server?.stop());

const ALPHA = 'g1@group.localhost';
const chatOf = (set: string) => `group:${set}:chat`;
/**
 * The moment is fixed so that the stamp in a frame can be compared literally. Tests that need
 * another time or target spread this and override the field.
 */
const letter = (text: string) => ({ target: ALPHA, text, delay: '2025-01-01T12:00:00Z', broadcast: 'false' });

test('who has logged in, connected and subscribed hears the group, the own words too', async () => {
  const [alice, grace] = [await server.signIn('alice'), await server.signIn('grace')];
  const { reply } = await alice.post('/api/session/subscribe', JSON.stringify({ presence: [ALPHA], initial: true }));
  expect(reply.current.presence).toMatchObject({ 'bob@localhost/hh.bob': { presence: 'online', dept: 'd1@agency.localhost' } });
  await alice.connect();
  await grace.connect();
  expect(await alice.frame('ostrevan:presence', 'grace@localhost/hh.test-grace')).toContain('type="online"');

  expect((await alice.post('/api/groups/chat/set', letter('Hello & <welcome>'))).status).toBe(200);
  const echo = await alice.frame(chatOf(ALPHA));
  expect(echo).toContain('from="g1@group.localhost/alice@localhost/hh.test-alice"');
  // The socket carries XML, so & arrives as &#38; and < as &#60;. The JSON answer further down
  // gives the same text back unescaped.
  expect(echo).toContain('<body>Hello &#38; &#60;welcome&#62;</body><delay xmlns="urn:xmpp:delay" stamp="2025-01-01T12:00:00Z"/>');
  const id = /<item id="(\d+)"/.exec(await grace.frame(chatOf(ALPHA)))![1];

  const query = { [ALPHA]: { 'chat(number=1)': 1, [`chat(number=3,seq=${id})`]: 1 } };
  const entry = (await grace.post('/api/requestItems', { q: JSON.stringify(query) })).reply.query[ALPHA];
  expect(entry['chat(number=1)']).toMatchObject([{ id, body: 'Hello & <welcome>', from: 'alice@localhost/hh.test-alice' }]);
  expect(entry[`chat(number=3,seq=${id})`]).toHaveLength(3);
});

test('a position reaches those who subscribed, and one that waited moves nobody back', async () => {
  const [alice, grace] = [await server.signIn('alice'), await server.signIn('grace')];
  await alice.post('/api/session/subscribe', JSON.stringify({ location: [ALPHA], initial: true }));
  await alice.connect();
  await grace.connect();
  const send = (lat: number, timestamp: string, historical: boolean) =>
    grace.send(`<location xmlns="jabber:client">${JSON.stringify({ locations: [{ lat, lon: 4, timestamp }], historical })}</location>`);
  // The 51 is older than the 52 before it and must not be passed on; the 53 is newer and counts
  // although it is historical. So the position read after 52 has to be 53.
  send(52, '2025-01-01T12:00:05.000Z', false);
  send(51, '2025-01-01T12:00:00.000Z', true);
  send(53, '2025-01-01T12:00:10.000Z', true);
  expect(await alice.frame('loc:grace@localhost/hh.test-grace')).toContain('<lat>52</lat>');
  expect(await alice.frame('loc:grace@localhost/hh.test-grace')).toContain('<lat>53</lat>');
  // The same request without a list of locations takes the position away.
  await grace.post('/api/session/location', { geoloc: JSON.stringify({ full_jid: 'grace@localhost/hh.test-grace' }) });
  expect(await alice.frame('loc:grace@localhost/hh.test-grace')).toContain('<retract ');
});

test('a place set by hand comes back with its owner, and a call for help marks it until the call is old or taken back', async () => {
  // With a resource of its own, Grace's frames here are named differently from those of
  // hh.test-grace in the test before.
  const [alice, grace] = [await server.signIn('alice'), await server.signIn('grace', 'password', 'hh.place')];
  await alice.post('/api/session/subscribe', JSON.stringify({ location: [ALPHA], initial: true }));
  await alice.connect();
  const place = () => alice.frame('loc:grace@localhost/hh.place');
  const location = { lat: 52, lon: 4, mode: 'manual' };
  await grace.post('/api/session/location', { geoloc: JSON.stringify({ full_jid: 'grace@localhost/hh.place', locations: [location] }) });
  // Takes the frame that setting the place causes, so that the next one read belongs to Grace's
  // connecting.
  await place();
  await grace.connect();
  expect(await place()).toContain('<mode>manual</mode>');

  // Sends a call dated back by the given milliseconds and returns its id. Waiting for the text as
  // well keeps other messages of the group from being taken for it.
  const call = async (text: string, age: number) => {
    const delay = new Date(Date.now() - age).toISOString();
    await grace.post('/api/groups/chat/set', { ...letter(`(~)EMERGENCY| ${text}`), delay });
    return /<item id="(\d+)"/.exec(await alice.frame(chatOf(ALPHA), text))![1];
  };
  // 500 ms short of 15 minutes: the call still counts on arrival and sets the mark, then grows too
  // old half a second later. Both frames come without a long wait.
  await call('An old call', 15 * 60_000 - 500);
  expect(await place()).toContain('<is_emergency>True');
  expect(await place()).toContain('<is_emergency>False');
  // This call is new, so its age cannot clear the mark within the test; only the HIDE message with
  // its id can.
  const id = await call('By mistake', 0);
  expect(await place()).toContain('<is_emergency>True');
  await grace.post('/api/groups/chat/set', letter(`(~)HIDE|${id}|`));
  expect(await place()).toContain('<is_emergency>False');
});

// An unknown name and a wrong password get the same reason, so the answer does not tell which
// names exist. Dave gives the password of the sample accounts and is still refused.
test.each([
  ['alice', 'wrong', 'Incorrect username or password'],
  ['nobody', 'password', 'Incorrect username or password'],
  ['dave', 'password', 'Account is locked'],
])('%s with the password "%s" is refused', (username, password, reason) =>
  expect(server.signIn(username, password)).rejects.toThrow(reason),
);

test('nonsense gets a clear refusal, and the server goes on', async () => {
  const alice = await server.signIn('alice');
  expect(await alice.get('/api/nothing')).toEqual({ status: 404, reply: { success: false, reason: 'Unknown path /api/nothing' } });
  // %7B is an opening brace, so q arrives as "{broken".
  expect(await alice.post('/api/requestItems', 'q=%7Bbroken')).toEqual({
    status: 400,
    reply: { success: false, reason: 'This is no JSON' },
  });
  // This body is valid JSON, but presence is a number where a list belongs.
  expect((await alice.post('/api/session/subscribe', '{"presence":7}')).status).toBe(400);
  expect((await alice.post('/api/groups/chat/set', { ...letter('Hello'), target: 'g11@group.localhost' })).status).toBe(400);

  const socket = new WebSocket(`wss://${server.address}/xmpp-websocket`);
  const answers: string[] = [];
  socket.on('message', (data) => answers.push(String(data))).on('open', () => socket.send('no <xml'));
  // Once the socket is closed, no further answer can come, and the first one can be examined.
  await new Promise((resolve) => socket.on('close', resolve));
  expect(answers[0]).toContain('not-well-formed');

  await alice.post('/user/logout');
  expect(await alice.get('/settings')).toMatchObject({ status: 401, reply: expect.not.stringContaining('{') });
  await expect(server.signIn('alice')).resolves.toBeDefined();
});

test('a device that comes back replaces its old connection', async () => {
  const alice = await server.signIn('alice');
  await alice.connect();
  await server.control('silence', { user: 'alice' });
  // The test closes nothing before this second connection; the frame pushed afterwards has to
  // arrive on it.
  await alice.connect();
  await server.control('push', { user: 'alice', frame: '<message>once</message>' });
  expect(await alice.frame('once')).toBe('<message>once</message>');
});

test('a spoiled request changes nothing', async () => {
  const alice = await server.signIn('alice');
  await server.control('spoil', { path: '/api/groups/chat/set', status: 500, reason: 'Out of order' });
  expect(await alice.post('/api/groups/chat/set', letter('Lost'))).toEqual({
    status: 500,
    reply: { success: false, reason: 'Out of order' },
  });
  // Status 0 stands for no answer at all: the request rejects instead of returning a status. The
  // post after it goes through, so a spoiling is used up by the request it hits.
  await server.control('spoil', { path: '*', status: 0 });
  await expect(alice.get('/settings')).rejects.toThrow();
  await alice.post('/api/groups/chat/set', letter('Kept'));
  const { reply } = await alice.post('/api/requestItems', { q: JSON.stringify({ [ALPHA]: { 'chat(number=2)': 1 } }) });
  // The last two messages, the newest at the end. Had "Lost" been stored in spite of the 500, it
  // would stand right before "Kept".
  expect(reply.query[ALPHA]['chat(number=2)'].map(({ body }: { body: string }) => body)).toEqual([
    expect.not.stringMatching('Lost'),
    'Kept',
  ]);
});

test('a port in use is named, with the way to another one', async () => {
  const port = server.address.split(':')[1];
  const args = ['--import', 'tsx', join(__dirname, 'start.ts'), '--port', port];
  // The child asks for the port that this test's own server holds, so it exits with an error. That
  // error is expected and ignored; only the text on stderr matters.
  const errors = await new Promise<string>((resolve) => execFile(process.execPath, args, (_error, _output, text) => resolve(text)));
  expect(errors).toContain(`Port ${port} is in use. Choose another one: add "-- --port ${Number(port) + 1}"`);
});
