/*
 * Runs uploads of the signed-in account through the real queue, manager and store against a test
 * server, and asks a second account what has arrived. A test usually sends a file under a name of
 * its own, disturbs the way with a slow pace, a spoiled answer, a cut or a log-out, and waits
 * until the card, the queue, the tables and the folder show the end state. Server, store and queue
 * are shared and the tests run in order, so one that slows the server or stops the queue has to
 * undo that before the next begins.
 */
import { createHash, randomFillSync } from 'node:crypto';
import { signInApp, until } from '../../../scripts/testing/appSession';
import { startServer, type Colleague, type TestServer } from '../../../scripts/testing/server';
import { ApiEndpoints } from '../../net/endpoints';
import { LocalDatabase } from '../../net/database';
import { OfflineRequestType, processOfflineQueue, queuedRequests, queueRequest, stopOfflineQueue } from '../../net/queue';
import { buildEndpoint } from '../../net/servers';
import { pickedAddress } from '../../platform/browserFiles';
import { FileError, Files } from '../../platform/files';
import { toasts } from '../../platform/overlays';
import { AppStore } from '../../root/store';
import { addChatMessages, hideUnsentMessage, setPendingAttachment } from '../chat/actions';
import type { MessageRecord } from '../chat/message';
import { sendMessageAgain, showQueuedMessages, takeBackMessage } from '../chat/outbox';
import { caches, uploadsFolder } from '../files/folders';
import { registerQueueHandlers } from '../queueHandlers';
import { ServiceRegistry } from '../services';
import { pendingChatSubmits } from './pendingChatSubmits';
import { queueUpload } from './queueUpload';
import * as requests from './requests';
import { DirectApi, ProxyApi } from './uploadApi';
import { State, Type } from './uploadBundle';
import { registerUploads } from './uploadManager';
import { fileUploads } from './uploadTask';

const { dispatch, getState } = AppStore;
const { Upload } = ServiceRegistry;
const ALPHA = 'g1@group.localhost';
const UNREACHABLE = 'Unable to reach the server. Check your connection and try again.';

let server: TestServer;
let bob: Colleague;
let session: Awaited<ReturnType<typeof signInApp>>;
let root: number;
/**
 * The newest toast, so an older one can still be there: a test that waits for a new one has to
 * wait for something else as well.
 */
const notice = () => toasts.entries().at(-1)?.value;
const direct = () => new DirectApi(buildEndpoint(ApiEndpoints.OBJECT_ENTRYPOINT));

// The connection comes before the root folder is read, because the group is taken from the store.
// The handlers and the manager are registered before the api is set, and the queue runs last, when
// whatever it hands on finds somebody to take it.
beforeAll(async () => {
  server = await startServer();
  session = await signInApp(server, 'alice');
  await session.connect();
  root = getState().groups[ALPHA].rootNodeId!;
  bob = await server.signIn('bob');
  registerQueueHandlers();
  registerUploads();
  // The first call creates the manager from what registerUploads() has handed in. Made earlier, it
  // would leave the service without one, and a scheduled file would vanish without an error.
  Upload.setApi(direct());
  processOfflineQueue(() => true);
});
afterAll(async () => {
  stopOfflineQueue();
  await session.disconnect();
  await server.stop();
});

const random = (size: number) => randomFillSync(new Uint8Array(size));
const digest = (content: Uint8Array) => createHash('sha256').update(content).digest('hex');

/** The file's name is the upload's id as well. */
const send = (name: string, type: number, { content = random(10), attach = false, folder = root } = {}) =>
  queueUpload({
    id: name,
    file: { name, uri: pickedAddress(new File([content], name)), size: content.length, type: 'application/octet-stream' },
    props: { name, setJid: ALPHA, containerType: 'share', uri: null, parentNode: folder },
    publish: true,
    attach,
    message: { to: ALPHA, attachmentId: name },
    type,
  });

/** What everybody finds in the folder under this name. */
const published = async (name: string): Promise<{ jid: string; uri: string }[]> => {
  // Looks through all folders below the root, so a file that landed in the wrong one is found too.
  const term = `files(nodeId=${root},recursive)`;
  const { reply } = await bob.post('/api/requestItems', { q: JSON.stringify({ [ALPHA]: { [term]: 1 } }) });
  // Gives back a list and not the first hit, so that a file published twice shows as a length of
  // 2.
  return reply.query[ALPHA][term].filter((object: { name: string }) => object.name === name);
};
const download = async (uri: string) =>
  new Uint8Array(await (await fetch(buildEndpoint(ApiEndpoints.OBJECT_PREFIX + uri), { credentials: 'include' })).arrayBuffer());
