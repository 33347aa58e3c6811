import { until } from '../../scripts/testing/appSession';
import { startServer, type Colleague, type TestServer } from '../../scripts/testing/server';
import type { Message as ChatMessage, MessageRecord } from './chat/message';

const GROUP = 'g1@group.localhost';
const ALICE = 'alice@localhost';

let server: TestServer;
let bob: Colleague;
let map: string;

let endApp = () => {};

/** The app as it is after a start: it knows only what lies on the device. */
const startApp = async (account = 'alice') => {
  endApp();
  jest.resetModules();
  const { AppStore } = jest.requireActual<typeof import('../root/store')>('../root/store');
  jest.requireActual<typeof import('../store/access')>('../store/access').bindStore(AppStore);
  const { LocalDatabase } = jest.requireActual<typeof import('../net/database')>('../net/database');
  const { setServer, setServers } = jest.requireActual<typeof import('./account/actions')>('./account/actions');
  const { setMe } = jest.requireActual<typeof import('./sets/workspace')>('./sets/workspace');
  const { setResource } = jest.requireActual<typeof import('./positions/slices')>('./positions/slices');
  const queue = jest.requireActual<typeof import('../net/queue')>('../net/queue');
  const chat = jest.requireActual<typeof import('./chat/message')>('./chat/message');
  const { dispatch, getState } = AppStore;
  endApp = queue.stopOfflineQueue;

  jest.requireActual<typeof import('./queueHandlers')>('./queueHandlers').registerQueueHandlers();
  await LocalDatabase.initialize(account);
  dispatch(setServers({ test: { name: 'Test', address: server.address } }));
  dispatch(setServer('test'));
  dispatch(setMe(ALICE));
  dispatch(setResource('hh.app'));
  return {
    ...queue,
    ...chat,
    ...jest.requireActual<typeof import('../net/request')>('../net/request'),
    ...jest.requireActual<typeof import('./chat/actions')>('./chat/actions'),
    ...jest.requireActual<typeof import('./chat/outbox')>('./chat/outbox'),
    ...jest.requireActual<typeof import('./drawings/actions')>('./drawings/actions'),
    ...jest.requireActual<typeof import('./sets/itemQuery')>('./sets/itemQuery'),
    ...jest.requireActual<typeof import('./sets/membership')>('./sets/membership'),
    ...jest.requireActual<typeof import('./sets/profile')>('./sets/profile'),
    ...jest.requireActual<typeof import('../platform/overlays')>('../platform/overlays'),
    ...jest.requireActual<typeof import('../platform/files')>('../platform/files'),
    ...jest.requireActual<typeof import('../core/loginNumber')>('../core/loginNumber'),
    LocalDatabase,
    getState,
    dispatch,
    /** Waits until just these types wait to be sent. */
    holds: (...types: string[]) => until(async () => String((await queue.waitingRequests()).map(({ type }) => type)) === String(types)),
    /** Waits until everything has been answered. */
    isDone: () => until(async () => (await queue.queuedRequests()).every(({ request }) => request.refusal !== undefined)),
    message: (body: string, to = GROUP) =>
      chat.writeMessage({ id: `own-${++messages}`, type: 'text', to, from: `${ALICE}/hh.app`, body, delay: '2025-01-01T12:00:00Z' }),
    /** What a conversation shows, with a mark on what waits and on what was refused. */
    shown: (jid = GROUP) =>
      Object.values(getState().chat[jid] ?? {}).map(
        ({ body, pending, refused }) => `${body}${refused ? `: ${refused}` : pending ? '?' : ''}`,
      ),
  };
};
let messages = 0;

const history = async (set: string, number: number): Promise<ChatMessage[]> => {
  const q = JSON.stringify({ [set]: { [`chat(number=${number})`]: 1 } });
  const { reply } = await bob.post('/api/requestItems', { q });
  return reply.query[set][`chat(number=${number})`];
};
const bodies = async (number: number) => (await history(GROUP, number)).map(({ body }) => body);

