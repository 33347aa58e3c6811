/*
 * Signs in to a test server as alice and lets bob delete a folder while her report for it still
 * waits in the queue. Once the queue runs again, the report must end up directly under the root of
 * the group, whichever way the folder was deleted. The order matters: the queue is halted before
 * the report goes into it, and set going only when the deletion has reached alice's store.
 */
import { signInApp, until } from '../../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../../scripts/testing/server';
import { processOfflineQueue, queuedRequests, queueRequest, stopOfflineQueue } from '../../net/queue';
import { AppStore } from '../../root/store';
import { FOLDER, QM_SITREP } from '../files/objectTypes';
import { storeListing } from '../files/objects';
import { publishObject } from '../files/requests';
import { registerQueueHandlers } from '../queueHandlers';
import { fetchFiles } from '../sets/itemQuery';

const { dispatch, getState } = AppStore;
const ALPHA = 'g1@group.localhost';

let server: TestServer;
let alice: Awaited<ReturnType<typeof signInApp>>;

beforeAll(async () => {
  server = await startServer();
  alice = await signInApp(server, 'alice');
  registerQueueHandlers();
  await alice.connect();
  dispatch(storeListing(await fetchFiles({ [ALPHA]: getState().groups[ALPHA] })));
});
afterAll(async () => {
  stopOfflineQueue();
  await alice.disconnect();
  await server.stop();
});

const find = (name: string) => until(({ objects }) => [...objects.values()].find((object) => object.name === name));

test.each([
  ['into the bin', '0'],
  ['for good', '1'],
])('a report for a folder that somebody has deleted %s meanwhile lies where everybody begins to look', async (how, isFinal) => {
  const [folderName, name] = [`Quay, deleted ${how}`, `Report of a folder deleted ${how}`];
  await publishObject({ type: FOLDER, name: folderName, setJid: ALPHA });
  const folder = await find(folderName);
  const node = folder.nodes![0].nodeId;
  // With the queue running, the report could go out before the folder is deleted.
  stopOfflineQueue();
  const sitrep = { jid: `local ${how}`, name, type: QM_SITREP, sitreptype: 'r1@srtype.localhost', data: { text: 'Smoke' } };
  await queueRequest({ type: 'sitrep', sitrep, setOpts: { set: ALPHA, container: 'share', node } });

  const bob = await server.signIn('bob');
  await bob.post('/api/objects/delete', { items: JSON.stringify([folder.jid]), true_delete: isFinal });
  // The deletion shows as another parent of the folder, or as its absence from the store: both
  // differ from the old parent.
  await until(({ objects }) => objects.get(folder.jid)?.nodes?.[0].parentNodeId !== folder.nodes![0].parentNodeId);
  processOfflineQueue(() => true);
  // Also ends when a request was refused, so that the next line fails with its contents instead of
  // a timeout.
  await until(async () => (await queuedRequests()).every(({ request }) => request.refusal !== undefined));
  expect(await queuedRequests()).toEqual([]);
  expect((await find(name)).nodes![0].parentNodeId).toBe(getState().groups[ALPHA].rootNodeId);
});