const card = (id: string) => getState().uploads.details[id];
/**
 * Resolves to the text of the reason, which the tests compare. A card in ERROR without a reason
 * does not count and is waited on further.
 */
const failure = (id: string) => until(() => card(id)?.state === State.ERROR && card(id)?.reason);
/**
 * A running total for the whole server, so it only means something as a difference between two
 * readings.
 */
const received = async () => (await server.control('received')).received as number;

test('a file goes on through cuts and a restart from where it was, is published once, and leaves nothing behind', async () => {
  const content = random(8_500_000);
  const before = await received();
  // Slowed down, so that the progress can be caught at 10, 30 and 50 percent before the file is
  // through.
  await server.control('pace', { milliseconds: 20 });
  await server.control('spoil', { path: ApiEndpoints.OBJECT_PUBLISH, isLost: true });
  await send('film', Type.RESUMABLE, { content });
  for (const percent of [10, 30]) {
    await until(() => (card('film')?.progress ?? 0) >= percent);
    await server.control('cut');
  }
  await until(() => (card('film')?.progress ?? 0) >= 50);
  // All that the app's process knew is gone.
  Upload.terminate();
  // terminate() has emptied the manager and reset its mark, so this start() restores: it finds the
  // file by its row in the table alone.
  Upload.start();
  const { uri } = await until(async () => (await published('film'))[0]);
  await until(async () => (await queuedRequests()).length === 0);
  // The card goes before the copy is deleted, and nobody waits for that deletion, so the folder
  // has to be polled as well.
  await until(async () => !card('film') && (await Files.list(uploadsFolder())).length === 0);
  await server.control('pace', { milliseconds: 0 });
  expect([digest(await download(uri)), (await published('film')).length]).toEqual([digest(content), 1]);
  // Half of the file had arrived at the restart, about 4.25 million bytes. Sending all 8.5 million
  // again would bring the total to 12.75 million, which is exactly the limit, so only going on
  // from the middle stays below it.
  expect(await received()).toBeLessThan(before + 1.5 * content.length);
  expect(await fileUploads().getDict()).toEqual({});
});

test('a refused file goes with a word to its sender, and one that nobody has answered for waits for another try', async () => {
  const upload = { path: ApiEndpoints.OBJECT_UPLOAD };
  await server.control('spoil', { ...upload, status: 413, reason: 'The file is too large' });
  await send('large', Type.LEGACY);
  // The toast comes first and the card goes only after the rows are deleted, so both are awaited.
  await until(() => notice() && !card('large'));
  expect(notice()).toBe('Failed to Upload File large.\nThe file is too large');

  await server.control('spoil', { ...upload, status: 503 });
  await send('plan', Type.LEGACY);
  expect(await failure('plan')).toBe(UNREACHABLE);
  // Nobody resumes it here: the timer that fail() has set makes the second try.
  await until(async () => (await published('plan')).length);

  await send('game.exe', Type.RESUMABLE);
  expect(await failure('game.exe')).toBe('Programs cannot be stored here');
  // A failure does not end a task, so the card would stay until somebody cancels it.
  await Upload.cancel('game.exe');
  expect([card('game.exe'), await published('large'), await published('game.exe')]).toEqual([undefined, [], []]);
});

test('a server that is out of order is sent a file ever more rarely, unless somebody wants it to go', async () => {
  const tries = 8;
  await server.control('spoil', { path: new URL(direct().getResumableEndPoint()).pathname, status: 503, times: tries });
  // Only listens: the timers are still set, and their delays can be read afterwards.
  const timers = jest.spyOn(globalThis, 'setTimeout');
  await send('film', Type.RESUMABLE);
  // Each failure raises the count of tries and sets a longer timer. The resume clears that timer
  // and sends at once, so the test need not sit through the pauses. It also takes the card out of
  // ERROR straight away, so the next round waits for a new failure.
  for (let count = 1; count <= tries; count++) {
    await failure('film');
    Upload.resume('film');
  }
  await until(async () => !card('film'));
  // The pause doubles from one second: after the eighth failure it is 1000 * 2 ** 7 = 128000
  // milliseconds.
  expect(timers.mock.calls.map(([, ms]) => ms)).toContain(1000 * 2 ** (tries - 1));
});