const signIn = () => {
  const body = new URLSearchParams({ username: 'alice', password: 'password', resource: 'hh.app' });
  return fetch(`${server.url}/user/login`, { method: 'POST', body, credentials: 'include' });
};

beforeAll(async () => {
  server = await startServer();
  bob = await server.signIn('bob');
  await signIn();
  const { reply } = await bob.post('/api/requestItems', { q: JSON.stringify({ [GROUP]: 1 }) });
  map = reply.groups[GROUP].map;
});
afterAll(() => {
  endApp();
  return server.stop();
});

test('what is written without a connection outlives a restart, and reaches the server once and in order', async () => {
  const written = ['Engine & <ladder>', 'المحرك في الطريق', 'Engine & <ladder>'];
  const pasted = 'Engine &\u0003 <ladder>\ud83d';
  const drawing = (id: string, label: string) => ({
    id,
    geometry: {
      type: 'LineString',
      coordinates: [
        [4.9, 52.3],
        [4.91, 52.31],
      ],
    },
    properties: { type: 'pen', label, color: 'FF0000' },
  });
  const app = await startApp();
  await server.control('unreachable', { unreachable: true });
  for (const body of [pasted, ...written.slice(1)]) app.dispatch(app.sendMessage(GROUP, app.message(body)));
  await app.holds('message', 'message', 'message');
  app.dispatch(app.updateFeatures(map, [drawing('hose', 'Hose'), drawing('gone', 'Gone')]));
  await app.holds('message', 'message', 'message', 'feature', 'feature');
  app.dispatch(app.updateFeatures(map, [drawing('hose', 'Hose 2')]));
  app.dispatch(app.removeFeatures(map, [drawing('gone', '')]));
  for (const props of [{ alias: 'Ally', notes: 'On call' }, { alias: 'Al' }]) {
    void app.queueRequest({ type: 'profile-update', data: { jid: ALICE, props } });
  }
  // Of a drawing that has not gone out yet only the newest state waits.
  await until(async () => JSON.stringify(await app.queuedRequests()).includes('Hose 2'));
  const all = ['message', 'message', 'message', 'feature', 'feature', 'feature-delete', 'profile-update', 'profile-update'];
  await app.holds(...all);

  const restarted = await startApp();
  await restarted.holds(...all);
  await server.control('unreachable', { unreachable: false });
  restarted.processOfflineQueue();
  await restarted.isDone();
  expect(await bodies(3)).toEqual(written);
  await restarted.dispatch(restarted.getWhiteboard(map));
  const { features = {} } = restarted.getState().whiteboards[map];
  expect(features.hose.properties.label).toBe('Hose 2');
  expect(features).not.toHaveProperty('gone');
  const { reply } = await bob.post('/api/requestItems', { q: JSON.stringify({ [ALICE]: 1 }) });
  expect(reply.users[ALICE]).toMatchObject({ alias: 'Al', notes: 'On call' });
});

test('the server’s copy takes the place of one message that was written here, whether it is pushed or comes with the history', async () => {
  const app = await startApp();
  const { DOMParser } = jest.requireActual<typeof import('../core/xml')>('../core/xml');
  await bob.connect();
  // Two equal ones in one second, and one whose echo gets lost.
  for (const body of ['Water on', 'Water on', 'Ladder up']) app.dispatch(app.sendMessage(GROUP, app.message(body)));
  expect(app.shown()).toEqual(['Water on?', 'Water on?', 'Ladder up?']);

  for (const left of [
    ['Water on', 'Water on?', 'Ladder up?'],
    ['Water on', 'Water on', 'Ladder up?'],
  ]) {
    const echo = new DOMParser().parseFromString(await bob.frame('Water on')).getElementsByTagName('message');
    app.dispatch(app.notifyMessage(app.Message.fromXML(undefined, echo.item(1)!).toObject()));
    expect(app.shown()).toEqual(left);
  }
  await app.isDone();
  const term = 'chat(number=3)';
  const { reply } = await bob.post('/api/requestItems', { q: JSON.stringify({ [GROUP]: { [term]: 1 } }) });
  app.dispatch(app.addChatMessages(GROUP, app.readHistory(undefined, reply.query[GROUP][term])));
  expect(app.shown()).toEqual(['Water on', 'Water on', 'Ladder up']);
  expect(app.getState().newMessages).toEqual({});
});

