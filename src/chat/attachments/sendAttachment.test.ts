/*
 * Sends files through the app's store, uploads and offline queue to a test server, and reads the
 * outcome from the store. An attached file first waits with its conversation, then sendAttachment
 * joins it to a text, and the queue carries the message out. The tests share one session and one
 * store, so each uses texts of its own, by which its messages are found again.
 */
import { signInApp, until } from '../../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../../scripts/testing/server';
import { takeBackMessage } from '../../data/chat/outbox';
import { ACTION } from '../../data/files/actionRules';
import { chooser } from '../../data/files/chooser';
import { storeListing } from '../../data/files/objects';
import { indexedObjects } from '../../data/files/selectors';
import { registerQueueHandlers } from '../../data/queueHandlers';
import { ServiceRegistry } from '../../data/services';
import { fetchFiles } from '../../data/sets/itemQuery';
import { queueChatAttachmentUpload } from '../../data/transfers/chatUpload';
import { pendingChatSubmits } from '../../data/transfers/pendingChatSubmits';
import { DirectApi } from '../../data/transfers/uploadApi';
import { registerUploads } from '../../data/transfers/uploadManager';
import { ApiEndpoints } from '../../net/endpoints';
import { processOfflineQueue, stopOfflineQueue } from '../../net/queue';
import { buildEndpoint } from '../../net/servers';
import { pickedAddress } from '../../platform/browserFiles';
import { AppStore } from '../../root/store';
import { sendMessage } from '../sending';
import { attachStoredFile, canSelect, sendAttachment } from './sendAttachment';

const { dispatch, getState } = AppStore;
const [ALPHA, BRAVO] = ['g1@group.localhost', 'g2@group.localhost'];

let server: TestServer;
let session: Awaited<ReturnType<typeof signInApp>>;

beforeAll(async () => {
  server = await startServer();
  session = await signInApp(server, 'alice');
  await session.connect();
  const { groups } = getState();
  // Puts the stored files of both groups into the store, where the last test looks for its
  // picture.
  dispatch(storeListing(await fetchFiles({ [ALPHA]: groups[ALPHA], [BRAVO]: groups[BRAVO] })));
  registerQueueHandlers();
  registerUploads();
  ServiceRegistry.Upload.setApi(new DirectApi(buildEndpoint(ApiEndpoints.OBJECT_ENTRYPOINT)));
  // Started last, so that the handlers and the upload API are in place before any entry is worked
  // on.
  processOfflineQueue(() => true);
});
// The queue stops before the session and the server go, so it does not work on without them.
afterAll(async () => {
  stopOfflineQueue();
  await session.disconnect();
  await server.stop();
});

/**
 * Read afresh at each use, because the entry changes while the upload goes on. It is undefined
 * when nothing waits.
 */
const waiting = (jid: string) => getState().pendingAttachments[jid]?.[0];
const written = (jid: string, text: string) => Object.values(getState().chat[jid] ?? {}).filter(({ body }) => body === text);
/** What everybody sees of it. */
const arrived = async (jid: string, text: string) => {
  // A message has arrived when it is no longer pending and has its attachment. The count that
  // follows would reveal a second copy, for instance a pending one left beside it.
  await until(() => written(jid, text).some(({ pending, attachment }) => !pending && attachment));
  expect(written(jid, text)).toHaveLength(1);
  const [{ attachment }] = written(jid, text);
  return until(() => getState().objects.get((attachment as { jid: string }).jid));
};

const attachFile = (name: string) => {
  const uri = pickedAddress(new File(['The plan'], name));
  // The size matches the content: the text in the file has 8 bytes.
  const file = { name, uri, size: 8, type: 'text/plain' };
  queueChatAttachmentUpload({ file, recipient: ALPHA, group: getState().groups[ALPHA] });
  return waiting(ALPHA);
};
const toAlpha = { jid: ALPHA, broadcast: false };