test('a file for which there is no room, or that is gone, says so and holds up nothing', async () => {
  // Only the first copy fails. The sends further down copy their files as usual.
  jest.spyOn(Files, 'copy').mockRejectedValueOnce(new FileError('full'));
  await send('photo', Type.RESUMABLE);
  expect(notice()).toBe('Failed to Upload File photo.\nThere is no room left on this device.');

  // With the queue at rest the copy can be deleted while its row still waits, so the file is
  // missing when its turn comes.
  stopOfflineQueue();
  await send('lost', Type.RESUMABLE);
  await Files.delete(`${uploadsFolder()}/lost`);
  processOfflineQueue(() => true);
  expect(await failure('lost')).toBe('The file is no longer on this device.');
  // The queue hands a file to the manager and does not wait for its end, so the failed one does
  // not block this one.
  await send('next', Type.RESUMABLE);
  await until(async () => (await published('next')).length);
  await Upload.cancel('lost');
});

/**
 * Does what the chat does with a message whose file is still on its way: shows it as pending and
 * stores it under the id of the upload. The body is the file's name, by which messageAbout() finds
 * it again.
 */
const write = async (file: string) => {
  const message = {
    id: `about ${file}`,
    type: 'text',
    to: ALPHA,
    from: session.id,
    body: file,
    delay: '2027-01-01T12:00:00Z',
    attachment: { uploadId: file },
  } as MessageRecord;
  dispatch(addChatMessages(ALPHA, [{ ...message, pending: true }]));
  await pendingChatSubmits.submit(file, message);
};
const attach = (file: string) => dispatch(setPendingAttachment(ALPHA, { attachmentId: file, uploadId: file }));
const messageAbout = (file: string) => Object.values(getState().chat[ALPHA] ?? {}).find(({ body }) => body === file);

test.each([Type.LEGACY, Type.RESUMABLE])('a message leaves with its file, whichever is ready first (way %s)', async (type) => {
  attach(`late ${type}`);
  await write(`late ${type}`);
  await send(`late ${type}`, type, { attach: true });
  // The list of one lets until() go on while the message is missing or pending, and then return
  // the message itself.
  const { attachment } = await until(() => [messageAbout(`late ${type}`)].find((message) => message && !message.pending));
  const [file, ...more] = await published(`late ${type}`);
  expect([attachment, more]).toEqual([{ jid: file.jid }, []]);

  // The other order: the file is there before any message is written. It is then uploaded but not
  // published, and its attachment waits with an uri and without an uploadId.
  const content = random(10);
  attach(`early ${type}`);
  await send(`early ${type}`, type, { attach: true, content });
  const ready = await until(() => getState().pendingAttachments[ALPHA].find(({ uploadId }) => uploadId === null));
  expect(digest(await download(ready.uri!))).toBe(digest(content));
  expect(await published(`early ${type}`)).toEqual([]);
});

test('the message of a cancelled upload says that its file is missing', async () => {
  await server.control('pace', { milliseconds: 300 });
  attach('wrong');
  await write('wrong');
  await send('wrong', Type.RESUMABLE, { attach: true });
  // Once there is a card the manager has the task, so the cancel reaches a running upload and not
  // a row in the queue.
  await until(() => card('wrong'));
  await Upload.cancel('wrong');
  expect([messageAbout('wrong')?.error, getState().pendingAttachments[ALPHA]]).toEqual([{ filename: 'wrong' }, []]);
  await server.control('pace', { milliseconds: 0 });
});

test('a message whose file has failed can be tried again, and once it is taken back nothing of it goes out', async () => {
  attach('tool.exe');
  await write('tool.exe');
  await send('tool.exe', Type.RESUMABLE, { attach: true });
  await failure('tool.exe');
  // A restart forgets what the chat has shown.
  dispatch(hideUnsentMessage(messageAbout('tool.exe')!));
  // Brings the message back from what is stored, as after a restart.
  await dispatch(showQueuedMessages());
  await dispatch(sendMessageAgain(messageAbout('tool.exe')!));
  // Checked before the server answers again, since the second try fails like the first.
  expect(card('tool.exe').state).toBe(State.IN_PROGRESS);
  await failure('tool.exe');
  await dispatch(takeBackMessage(messageAbout('tool.exe')!));
  expect([messageAbout('tool.exe'), card('tool.exe'), await pendingChatSubmits.peek('tool.exe')]).toEqual([
    undefined,
    undefined,
    undefined,
  ]);
});