test('an edit made while an earlier one is on its way is sent too', async () => {
  const app = await startApp();
  const edit = (props: object) => app.queueRequest({ type: 'profile-update', data: { jid: ALICE, props } });
  await server.control('spoil', { path: '/api/groups/profile/set', delay: 500 });
  await edit({ alias: 'Lee', notes: 'On leave' });
  await app.holds();
  await edit({ alias: 'Liz' });
  await app.holds('profile-update');
  await app.isDone();
  const { reply } = await bob.post('/api/requestItems', { q: JSON.stringify({ [ALICE]: 1 }) });
  expect(reply.users[ALICE]).toMatchObject({ alias: 'Liz', notes: 'On leave' });
});

test('the last choice about oneself holds, whether an earlier one waits or fails late', async () => {
  const app = await startApp();
  app.dispatch(app.addSet({ [ALICE]: { jid: ALICE, type: 'user' } }, 'user'));
  const choose = (alias: string) => app.dispatch(app.updateProfile(ALICE, { alias }));
  const chosen = async () => {
    app.processOfflineQueue();
    await app.isDone();
    return (await bob.post('/api/requestItems', { q: JSON.stringify({ [ALICE]: 1 }) })).reply.users[ALICE].alias;
  };
  await server.control('unreachable', { unreachable: true });
  expect(await choose('Ada')).toBeUndefined();
  await app.holds('profile-update');
  await server.control('unreachable', { unreachable: false });
  await choose('Ada');
  expect(await chosen()).toBe('Ada');

  await server.control('unreachable', { unreachable: true });
  await choose('Ann');
  await server.control('unreachable', { unreachable: false });
  await choose('Ava');
  expect(await chosen()).toBe('Ava');

  await server.control('spoil', { path: '/api/groups/profile/set', delay: 300, status: 0 });
  await Promise.all([choose('Bea'), choose('Bo')]);
  expect(await chosen()).toBe('Bo');
});

test('what the server refuses of what I tell about myself does not stay on my phone; what I choose after that does', async () => {
  const app = await startApp();
  const shown = () => app.getState().users[ALICE];
  const choose = (fields: object) => app.dispatch(app.updateProfile(ALICE, fields));
  app.dispatch(app.addSet({ [ALICE]: { jid: ALICE, type: 'user' } }, 'user'));
  await server.control('spoil', { path: '/api/groups/profile/set', status: 403, times: 5 });
  await server.control('spoil', { path: '/api/requestItems', delay: 300 });
  await choose({ status: { value: 'Off duty' }, latitude: 52, color: 'ff0000' });
  expect(shown().status?.value).toBe('Off duty');
  await app.isDone();
  await choose({ color: '00ff00' });
  await until(() => shown().status?.value === 'On duty');
  // The server has never heard of a home.
  expect(shown()).toMatchObject({ latitude: undefined, color: '00ff00' });
});

test('of all that I change about myself without a connection, only what the server refuses is lost, and told', async () => {
  const app = await startApp();
  app.dispatch(app.addSet({ [ALICE]: { jid: ALICE, type: 'user' } }, 'user'));
  await server.control('unreachable', { unreachable: true });
  for (const fields of [{ notes: 'By boat' }, { alias: 'Bob' }, { latitude: 53, longitude: 10 }]) {
    await app.dispatch(app.updateProfile(ALICE, fields));
  }
  await server.control('unreachable', { unreachable: false });
  app.processOfflineQueue();
  await app.isDone();
  const { reply } = await bob.post('/api/requestItems', { q: JSON.stringify({ [ALICE]: 1 }) });
  expect(reply.users[ALICE]).toMatchObject({ notes: 'By boat', latitude: 53, longitude: 10 });
  expect(app.toasts.entries()).toMatchObject([{ value: 'Failed to update "Alias"\nA colleague is called "Bob" already' }]);
  await until(() => app.getState().users[ALICE].alias === reply.users[ALICE].alias);
});