test('a file goes out once with its text, whether it was uploaded before or after', async () => {
  const early = attachFile('early.txt');
  // Only the first submit fails. The same call is then made again with the same entry, and arrived
  // finds exactly one message, so the failed attempt has left none behind.
  jest.spyOn(pendingChatSubmits, 'submit').mockRejectedValueOnce(new Error('No room'));
  await expect(sendAttachment(toAlpha, 'Sent at once', early)).rejects.toThrow('No room');
  expect(await sendAttachment(toAlpha, 'Sent at once', early)).toBe(true);
  expect(written(ALPHA, 'Sent at once')).toMatchObject([{ pending: true }]);
  expect(await arrived(ALPHA, 'Sent at once')).toMatchObject({ name: 'early.txt' });

  attachFile('late.txt');
  // The uploadId turns null once the upload is done, so here the file is ready before its text is
  // sent.
  await until(() => waiting(ALPHA)?.uploadId === null);
  await sendAttachment(toAlpha, 'Sent later', waiting(ALPHA));
  expect(await arrived(ALPHA, 'Sent later')).toMatchObject({ name: 'late.txt' });
});

test('a file whose message is taken back before it has gone out is not on its way any more', async () => {
  // Kept from the start, because the waiting entry loses it after the upload, while the store
  // still has the pending file under this id.
  const { uploadId } = attachFile('wrong.txt');
  await until(() => waiting(ALPHA)?.uploadId === null);
  // With the queue at rest the message cannot go out, which leaves time to take it back.
  stopOfflineQueue();
  await sendAttachment(toAlpha, 'Not this one', waiting(ALPHA));
  expect(getState().objects.get(uploadId!)).toMatchObject({ pending: true });
  await dispatch(takeBackMessage(written(ALPHA, 'Not this one')[0]));
  processOfflineQueue(() => true);
  expect(getState().objects.get(uploadId!)).toBeUndefined();
});

test('what is written in the same second comes after a message that still waits for its file, for everybody', async () => {
  // Both messages get the same time, so the clock alone cannot put them in order. The inner call
  // still reads the real time, since a spy calls through until it is given a value.
  jest.spyOn(Date, 'now').mockReturnValue(Date.now());
  await sendAttachment(toAlpha, 'See this', attachFile('first.txt'));
  sendMessage(toAlpha, 'What do you think?');
  jest.restoreAllMocks();
  await arrived(ALPHA, 'See this');
  await until(() => written(ALPHA, 'What do you think?').some(({ pending }) => !pending));
  const [[first], [second]] = [written(ALPHA, 'See this'), written(ALPHA, 'What do you think?')];
  // The first message had to wait for its file, yet it must sort before the second.
  expect(first.delay < second.delay).toBe(true);
});

test('a stored file is put where the recipient finds it, then the message follows', async () => {
  const places = [...indexedObjects(getState()).nodeId.values()];
  const quay = places.find(({ name, owner }) => name === 'Quay.png' && owner === ALPHA)!;
  // It can be chosen for both groups, although this place of it belongs to the first.
  expect([canSelect(quay, ALPHA), canSelect(quay, BRAVO)]).toEqual([true, true]);
  // It lies there already, so there is nothing to ask.
  await attachStoredFile(quay, ALPHA);
  expect(waiting(ALPHA)).toMatchObject({ name: 'Quay.png', action: ACTION.SELECT });

  // Not awaited yet: the call waits for an answer from the chooser, so awaiting it here would
  // never end.
  const asked = attachStoredFile(quay, BRAVO);
  chooser.request()!.answer({ action: ACTION.COPY, forAll: false });
  await asked;
  const toBravo = { jid: BRAVO, broadcast: false };
  // The server refuses one copy. The first attempt then gives false and writes no message, and the
  // file goes on waiting, so the second attempt can use it.
  await server.control('spoil', { path: '/api/objects/copy', status: 400, reason: 'The folder is full' });
  expect(await sendAttachment(toBravo, 'A copy', waiting(BRAVO))).toBe(false);
  expect(written(BRAVO, 'A copy')).toEqual([]);
  expect(await sendAttachment(toBravo, 'A copy', waiting(BRAVO))).toBe(true);
  const copy = await arrived(BRAVO, 'A copy');
  expect(copy).toMatchObject({ name: 'Quay.png' });
  // The copy keeps the name but is an object of its own, with another jid.
  expect(copy.jid).not.toBe(quay.jid);
});
