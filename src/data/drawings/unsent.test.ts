/*
 * Runs the app's own store and offline queue against a test server, with Alice as the user of the
 * app and Bob as a colleague, to see how local changes, answers and pushes settle on one
 * whiteboard. The tests share one session and one board and build on each other, so their order
 * matters. Stopping the queue plays the part of a lost connection. Since `send` leaves the queue
 * running, a test that needs it stopped has to stop it itself.
 */
import { signInApp, until } from '../../../scripts/testing/appSession';
import { startServer, type Colleague, type TestServer } from '../../../scripts/testing/server';
import { flushSaves } from '../../core/delayedSaves';
import { nextLogin } from '../../core/loginNumber';
import { LocalDatabase } from '../../net/database';
import { processOfflineQueue, queuedRequests, stopOfflineQueue } from '../../net/queue';
import { FileError } from '../../platform/files';
import { toasts } from '../../platform/overlays';
import { AppStore } from '../../root/store';
import { registerQueueHandlers } from '../queueHandlers';
import { getWhiteboard, removeFeatures, updateFeatures } from './actions';
import { isNews, noteAnswer, noteChange } from './unsent';
import { WhiteboardApi } from './whiteboardApi';

const { dispatch, getState } = AppStore;

let server: TestServer;
let bob: Colleague;
let alice: Awaited<ReturnType<typeof signInApp>>;
let board: string;

beforeAll(async () => {
  server = await startServer();
  [alice, bob] = await Promise.all([signInApp(server, 'alice'), server.signIn('bob')]);
  registerQueueHandlers();
  await alice.connect();
  board = getState().groups['g1@group.localhost'].map!;
  await dispatch(getWhiteboard(board));
});
afterAll(async () => {
  stopOfflineQueue();
  await alice.disconnect();
  await server.stop();
});

const drawing = (id: string, label = '') => ({
  id,
  geometry: { type: 'Point', coordinates: [4.9, 52.3] },
  properties: { type: 'text', label },
});
/**
 * Flushing hands the change on at once. Without it, two calls in a row could be saved as one.
 */
const draw = (id: string, label: string) => {
  dispatch(updateFeatures(board, [drawing(id, label)]));
  flushSaves();
};
const erase = (id: string) => dispatch(removeFeatures(board, [drawing(id)]));

/**
 * Goes straight to the server, so Alice's store learns of it only through a push or by loading the
 * whiteboard.
 */
const drawAsBob = (id: string, label: string) => {
  const properties = '<properties><type>text</type></properties>';
  const feature = `<text value="${label}"><coordinates>4.9,52.3</coordinates>${properties}</text>`;
  return bob.post('/api/objects/whiteboard/update', {
    jid: board,
    item: `<item id="${id}"><feature xmlns="ostrevan:wb">${feature}</feature></item>`,
  });
};

const labels = (...ids: string[]) => ids.map((id) => getState().whiteboards[board].features?.[id]?.properties.label);
/**
 * An empty queue shows that the requests are done, not that their pushes have come back. `told`
 * waits for those.
 */
const send = async () => {
  processOfflineQueue(() => true);
  await until(async () => (await queuedRequests()).length === 0);
};
/**
 * Drawings made here carry no `modifiedBy`, so a value shows that word from the server has reached
 * the store.
 */
const told = (id: string) => until(({ whiteboards }) => whiteboards[board].features?.[id]?.properties.modifiedBy);

test('what waits for a connection is neither lost, undone nor brought back when the whiteboard is loaded first', async () => {
  draw('changed', 'Old');
  draw('deleted', 'Old');
  await send();
  await Promise.all([told('changed'), told('deleted')]);
  // The next three changes stay on this device, while the server still has the old states of two
  // drawings and knows nothing of the third.
  stopOfflineQueue();
  draw('new', 'Mine');
  draw('changed', 'Mine');
  erase('deleted');
  await drawAsBob('other', 'Bob');
  await dispatch(getWhiteboard(board));
  expect(labels('new', 'changed', 'deleted', 'other')).toEqual(['Mine', 'Mine', undefined, 'Bob']);
  await send();
  await dispatch(getWhiteboard(board));
  expect(labels('new', 'changed', 'deleted', 'other')).toEqual(['Mine', 'Mine', undefined, 'Bob']);
});

test('what has happened since the whiteboard was asked for is newer than the answer', async () => {
  // The delay leaves time for a push, an own drawing and an own deletion before the answer
  // arrives.
  await server.control('spoil', { path: '/api/objects/whiteboard', delay: 700 });
  const answer = dispatch(getWhiteboard(board));
  await drawAsBob('late', 'Bob');
  await told('late');
  draw('mine', 'Mine');
  // Bob drew this one in the test before.
  erase('other');
  await send();
  await answer;
  expect(labels('late', 'mine', 'other')).toEqual(['Bob', 'Mine', undefined]);
});

test('the echo of a change leaves a later one alone, and others are believed as soon as ours has arrived', async () => {
  draw('hose', 'One');
  stopOfflineQueue();
  draw('hose', 'Two');
  // Has the same label as Alice's first change, so it looks like its echo while "Two" is still
  // waiting.
  await drawAsBob('hose', 'One');
  // That a push was ignored cannot be seen. This later one serves as a marker: once it is here,
  // the one for "hose" has been dealt with.
  await drawAsBob('mark', '');
  await told('mark');
  expect(labels('hose')).toEqual(['Two']);
  await send();
  await told('hose');
  await drawAsBob('hose', 'Three');
  await until(() => labels('hose')[0] === 'Three');
});