test('what I tell about myself is neither lost nor hidden when the app ends before the server has answered', async () => {
  const app = await startApp();
  app.dispatch(app.addSet({ [ALICE]: { jid: ALICE, type: 'user' } }, 'user'));
  await server.control('spoil', { path: '/api/groups/profile/set', delay: 10_000, status: 502 });
  const answered = app.dispatch(app.updateProfile(ALICE, { alias: 'Kim' })).then(() => 'answered');
  expect(await Promise.race([answered, app.holds('profile-update')])).toBe(true);
  const restarted = await startApp();
  expect((await restarted.loginRequestItems()).users[ALICE].alias).toBe('Kim');
  restarted.processOfflineQueue(() => true);
  await restarted.isDone();
  const { reply } = await bob.post('/api/requestItems', { q: JSON.stringify({ [ALICE]: 1 }) });
  expect(reply.users[ALICE].alias).toBe('Kim');
});

test('a refused photo tells why and marks its message; what comes behind it is sent', async () => {
  const app = await startApp();
  const photo = app.message('Look at this');
  app.dispatch(app.addChatMessages(GROUP, [{ ...photo, pending: true }]));
  await server.control('spoil', { path: '/api/objects/publish', status: 400, reason: 'The folder is full' });
  const object = { name: 'roof.jpg', type: 'image/jpeg', uri: 'f/roof.jpg', setJid: GROUP };
  await app.queueRequest({ type: 'publish', publish: { object }, message: photo });
  app.dispatch(app.sendMessage(GROUP, app.message('Roof is open')));
  await app.isDone();
  expect(await bodies(1)).toEqual(['Roof is open']);
  expect(app.getState().chat[GROUP][photo.id].error).toEqual({ filename: 'roof.jpg' });
  expect(app.toasts.entries()).toMatchObject([{ value: expect.stringMatching(/roof.jpg.*\nThe folder is full/) }]);
  await app.dispatch(app.takeBackMessage(app.getState().chat[GROUP][photo.id]));
});

test('a refused message holds up nothing, and outlives a restart until it is sent again or taken back', async () => {
  const [DIVERS, why] = ['g11@group.localhost', 'You are no member of Dive Team'];
  const app = await startApp();
  for (const body of ['Under water', 'Lost for words']) app.dispatch(app.sendMessage(DIVERS, app.message(body, DIVERS)));
  app.dispatch(app.sendMessage(GROUP, app.message('On land')));
  await until(async () => (await bodies(1))[0] === 'On land');
  app.dispatch({ type: 'CLEAR_CHAT_MESSAGES', jid: DIVERS });
  expect(app.shown(DIVERS)).toEqual([`Under water: ${why}`, `Lost for words: ${why}`]);

  const restarted = await startApp();
  await restarted.dispatch(restarted.showQueuedMessages());
  expect(restarted.shown(DIVERS)).toEqual([`Under water: ${why}`, `Lost for words: ${why}`]);
  await server.control('join', { user: 'alice', set: DIVERS, affiliation: 'member' });
  const [again, back] = Object.values(restarted.getState().chat[DIVERS]);
  await restarted.dispatch(restarted.takeBackMessage(back));
  await restarted.dispatch(restarted.sendMessageAgain(again));
  expect(restarted.shown(DIVERS)).toEqual(['Under water?']);
  await restarted.isDone();
  expect((await history(DIVERS, 2)).map(({ body }) => body)).toEqual([expect.not.stringContaining('Lost'), 'Under water']);
});

