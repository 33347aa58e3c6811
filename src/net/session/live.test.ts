/*
 * Drives the real store and session code against a test server, from the log-in through lost
 * connections to the log-out. The tests share one server and one store, so each signs in for
 * itself, and the hook after each signs out and waits for the server's part. Calls to
 * server.control cause the faults and write as another user while the client is away.
 */
import { WebSocket as Socket } from 'ws';
import { until } from '../../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../../scripts/testing/server';
import { setMessageDraft } from '../../app/chat/slices';
import { setServer, setServers } from '../../app/settings';
import type { State } from '../../app/store/access';
import { AppStore } from '../../app/store/store';
import { createAuth } from './authState';
import { reconnect } from './reconnect';
import { session } from './session';
import { SessionManager } from './SessionManager';

// A lost session comes back after some seconds.
jest.setTimeout(30_000);

const { dispatch, getState } = AppStore;
const ALPHA = 'g1@group.localhost';
const CHARLIE = 'g3@group.localhost';

let server: TestServer;
let auth: ReturnType<typeof createAuth>;

const signIn = (username: string) => auth.get().signIn({ type: 'native', username, password: 'password' });
const goOnline = async (username: string) => {
  await signIn(username);
  await until(() => dispatch(SessionManager.connect()));
};
/**
 * A chat that is not there yet gives an empty list, so this can be polled before the first message
 * arrives.
 */
const texts = ({ chat }: State, jid = ALPHA) => Object.values(chat[jid] ?? {}).map(({ body }) => body);
const write = (text: string) => server.control('write', { user: 'bob', set: ALPHA, text });

beforeAll(async () => {
  server = await startServer();
  dispatch(setServers({ test: { name: 'Test', address: server.address } }));
  dispatch(setServer('test'));
  auth = createAuth();
});
afterEach(async () => {
  await auth.get().signOut(true);
  // The log-out thunk completes with the local part alone; this promise also covers the requests
  // to the server, which would otherwise run into the next test.
  await session.serverLogout;
});
afterAll(() => server.stop());

test('after the log-in everything is there, and what others do follows', async () => {
  await goOnline('alice');
  const state = getState();
  expect(state.authentication.status).toBe('complete');
  expect(state).toMatchObject({ initialLogin: false, activeGroups: ['alice@localhost'], myAlias: 'Alice' });
  expect(state.groupFilters['i1@incident.localhost']).toContain('i1@incident.localhost');
  expect(state.invites[CHARLIE]).toHaveProperty('alice@localhost');
  expect(texts(state)).toHaveLength(10);
  await write('Good morning');
  await until((now) => texts(now).includes('Good morning'));
});

test('a lost session comes back by itself, with all that was written meanwhile, and without what was withdrawn', async () => {
  await goOnline('alice');
  const before = texts(getState());
  await server.control('unreachable', { unreachable: true });
  // The loss must have been noticed before the server is reachable again, or the messages below
  // might arrive over the old connection.
  await until(({ authentication }) => authentication.status === 'disconnected');
  // Nobody may still be shown as online while the connection is gone.
  expect(Object.values(getState().resources).filter(({ presence }) => presence === 'online')).toEqual([]);
  await server.control('unreachable', { unreachable: false });
  // More than the ten messages that the first test finds after a log-in, so a catch-up that
  // stopped at that number would not pass.
  for (let i = 1; i <= 25; i++) await write(`While away ${i}`);
  // Takes Alice out of a group while she is away; the last line of this test waits for her
  // permissions there to vanish.
  await server.control('join', { user: 'alice', set: 'g2@group.localhost', affiliation: 'none' });

  await until(({ authentication }) => authentication.status === 'reconnect complete');
  const wanted = [...before, ...Array.from({ length: 25 }, (_, i) => `While away ${i + 1}`)];
  // The status can change before the messages are in. Waiting for "at least" lets a surplus
  // through to the exact comparison below, which then fails on duplicates as well as on gaps. Both
  // sides are sorted, so the order is not tested.
  await until((now) => texts(now).length >= wanted.length);
  expect(texts(getState()).sort()).toEqual(wanted.sort());
  await until(({ permissions }) => !permissions['g2@group.localhost']);
});

test('a server that is up but broken is asked again until it answers', async () => {
  await goOnline('alice');
  // Set before the drop, so that the attempt to come back meets the error.
  await server.control('spoil', { path: '/settings', status: 500 });
  await server.control('drop');
  await until(({ authentication }) => authentication.status === 'reconnect complete');
  await write('Back again');
  await until((now) => texts(now).includes('Back again'));
});

// Each path holds up a different request, so the sign-out below interrupts the log-in at different
// points.
test.each(['/user/login', '/settings', '/api/requestItems'])('nothing of one account reaches the next when %s is slow', async (path) => {
  await goOnline('alice');
  dispatch(setMessageDraft(ALPHA, 'Do not tell Grace'));
  await auth.get().signOut(true);
  await session.serverLogout;

  await server.control('spoil', { path, delay: 500 });
  // Left running on purpose. The sign-out follows after 250 ms, while an answer delayed by 500 ms
  // is still to come, and so Alice's log-in goes on into Grace's session.
  const late = signIn('alice').then(() => dispatch(SessionManager.connect()));
  await new Promise((resolve) => setTimeout(resolve, 250));
  await auth.get().signOut(true);
  await goOnline('grace');
  // Awaited before the state is read, so that whatever Alice's log-in still does has happened by
  // then.
  await late;
  const { me, invites, messageDrafts, authentication, users } = getState();
  expect({ me, status: authentication.status, messageDrafts }).toEqual({ me: 'grace@localhost', status: 'complete', messageDrafts: {} });
  // Alice among the invitees counts as a leftover only when Grace is missing from the users.
  expect(Object.values(invites).some((invitees) => 'alice@localhost' in invitees && !('grace@localhost' in users))).toBe(false);
  await write('For Grace too');
});

test('signing out leaves nothing running', async () => {
  const sockets: Socket[] = [];
  const Original = globalThis.WebSocket;
  // Keeps a reference to each socket that is opened, which allows their states to be counted
  // later. It has to be in place before the log-in, as earlier sockets would go unseen.
  globalThis.WebSocket = class extends Socket {
    constructor(url: string) {
      super(url);
      sockets.push(this);
    }
  } as never;
  await goOnline('alice');
  for (let i = 0; i < 20; i++) {
    // Read before the reconnect is forced, so that the wait ends with the closing of this round
    // and not of an earlier one.
    const { closings } = session;
    SessionManager.forceReconnect();
    await until(() => session.closings > closings);
    // The pending timer is replaced by a direct call. This saves its delay in each of the twenty
    // rounds and keeps it from starting a second attempt beside this one.
    clearTimeout(session.reconnectTimer);
    await reconnect();
    expect(getState().authentication.status).toBe('reconnect complete');
  }
  // Only the socket of the last round may be left; one forgotten in any round would raise the
  // count to two.
  expect(sockets.filter(({ readyState }) => readyState !== Socket.CLOSED)).toHaveLength(1);

  const colleague = await server.signIn('bob');
  await colleague.connect();
  await auth.get().signOut();
  await session.serverLogout;
  // Sockets close some time after they are told to, hence the wait instead of a direct check.
  await until(() => sockets.every(({ readyState }) => readyState === Socket.CLOSED));
  expect(getState()).toMatchObject({ route: '/login', me: '', groups: {}, chat: {}, authentication: { status: 'disconnected' } });
  globalThis.WebSocket = Original;
});