// The last column holds the three results of `isNews` below, in order. An accepted deletion of our
// own is still to be echoed, so the first one pushed is no news. A refused one has no echo, so the
// first one pushed must already be somebody else's.
test.each([
  ['accepted', true, [false, true, true]],
  ['refused', false, [true, true, true]],
])('what has been restored stays until somebody else deletes it, when the own deletion was %s', (_, isAccepted, believed) => {
  const restored = drawing('cut');
  noteChange(board, 'cut');
  if (isAccepted) noteAnswer(board, 'cut', true);
  noteChange(board, 'cut', restored);
  // Here the refusal arrives only after the restoration has been noted. In the accepted case the
  // answer came before it.
  if (!isAccepted) noteAnswer(board, 'cut', false);
  noteAnswer(board, 'cut', true, restored);
  // Our deletion, our restoration, and then somebody else's deletion
  expect([isNews(board, 'cut'), isNews(board, 'cut', restored), isNews(board, 'cut')]).toEqual(believed);
});

test('a server that rewrites a drawing tells at once who has changed it, and takes nothing back', async () => {
  stopOfflineQueue();
  draw('sign', 'Mine');
  const feature = '<text value="MINE"><coordinates>4.9,52.3</coordinates><properties><type>text</type></properties></text>';
  // Names Alice as publisher but spells the label differently from what she drew. Her name has to
  // be taken over, while her own label stays.
  const item = `<item id="sign" publisher="${alice.id}"><feature xmlns="ostrevan:wb">${feature}</feature></item>`;
  await server.control('push', { frame: `<message><event><items node="object:${board}">${item}</items></event></message>` });
  expect([await told('sign'), ...labels('sign')]).toEqual([alice.id, 'Mine']);
});

test('a refused change is taken back', async () => {
  processOfflineQueue(() => true);
  draw('gate', 'North');
  await told('gate');
  await server.control('spoil', { path: '/api/objects/whiteboard/update', status: 400 });
  draw('gate', 'South');
  // "North" comes back with the whiteboard, which is loaded again after the refusal.
  await until(() => labels('gate')[0] === 'North');
});

test('a drawing that is refused while its whiteboard is on its way does not stay', async () => {
  await server.control('spoil', { path: '/api/objects/whiteboard', delay: 700 });
  const answer = dispatch(getWhiteboard(board));
  await server.control('spoil', { path: '/api/objects/whiteboard/update', status: 400 });
  draw('pump', 'Mine');
  await answer;
  // Neither the delayed answer nor the note of the own change may keep the drawing alive after its
  // refusal.
  await until(() => labels('pump')[0] === undefined);
});

test('what a full device has no room to note down goes out at once, or after what waits for a connection', async () => {
  const isTold = () => toasts.entries().some(({ value }) => value === 'There is no room left on this device.');
  /** What everybody sees. */
  const shared = async (id: string) => (await WhiteboardApi.get(board))?.features?.[id]?.properties.label;
  processOfflineQueue(() => true);
  draw('erased', 'Old');
  await told('erased');
  // Empties the queue, so that "dragged" is the only drawing waiting in it later on.
  await send();
  stopOfflineQueue();
  draw('dragged', 'First');
  await until(async () => (await queuedRequests()).length > 0);
  // From here on nothing new can be queued, while "First" is already stored.
  const full = jest.spyOn(LocalDatabase.getTable('uploadItems'), 'insert').mockRejectedValue(new FileError('full'));
  draw('drawn', 'Mine');
  erase('erased');
  await until(async () => (await shared('drawn')) === 'Mine' && !(await shared('erased')));
  // Both changes were answered at the first attempt, so there was nothing to warn of.
  expect(isTold()).toBe(false);

  // "First" still lies in the queue, so "Last" is held back and the user is told. It goes out once
  // `send` has emptied the queue.
  draw('dragged', 'Last');
  await until(isTold);
  await send();
  await until(async () => (await shared('dragged')) === 'Last');
  full.mockRestore();
});

test('what is refused after a restart is taken back, too', async () => {
  stopOfflineQueue();
  draw('tower', 'Mine');
  await until(async () => (await queuedRequests()).length > 0);
  // From now on only the queue knows of it.
  nextLogin();
  await server.control('spoil', { path: '/api/objects/whiteboard/update', status: 400 });
  await send();
  await until(() => labels('tower')[0] === undefined);
});

test('one lost answer leaves no map without its drawings', async () => {
  // Empties the board in the store first, so that whatever is found at the end must have come from
  // the server.
  dispatch({ type: 'UPDATE_WHITEBOARD', jid: board, whiteboard: { [board]: { features: {} } } });
  await server.control('spoil', { path: '/api/objects/whiteboard', status: 503 });
  await dispatch(getWhiteboard(board));
  expect(Object.keys(getState().whiteboards[board].features!).length).toBeGreaterThan(0);
});

test('an answer that cannot be read takes nothing from a whiteboard, and is told', async () => {
  // The whole record is compared, so a failed reading may not change its other fields either, such
  // as `drawings`.
  const drawn = getState().whiteboards[board];
  await server.control('spoil', { path: '/api/objects/whiteboard', status: 200 });
  await dispatch(getWhiteboard(board));
  expect(getState().whiteboards[board]).toEqual(drawn);
  expect(toasts.entries().at(-1)?.value).toBe('Something went wrong fetching the whiteboard');
});