test('a message waits once the device has noted it down; when it cannot, its writer is told and may try again', async () => {
  const app = await startApp();
  jest.spyOn(app.LocalDatabase.getTable('uploadItems'), 'insert').mockRejectedValueOnce(new Error('No room'));
  app.dispatch(app.sendMessage(GROUP, app.message('Hose is out')));
  const message = () => Object.values(app.getState().chat[GROUP])[0];
  expect(message().unsaved).toBe(true);
  await until(() => message().refused);
  await app.dispatch(app.sendMessageAgain(message()));
  expect(message()).toMatchObject({ pending: true, unsaved: false });
  await app.isDone();
  expect(await bodies(1)).toEqual(['Hose is out']);
});

test.each([
  ['nothing', 0],
  ['401', 401],
  ['500', 500],
  ['502', 502],
])('a message whose answer is lost is not sent twice when the history answers %s, and neither is its equal', async (_, status) => {
  const text = `Copy that ${status}`;
  const app = await startApp();
  const loseAnswer = () => server.control('spoil', { path: '/api/groups/chat/set', isLost: true });
  await loseAnswer();
  for (const body of [text, text]) app.dispatch(app.sendMessage(GROUP, app.message(body)));
  await until(async () => (await bodies(1))[0] === text);

  const restarted = await startApp();
  // A log-in that broke off has brought the first one already.
  restarted.dispatch(restarted.addChatMessages(GROUP, restarted.readHistory(undefined, await history(GROUP, 1))));
  await restarted.dispatch(restarted.showQueuedMessages());
  expect(restarted.shown()).toEqual([text, `${text}?`, `${text}?`]);
  // Nor does it go out again because the look at the history fails.
  await server.control('spoil', { path: '/api/requestItems', status });
  restarted.processOfflineQueue(() => true);
  await until(() => restarted.shown().length === 2);
  await loseAnswer();
  await restarted.isDone();
  expect(restarted.shown()).toEqual([text, text]);
  expect((await bodies(3)).filter((body: string) => body === text)).toHaveLength(2);
});

const photo = () => ({ uid: 'roof', uri: 'roof.jpg', name: 'roof.jpg', copy: 'roof.jpg', unpublished: true });
const report = { jid: 'local', id: 'local', name: 'Roof', type: 'application/x-vnd.ostrevan.sr', data: { text: 'Smoke' } };
const shape = { geometry: { type: 'Point', coordinates: [4.9, 52.3] }, properties: { type: 'text', label: 'Hose' } };

test.each<[type: string, isDone: boolean, request: (message: MessageRecord) => object]>([
  ['message', false, (message) => ({ message })],
  ['publish', false, () => ({ publish: { object: { name: 'roof.jpg', type: 'image/jpeg', uri: 'f/gone.jpg', setJid: GROUP } } })],
  ['sitrep', false, () => ({ setOpts: { set: GROUP, container: 'share' }, sitrep: report })],
  ['sitrep-update', false, () => ({ sitrep: { ...report, files_added: [photo()] } })],
  // These ask only once: the answer is noted.
  ['feature', true, () => ({ jid: map, geoJson: { id: 'hose', ...shape } })],
  ['feature-delete', true, () => ({ jid: map, featureId: 'hose' })],
  ['profile-update', true, () => ({ data: { jid: ALICE, props: { notes: 'Out' } } })],
])('of a %s nothing more is sent once its log-in is over', async (type, isDone, request) => {
  const app = await startApp();
  await app.Files.write('roof.jpg', new Uint8Array(3));
  const fetched = globalThis.fetch;
  let answer = () => {};
  const requests = jest.spyOn(globalThis, 'fetch').mockImplementation(async (...given) => {
    await new Promise<void>((resolve) => (answer = resolve));
    return fetched(...given);
  });
  void app.queueRequest({ type, ...request(app.message('Only mine')), wasTried: true } as any);
  await until(() => requests.mock.calls.length === 1);
  app.nextLogin();
  answer();
  if (isDone) await app.isDone();
  else await app.holds(type);
  expect(requests).toHaveBeenCalledTimes(1);
  requests.mockRestore();
  expect((await app.queuedRequests()).every((queued) => queued.request.refusal === undefined)).toBe(true);
  await app.reviseRequest(
    () => true,
    () => undefined,
  );
});