test('a message keeps no mark of a failed try once its file has come', async () => {
  attach('photo');
  await write('photo');
  await server.control('spoil', { path: `/api/objects/${ApiEndpoints.OBJECT_UPLOAD_RESUMABLE}`, status: 403 });
  await send('photo', Type.RESUMABLE, { attach: true });
  const marked = await until(() => [messageAbout('photo')!].find(({ error }) => error));
  // The publication now stays in the queue, so the message can be looked at between the arrival of
  // its file and its own departure.
  stopOfflineQueue();
  await dispatch(sendMessageAgain(marked));
  await until(() => !card('photo'));
  const { pending, error } = messageAbout('photo')!;
  expect([pending, error]).toEqual([true, undefined]);
  processOfflineQueue(() => true);
  // Lets the publication go out, so that the next tests find an empty queue.
  await until(async () => (await queuedRequests()).length === 0);
});

test('a message outlives its file, which was still being copied when the app ended', async () => {
  await write('lost plan');
  dispatch(hideUnsentMessage(messageAbout('lost plan')!));
  await dispatch(showQueuedMessages());
  // No upload was ever stored for this message, so its error names no file, unlike that of a
  // cancelled one.
  expect(messageAbout('lost plan')).toMatchObject({ pending: true, error: {} });
  await dispatch(takeBackMessage(messageAbout('lost plan')!));
});

test('a file is published once, also when the app has ended between the two notes that it makes of an upload', async () => {
  stopOfflineQueue();
  await send('noted', Type.LEGACY);
  // The handler writes this row before the queue deletes its own. With both in place, this is what
  // an end of the app between the two steps leaves.
  await fileUploads().set('noted', (await queuedRequests())[0].request);
  const left = `${uploadsFolder()}/left/over`;
  await Files.write(left, random(10));
  Upload.terminate();
  Upload.start();
  // Restoring deletes leftovers as its last step. When this one is gone, the manager has decided
  // about the row too, and no card means that it left the file to the queue.
  await until(async () => !(await Files.exists(left)) && !card('noted'));
  processOfflineQueue(() => true);
  await until(async () => (await queuedRequests()).length === 0 && !card('noted') && (await published('noted')).length);
  expect(await published('noted')).toHaveLength(1);
});

test('an upload that is just leaving the queue at a log-out goes on after the next log-in', async () => {
  const rows = LocalDatabase.getTable('uploadItems');
  const remove = rows.delete.bind(rows);
  // Puts a log-out and a log-in into the moment in which the manager has the task but the row
  // still stands in the queue. Restoring has to wait until the row is gone: if it saw the row, it
  // would leave the file to the queue, and nobody would begin it.
  jest.spyOn(rows, 'delete').mockImplementationOnce(async (id) => {
    Upload.terminate();
    Upload.start();
    // The new log-in has looked what there is to go on with.
    await Files.list(uploadsFolder());
    await queuedRequests();
    await fileUploads().getDict();
    return remove(id);
  });
  await send('leaving', Type.LEGACY);
  await until(async () => (await published('leaving')).length === 1 && !card('leaving'));
});

test('a message that its file has taken along is not shown again as one without a file', async () => {
  stopOfflineQueue();
  await write('taken');
  const message = (await pendingChatSubmits.peek('taken'))!;
  const object = { name: 'taken', type: 'text/plain', uri: 'f/plan.pdf', setJid: ALPHA, placeholder: 'taken' };
  // The message now lies in two places, with the publication and still among the stored ones, and
  // must be shown from only one of them.
  await queueRequest({ type: OfflineRequestType.PUBLISH, publish: { object }, message });
  await fileUploads().set('taken', { id: 'taken' });
  const restart = async () => {
    const shown = messageAbout('taken');
    if (shown?.pending) dispatch(hideUnsentMessage(shown));
    await dispatch(showQueuedMessages());
  };
  await restart();
  await fileUploads().delete('taken');
  processOfflineQueue(() => true);
  // This also holds if the message has vanished, which is why the count at the end asks for
  // exactly one.
  await until(async () => (await queuedRequests()).length === 0 && !messageAbout('taken')?.pending);
  await restart();
  expect(Object.values(getState().chat[ALPHA]).filter(({ body }) => body === 'taken')).toHaveLength(1);
});

