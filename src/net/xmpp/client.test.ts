/*
 * Drives the XMPP client against a test server through a signed-in app, and checks what its
 * listeners, the chat store and the server clock show afterwards. One server and one sign-in serve
 * the whole run, while each test starts with a fresh counter of disconnections. Sockets are
 * recorded as the client creates them, so a test can look at the newest one or at the one before
 * it. Each test leaves no connection behind, as the client keeps a single one per module and the
 * next test would inherit it.
 */
import { decode } from 'js-base64';
import { WebSocket as Socket } from 'ws';
import { signInApp, until } from '../../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../../scripts/testing/server';
import { DOMParser } from '../../core/xml';
import { AppStore } from '../../root/store';
import { ServerRegistry } from '../servers';
import { xmppClose, XmppClient, xmppConnect } from './client';
import { stanzas } from './stanzas';
import { getServerTime } from './time';

// Jest lifts this above the imports, so the client registers its callback here while it loads.
// `tell` then plays the app coming to the front.
jest.mock('../../platform/appState', () => {
  const listeners: ((state: string) => void)[] = [];
  const add = (listener: (typeof listeners)[0]) => (listeners.push(listener), { remove: () => {} });
  return { AppState: { current: () => 'active', add }, tell: (state: string) => listeners.forEach((listener) => listener(state)) };
});
const { tell } = jest.requireMock<{ tell: (state: string) => void }>('../../platform/appState');

const { getState } = AppStore;
let server: TestServer;
let alice: Awaited<ReturnType<typeof signInApp>>;
let disconnected: jest.Mock;
const sockets: Socket[] = [];

/**
 * `listen` overwrites the former `disconnected` listener, so of several such promises just the
 * latest can still resolve. It therefore has to be called before whatever ends the connection.
 */
const disconnection = () => new Promise<void>((resolve) => XmppClient.listen({ disconnected: () => (disconnected(), resolve()) }));

/**
 * A full round trip: somebody else writes on the server, and the text has to arrive in this app's
 * store. It proves that the current socket receives.
 */
const hears = async (text: string) => {
  await server.control('write', { user: 'bob', set: 'g1@group.localhost', text });
  await until(({ chat }) => Object.values(chat['g1@group.localhost'] ?? {}).find(({ body }) => body === text));
};

beforeAll(async () => {
  // Has to be in place before the sign-in, because the client looks up the global constructor at
  // each connect.
  globalThis.WebSocket = class extends Socket {
    constructor(url: string) {
      super(url);
      sockets.push(this);
    }
  } as never;
  server = await startServer();
  alice = await signInApp(server, 'alice');
});
afterAll(() => server.stop());

beforeEach(() => {
  disconnected = jest.fn();
  void disconnection();
});
afterEach(async () => {
  const closed = disconnection();
  // Without a connection `xmppClose` returns false and no disconnection follows, so waiting for
  // one would hang.
  if (xmppClose()) await closed;
  jest.useRealTimers();
});

test('a dropped connection is reported once, and can be opened again', async () => {
  await alice.connect();
  await hears('before');
  const closed = disconnection();
  await server.control('drop');
  await closed;
  expect(XmppClient.sendOwnLocation({})).toBe(false);
  await alice.connect();
  await hears('after');
  expect(disconnected).toHaveBeenCalledTimes(1);
});

test('a socket that is replaced has no say any more', async () => {
  await alice.connect();
  await alice.connect();
  // The old socket closes in its own time. Without this wait the last check could pass before the
  // late close had a chance to be reported. A socket that is already closed sends no second event,
  // hence the look at `readyState`.
  await new Promise((resolve) => (sockets.at(-2)!.readyState === Socket.CLOSED ? resolve(0) : sockets.at(-2)!.once('close', resolve)));
  await hears('on the new one');
  expect(disconnected).not.toHaveBeenCalled();
});

