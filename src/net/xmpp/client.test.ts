import { decode } from 'js-base64';
import { WebSocket as Socket } from 'ws';
import { signInApp, until } from '../../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../../scripts/testing/server';
import { DOMParser } from '../../core/xml';
import { ServerRegistry } from '../servers';
import { requestServerTime, xmppClose, XmppClient, xmppConnect } from './client';
import { stanzas } from './stanzas';
import { getServerTime } from './time';

let server: TestServer;
let alice: Awaited<ReturnType<typeof signInApp>>;
let disconnected: jest.Mock;
const sockets: Socket[] = [];

/** The next frame that the newest socket gets. */
const frame = () => new Promise((resolve) => sockets.at(-1)!.once('message', resolve));
const disconnection = () => new Promise<void>((resolve) => XmppClient.listen({ disconnected: () => (disconnected(), resolve()) }));

const hears = async (text: string) => {
  await server.control('write', { user: 'bob', set: 'g1@group.localhost', text });
  await until(({ chat }) => Object.values(chat['g1@group.localhost'] ?? {}).find(({ body }) => body === text));
};

beforeAll(async () => {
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
  await new Promise((resolve) => (sockets.at(-2)!.readyState === Socket.CLOSED ? resolve(0) : sockets.at(-2)!.once('close', resolve)));
  await hears('on the new one');
  expect(disconnected).not.toHaveBeenCalled();
});

test('a link on which nothing comes any more is given up at the second ping', async () => {
  await alice.connect();
  jest.useFakeTimers({ doNotFake: ['setTimeout', 'clearTimeout', 'setImmediate', 'nextTick', 'queueMicrotask', 'Date', 'performance'] });
  await alice.connect();
  for (let minute = 0; minute < 3; minute++) {
    const answer = frame();
    jest.advanceTimersByTime(60_000);
    await answer;
  }
  expect(disconnected).not.toHaveBeenCalled();
  await server.control('silence');
  jest.advanceTimersByTime(120_000);
  expect(disconnected).toHaveBeenCalledTimes(1);
});

const connectTo = async (address: string) => {
  const registered = jest.spyOn(ServerRegistry, 'getServer').mockReturnValue({ name: '', address });
  await xmppConnect('alice', 'wrong', 'localhost', 'hh.x').finally(() => registered.mockRestore());
};

/** Its socket neither opens nor closes. */
const connectToNobody = () => {
  const constructor = jest.spyOn(globalThis, 'WebSocket').mockImplementation(() => ({ readyState: 0, close: () => {} }) as never);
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
  const closed = disconnection();
  await expect(connect()).rejects.toThrow('network');
  await closed;
  expect(disconnected).toHaveBeenCalledTimes(1);
});

test('a clock that is wrong follows the server', async () => {
  await alice.connect();
  const real = Date.now();
  const now = jest.spyOn(Date, 'now').mockReturnValue(0);
  const answer = frame();
  requestServerTime();
  await answer;
  expect(Math.abs(getServerTime() - real)).toBeLessThan(60_000);
  now.mockRestore();
});

test('names and texts reach the server whole, whatever they hold', () => {
  const text = `Zoë 李 <&"'> Ünal`;
  const read = (stanza: string) => new DOMParser().parseFromString(stanza).documentElement!;
  expect(decode(read(stanzas.auth(text, 'x1')).textContent!)).toBe(`\0${text}\0x1`);
  expect(read(stanzas.open(text)).getAttribute('to')).toBe(text);
  expect(read(stanzas.bind(text)).textContent).toBe(text);
  expect(JSON.parse(read(stanzas.ownLocation({ text })).textContent!)).toEqual({ text });
});