test('what is cancelled before it could be sent stays here, and leaves nothing behind', async () => {
  stopOfflineQueue();
  attach('early');
  await send('early', Type.RESUMABLE, { attach: true });
  // The copy is finished and the queue stands still, so the manager knows no task and has to take
  // the row out of the queue.
  await Upload.cancel('early');
  // Not awaited, so that the cancel comes while the file is still being copied.
  const copying = send('earlier', Type.RESUMABLE, { attach: true });
  await Upload.cancel('earlier');
  await copying;
  const rows = LocalDatabase.getTable('uploadItems');
  const insert = rows.insert.bind(rows);
  // The narrowest moment: the cancel comes just before the row is written. The row is inserted all
  // the same, and yet the queue has to end up empty.
  jest.spyOn(rows, 'insert').mockImplementationOnce(async (row) => {
    await Upload.cancel('earliest');
    return insert(row);
  });
  await send('earliest', Type.RESUMABLE, { attach: true });
  expect([await queuedRequests(), await Files.list(uploadsFolder()), getState().pendingAttachments[ALPHA]]).toEqual([[], [], []]);
  processOfflineQueue(() => true);
});

test('who signs out between the last piece and its publication finds the file published after the next log-in, once', async () => {
  let answer = (_url: string) => {};
  // Holds back one answer until the test gives it. Later calls go to the real function, so the
  // upload after the log-in can finish.
  const asked = jest.spyOn(requests, 'getFileTempUrl').mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  await send('report', Type.RESUMABLE);
  await until(() => asked.mock.calls.length > 0);
  Upload.terminate();
  answer('f/plan.pdf');
  // Lets everything that waited for the answer run first. Otherwise the check that nothing was
  // published would pass too early.
  await new Promise(setImmediate);
  expect([Object.keys(await fileUploads().getDict()), await published('report')]).toEqual([['report'], []]);
  Upload.start();
  await until(async () => !card('report') && (await published('report')).length === 1);
});

test('after a restart a file that goes in one piece is sent again, and nobody loses what they are working on', async () => {
  const picture = `${caches()}/pictures/drawn.jpg`;
  await Files.write(picture, random(10));
  await server.control('pace', { milliseconds: 300 });
  await send('sketch', Type.LEGACY);
  // Waits until the row has left the queue, so that only the stored upload can bring the file
  // back.
  await until(async () => card('sketch') && (await queuedRequests()).length === 0);
  Upload.terminate();
  await server.control('pace', { milliseconds: 0 });
  Upload.start();
  await until(async () => (await published('sketch')).length === 1 && !card('sketch'));
  // Restoring cleans the caches as well, and the picture has to survive that.
  expect([await fileUploads().getDict(), await Files.exists(picture)]).toEqual([{}, true]);
});

test('what was sent in part to a service that has moved since goes to the new one', async () => {
  await server.control('pace', { milliseconds: 300 });
  await send('moved', Type.RESUMABLE);
  const bundle = await until(async () => (await fileUploads().getDict()).moved);
  Upload.terminate();
  await server.control('pace', { milliseconds: 0 });
  const former = 'https://localhost:1/';
  // Written after terminate(), when no task is left that works with this row. It names a place
  // that is not the current endpoint, so the file can only arrive if the upload begins anew there.
  await fileUploads().set('moved', { ...bundle, url: `${former}moved`, endpoint: former });
  Upload.start();
  await until(async () => (await published('moved')).length === 1 && !card('moved'));
});

test('a proxy tells when it has handed a file on, by itself or when it is asked', async () => {
  const token = bob.logIn.access_token;
  // Holds for uploads that begin from now on. Resumable ones now take the way through the proxy,
  // also in whatever would follow this test.
  Upload.setApi(new ProxyApi(direct().getEntryPoint(), { getAuthToken: () => token }));
  // Bob's device gets the notice: it is his token. And the proxy starts later than the server.
  await server.control('spoil', { path: '/api/objects/upload_status/', status: 502 });
  await send('through', Type.RESUMABLE);
  await until(async () => (await published('through')).length === 1);
  Upload.remoteUpdate('through', { uri: 'f/plan.pdf', state: 'finished' });

  await server.control('pace', { milliseconds: 300 });
  await send('lost', Type.RESUMABLE);
  await until(() => card('lost'));
  Upload.remoteUpdate('lost', { error: 'The disk of the proxy is full', state: 'error' });
  expect(await failure('lost')).toBe('The disk of the proxy is full');
  Upload.resume('lost');
  // Read in the same turn as the resume: the card keeps its error and does not show a new try yet.
  expect(card('lost')?.state).toBe(State.ERROR);
  await Upload.cancel('lost');
  expect([card('lost'), (await published('through')).length]).toEqual([undefined, 1]);
});