test('what people send each other passes for no word of the server, and the server has its pings answered', async () => {
  await alice.connect();
  // The inner message always names the same sender, so the outer `from` alone decides whether the
  // client accepts the frame.
  const chat = (text: string) =>
    `<event><items node="group:g1@group.localhost:chat"><item><message id="${text}" to="g1@group.localhost" from="boss@localhost/hh.1">` +
    `<body>${text}</body><delay stamp="2027-01-01T12:00:00Z"/></message></item></items></event>`;
  const push = (from: string, content: string) => server.control('push', { frame: `<message from="${from}">${content}</message>` });
  const ahead = () => getServerTime() - Date.now();
  const before = ahead();
  await push('mallory@localhost/hh.9', chat('You are fired'));
  await server.control('push', {
    frame: '<iq type="result" from="mallory@localhost/hh.9"><time><utc>2020-01-01T00:00:00Z</utc></time></iq>',
  });
  // A service, a group and another device of the same user are accepted. Frames arrive in order,
  // so once the last text is there, the refused ones before it have been dealt with too.
  for (const from of ['pubsub.localhost', 'g1@group.localhost/boss', `${alice.me}/hh.other`]) await push(from, chat(from));
  const texts = () => Object.values(getState().chat['g1@group.localhost'] ?? {}).map(({ body }) => body);
  await until(() => texts().includes(`${alice.me}/hh.other`));
  expect(texts()).toEqual(expect.arrayContaining(['pubsub.localhost', 'g1@group.localhost/boss']));
  expect(texts()).not.toContain('You are fired');
  // Had the forged answer counted, the clock would have jumped back to 2020.
  expect(Math.abs(ahead() - before)).toBeLessThan(1000);

  const said = jest.spyOn(sockets.at(-1)!, 'send');
  await server.control('push', { frame: '<iq type="get" id="q7" from="localhost"><ping xmlns="urn:xmpp:ping"/></iq>' });
  await until(() => said.mock.calls.some(([text]) => text === '<iq type="result" id="q7" to="localhost"/>'));
});

const connectTo = async (address: string) => {
  // The address is read while `xmppConnect` is being called, so the spy can go as soon as the
  // attempt has ended.
  const registered = jest.spyOn(ServerRegistry, 'getServer').mockReturnValue({ name: '', address });
  await xmppConnect('alice', 'wrong', 'localhost', 'hh.x').finally(() => registered.mockRestore());
};

/** Its socket neither opens nor closes. */
const connectToNobody = () => {
  const constructor = jest.spyOn(globalThis, 'WebSocket').mockImplementation(() => ({ readyState: 0, close: () => {} }) as never);
  // The clock has to be faked before the attempt, or its ten-second timer would be a real one. The
  // fake socket never reports its close, so the failure must come from that timer.
  jest.useFakeTimers();
  const attempt = xmppConnect('alice', 'x1', 'localhost', 'hh.x');
  jest.advanceTimersByTime(10_000);
  constructor.mockRestore();
  return attempt;
};

test.each([
  ['the server refuses the token', () => connectTo(server.address)],
  ['the server cannot be reached', () => connectTo('localhost:1')],
  ['the address is none', () => connectTo('a b')],
  ['the server says nothing for ten seconds', connectToNobody],
])('when %s, the connect fails and the next one can be planned', async (_, connect) => {
  // Set up before the connect: an address that makes the constructor throw reports the
  // disconnection during the call itself.
  const closed = disconnection();
  await expect(connect()).rejects.toThrow('network');
  await closed;
  expect(disconnected).toHaveBeenCalledTimes(1);
});

test('a phone whose clock is set during the session, or that has slept, still knows the time', async () => {
  const HOUR = 3_600_000;
  // The real clocks are kept because the spies below replace both. `performance.now` needs its
  // object, hence the `bind`.
  const [date, steady] = [Date.now, performance.now.bind(performance)];
  const isRight = () => Math.abs(getServerTime() - date()) < 10_000;
  await alice.connect();

  // The date falls an hour behind, but the steady clock goes on, and the later of the two counts.
  const shown = jest.spyOn(Date, 'now').mockImplementation(() => date() - HOUR);
  expect(isRight()).toBe(true);
  await hears('It is set back');
  // The message before has matched the offset to a date one hour slow. With the date now one hour
  // fast, the client is two hours ahead until the server is asked again.
  shown.mockImplementation(() => date() + HOUR);
  expect(isRight()).toBe(false);
  await hears('It is ahead');
  await until(isRight);
  shown.mockImplementation(() => date() + 2 * HOUR);
  expect(isRight()).toBe(false);
  tell('active');
  await until(isRight);
  // A steady clock that stood still for an hour is how sleep looks. The date is right by now, so
  // it wins as the later time.
  jest.spyOn(performance, 'now').mockImplementation(() => steady() - HOUR);
  expect(isRight()).toBe(true);
  jest.restoreAllMocks();
});

test('names and texts reach the server whole, whatever they hold', () => {
  // Holds what XML would trip over and letters beyond ASCII, which have to survive both the
  // escaping and the Base64 of the log-in.
  const text = `Zoë 李 <&"'> Ünal`;
  const read = (stanza: string) => new DOMParser().parseFromString(stanza).documentElement!;
  expect(decode(read(stanzas.auth(text, 'x1')).textContent!)).toBe(`\0${text}\0x1`);
  expect(read(stanzas.open(text)).getAttribute('to')).toBe(text);
  expect(read(stanzas.bind(text)).textContent).toBe(text);
  expect(JSON.parse(read(stanzas.ownLocation({ text })).textContent!)).toEqual({ text });
});
