/*
 * Runs RTCSignalManager over real sockets. Three tests use the shared test server, which can drop
 * a user's connection on request; the last one starts a Socket.IO service of its own that hangs up
 * on whoever connects. Rooms report through listeners that next puts in place, so a wait has to
 * exist before its news arrives.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { Server, type Socket } from 'socket.io';
import { Socket as Connection } from 'socket.io-client';
import { startServer, type TestServer } from '../../../scripts/testing/server';
import { RTCSignalManager } from './signaling';
import type { Membership, StreamListeners } from './types';

let server: TestServer;
beforeAll(async () => void (server = await startServer()));

const ALPHA = 'g1@group.localhost';
const BRAVO = 'g2@group.localhost';

const clients: RTCSignalManager[] = [];
afterAll(() => {
  clients.forEach((client) => client.close());
  return server.stop();
});

const createClient = async (username: string) => {
  const colleague = await server.signIn(username);
  const { uri, token } = (await colleague.get('/settings')).reply.external_integrations.signaling[0].extra;
  const client = new RTCSignalManager(uri, [], token);
  clients.push(client);
  return client;
};

/** Enters a room and gives a wait for each kind of news from it. */
const enter = (client: RTCSignalManager, room: string) => {
  const listeners: StreamListeners = {};
  const controller = client.createController(room, listeners);
  // Writes into the object that the controller was given. A second wait for the same name replaces
  // the first, which then never resolves.
  const next = <Name extends keyof StreamListeners>(name: Name, test: (value: any) => boolean = () => true) =>
    new Promise<any>((resolve) => (listeners[name] = (value?: any) => void (test(value) && resolve(value))));
  return { controller, next };
};
const usersIn = (membership: Membership) => Object.values(membership).map(({ userId }) => userId.split('@')[0]);

test('a room that is entered before there is a connection comes up with it, and again after each loss', async () => {
  const client = await createClient('alice');
  const { next } = enter(client, BRAVO);
  expect(await client.connect()).toEqual([true]);
  expect(await next('onLimitUpdate')).toBe(3);
  // Asked for before the drop, since the membership may return while the control call is still
  // being awaited.
  const isBack = next('onMembershipUpdate', (membership) => usersIn(membership).includes('alice'));
  await server.control('drop', { user: 'alice' });
  await isBack;
});

test('who has left a room does not reappear there when the connection comes back', async () => {
  const [alice, grace] = await Promise.all(['alice', 'grace'].map(createClient));
  await Promise.all([alice, grace].map((client) => client.connect()));
  enter(alice, ALPHA).controller.close();
  const { next } = enter(alice, BRAVO);
  const isBack = next('onConnectionState', (state) => state === 'connected');
  await server.control('drop', { user: 'alice' });
  await isBack;
  // The server answers in turn: what the first room has sent would have been heard.
  await next('onLimitUpdate');
  expect(usersIn(await enter(grace, ALPHA).controller.getMembership())).toEqual(['grace']);
});

test('a token that the service does not know is no connection', async () => {
  const client = new RTCSignalManager(server.url, [], 'stolen');
  expect(await client.connect()).toEqual([false, expect.any(Error)]);
  // This client is not in the shared list, so afterAll would not reach it; close also clears a
  // retry that the refusal may have scheduled.
  client.close();
});

test('a service that ends each connection is tried less and less often, until one has lasted or there is another token', async () => {
  const http = createServer();
  // With the usual ping interval the client's faked heartbeat timer would run out during the jump
  // of 61 seconds below. An hour keeps it quiet.
  const service = new Server(http, { pingInterval: 3_600_000 });
  const ends = (socket: Socket) => void socket.disconnect();
  service.on('connection', ends);
  await new Promise<void>((resolve) => http.listen(0, 'localhost', resolve));
  const uri = `http://localhost:${(http.address() as AddressInfo).port}`;
  // What the real network traffic runs on stays real. The clock of performance is faked too, so
  // advancing the timers also ages the connection as the manager measures it.
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'nextTick', 'queueMicrotask', 'Date'] });
  const client = new RTCSignalManager(uri, [], 'old');
  const { next } = enter(client, ALPHA);
  const isNow = (wanted: string) => next('onConnectionState', (state) => state === wanted);
  const tries = jest.spyOn(Connection.prototype, 'connect');
  /** The seconds until it tries again. */
  const pause = async () => {
    // The manager tells its rooms before it sets the timer, but this wait resumes only after that
    // handler has ended, so the timer is there to be advanced. A pause of 5000 ms ends the loop at
    // 5; the bound of 100 stops it when no try comes.
    await isNow('disconnected');
    tries.mockClear();
    let seconds = 0;
    for (; seconds < 100 && !tries.mock.calls.length; seconds += 1) jest.advanceTimersByTime(1000);
    return seconds;
  };
  const pauses = async (count: number) => {
    const all: number[] = [];
    while (all.length < count) all.push(await pause());
    return all;
  };

  void client.connect();
  // The pause doubles after each ending by the service, and 80 is cut to 60.
  expect(await pauses(6)).toEqual([5, 10, 20, 40, 60, 60]);
  // Another token sets the pause back to 5; with the same one the next would be 60.
  client.renew(uri, [], 'new');
  expect(await pauses(2)).toEqual([5, 10]);

  service.off('connection', ends);
  await isNow('connected');
  // The two pauses before have raised the next one to 20. Only a connection that lasted more than
  // 60 seconds brings it back to 5.
  jest.advanceTimersByTime(61_000);
  service.disconnectSockets();
  expect(await pause()).toBe(5);
  client.close();
  jest.useRealTimers();
  await service.close();
});