test('a drawing that meets an ended session is kept for the next one', async () => {
  const app = await startApp();
  await server.control('endSessions', { user: 'alice' });
  const requests = jest.spyOn(globalThis, 'fetch');
  app.dispatch(app.removeFeatures(map, [{ id: 'f1', properties: { type: 'text' } }]));
  await until(() => requests.mock.calls.length === 1);
  await app.holds('feature-delete');
  requests.mockRestore();
  await signIn();
  app.processOfflineQueue();
  await app.isDone();
  await app.dispatch(app.getWhiteboard(map));
  expect(Object.keys(app.getState().whiteboards[map].features!)).not.toContain('f1');
});

test('who logs out and in again while a message is on its way does not send it twice', async () => {
  const app = await startApp();
  await server.control('spoil', { path: '/api/groups/chat/set', delay: 500 });
  app.dispatch(app.sendMessage(GROUP, app.message('Only once')));
  await until(async () => (await bodies(1))[0] === 'Only once');
  app.stopOfflineQueue();
  app.processOfflineQueue();
  await app.isDone();
  expect((await bodies(2))[0]).not.toBe('Only once');
});

test('what is written just before somebody else signs in waits for its writer', async () => {
  const app = await startApp('grace');
  await server.control('unreachable', { unreachable: true });
  for (const body of ['On the roof', 'Still there', 'Down again']) app.dispatch(app.sendMessage(GROUP, app.message(body)));
  await app.LocalDatabase.initialize('henry');
  expect(await app.queuedRequests()).toEqual([]);
  await app.LocalDatabase.initialize('grace');
  await app.holds('message', 'message', 'message');
  await server.control('unreachable', { unreachable: false });
  app.processOfflineQueue();
  await app.isDone();
});

test('after a log-out a late answer leaves the rows of the next account alone', async () => {
  const app = await startApp('dave');
  const answers: (() => void)[] = [];
  app.registerHandler('upload', { process: () => new Promise<void>((resolve) => answers.push(resolve)) });
  await app.queueRequest({ type: 'upload' });
  await until(() => answers.length === 1);
  app.stopOfflineQueue();

  await app.LocalDatabase.initialize('erin');
  await app.queueRequest({ type: 'upload' });
  app.processOfflineQueue();
  await until(() => answers.length === 2);
  answers[0]();
  const rows = app.LocalDatabase.getTable('uploadItems');
  expect(await rows.next()).toMatchObject({ id: 1 });
  answers[1]();
  await app.isDone();
  await app.LocalDatabase.initialize('dave');
  expect(await rows.next()).toMatchObject({ id: 1 });
});

test('what has no answer is tried ever more rarely, and after three tries holds up only what is about the same', async () => {
  const app = await startApp('frank');
  const log: string[] = [];
  let isBroken = true;
  app.registerHandler('feature', {
    about: ({ about }) => about,
    process: async ({ about, text }) => {
      log.push(text);
      if (about === 'hose' && isBroken) throw new app.RequestError('', { status: 500 });
    },
  });
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'nextTick', 'queueMicrotask'] });
  const passes = async (seconds: number, ...expected: string[]) => {
    for (let i = 0; i < seconds * 10; i++) {
      jest.advanceTimersByTime(100);
      await app.queuedRequests();
      await app.queuedRequests();
    }
    expect(log.splice(0)).toEqual(expected);
  };
  try {
    app.processOfflineQueue(() => true);
    // Nobody sends this kind yet: it is kept.
    await app.queueRequest({ type: 'upload' });
    for (const text of ['hose 1', 'hose 2', 'pump']) await app.queueRequest({ type: 'feature', about: text.slice(0, 4), text });
    await passes(1, 'hose 1');
    await passes(2, 'hose 1');
    await passes(3, 'hose 1', 'pump');
    await passes(60, 'hose 1', 'hose 1', 'hose 1', 'hose 1');
    isBroken = false;
    await passes(60, 'hose 1', 'hose 2');
    await app.holds('upload');
  } finally {
    jest.useRealTimers();
  }
});
