import { signInApp, until } from '../../../scripts/testing/appSession';
import { startServer, type Colleague, type TestServer } from '../../../scripts/testing/server';
import { ApiEndpoints } from '../../net/endpoints';
import { OfflineRequestType, processOfflineQueue, queuedRequests, queueRequest, stopOfflineQueue } from '../../net/queue';
import { getXmppDate } from '../../net/xmpp/time';
import { AppStore } from '../../root/store';
import { sendMessage } from '../chat/actions';
import { FOLDER, QM_SITREP } from '../files/objectTypes';
import { publishObject } from '../files/requests';
import type { NodeId } from '../files/types';
import { registerQueueHandlers } from '../queueHandlers';
import { getSitrep } from '../reports/actions';
import { newRecord, updateRecord } from '../reports/records';
import { fetchFiles } from '../sets/itemQuery';
import { myGroups } from '../sets/selectors';
import { giveUp, keepInWorkspace, sendAgain, showRefused } from './actions';

const { dispatch, getState } = AppStore;
const ALPHA = 'g1@group.localhost';
const TYPE = 'r1@srtype.localhost';

let server: TestServer;
let bob: Colleague;
let alice: Awaited<ReturnType<typeof signInApp>>;

beforeAll(async () => {
  server = await startServer();
  alice = await signInApp(server, 'alice');
  registerQueueHandlers();
  await alice.connect();
  dispatch({ type: 'LOGIN_COMPLETE' });
  bob = await server.signIn('bob');
});
beforeEach(stopOfflineQueue);
afterAll(async () => {
  stopOfflineQueue();
  await alice.disconnect();
  await server.stop();
});

const filled = (text: string) => ({ data: { text }, files_added: [], files_removed: [], sitreptype: TYPE });
const writeReport = (setJid: string, name: string, text: string, node: NodeId | undefined = getState().groups[setJid].rootNodeId) => {
  const sitrep = newRecord(getState(), { name, nodeId: node, owner: setJid }, filled(text));
  dispatch({ type: 'SET_SITREP', sitrep });
  return queueRequest({ type: OfflineRequestType.SITREP, sitrep, setOpts: { set: setJid, container: 'share', node } });
};
const sendFile = (setJid: string, name: string, parentNode: NodeId | undefined = getState().groups[setJid].rootNodeId) => {
  const object = { name, type: 'application/pdf', uri: 'f/plan.pdf', setJid, parentNode, placeholder: name };
  return queueRequest({ type: OfflineRequestType.PUBLISH, publish: { object } });
};
const isSent = () => until(async () => (await queuedRequests()).length === 0);
const cards = () => getState().refused.map(({ kind, text }) => `${kind} ${text}`);
const card = (text: string) => getState().refused.find((one) => one.text === text)!;

test.each<[how: string, end: (group: string) => Promise<unknown>]>([
  ['deleted', (group) => bob.post('/api/groups/deactivate', { group, archive: 'f' })],
  ['archived', (group) => bob.post('/api/groups/deactivate', { group, archive: 't' })],
  ['no longer mine', (group) => server.control('join', { set: group, user: 'alice', affiliation: 'none' })],
])('what was written in a tunnel for a group that is %s by then stays within reach', async (how, end) => {
  const { reply } = await bob.post('/api/groups/create', { dept: getState().defaultDept, name: how });
  const { jid } = reply.result;
  await server.control('join', { set: jid, user: 'alice', affiliation: 'member' });
  await until((state) => myGroups(state)[jid]?.rootNodeId);
  const item = `<item><object xmlns="ostrevan"><name>Oil</name><type>${QM_SITREP}</type><sr>${JSON.stringify(filled('Oil'))}</sr></object></item>`;
  const { reply: published } = await bob.post('/api/objects/publish', { set: jid, container: 'share', item });
  const oil = published.result2[0].json.jid;
  await dispatch(getSitrep(oil));

  await writeReport(jid, `Smoke, ${how}`, 'Smoke');
  await queueRequest({ type: OfflineRequestType.SITREP_UPDATE, sitrep: updateRecord(oil, 1, filled('Oil is burning')) });
  dispatch(sendMessage(jid, { id: how, type: 'text', to: jid, from: alice.id, body: 'Where are you?', delay: getXmppDate() }));
  await sendFile(jid, `Plan, ${how}`);
  await end(jid);
  await until((state) => !myGroups(state)[jid]);
  processOfflineQueue(() => true);
  const all = [`report Smoke, ${how}`, 'report Oil', 'message Where are you?', `file Plan, ${how}`];
  await until(() => cards().length === all.length);
  expect(cards().sort()).toEqual(all.sort());

  // A restart forgets the cards.
  dispatch({ type: 'SET_REFUSED', refused: [] });
  await dispatch(showRefused());
  await dispatch(giveUp(card('Where are you?')));
  for (const text of [`Smoke, ${how}`, 'Oil', `Plan, ${how}`]) await dispatch(keepInWorkspace(card(text)));
  await isSent();
  await until(() => cards().length === 0);
  // An answer leaves out what is pushed meanwhile.
  const isKept = async () => {
    const { files } = await fetchFiles({ [alice.me]: getState().users[alice.me] });
    const mine = Object.values(files).flat();
    const has = (name: string, text?: string) => mine.some((file) => file.name === name && file.data?.text === text);
    return has(`Smoke, ${how}`, 'Smoke') && has('Oil', 'Oil is burning') && has(`Plan, ${how}`);
  };
  await until(isKept);
});

test.each([
  ['into the bin', '0'],
  ['for good', '1'],
])('what was meant for a folder that somebody has deleted %s lies where everybody begins to look', async (how, isFinal) => {
  const { rootNodeId: root } = getState().groups[ALPHA];
  const folder = (await publishObject({ type: FOLDER, name: `Quay, deleted ${how}`, setJid: ALPHA })).result2![0].json!;
  const { nodeId } = folder.nodes![0];
  await writeReport(ALPHA, `Report, deleted ${how}`, 'Smoke', nodeId);
  await sendFile(ALPHA, `File, deleted ${how}`, nodeId);
  // The phone has not heard of it when its turn comes.
  await alice.disconnect();
  await bob.post('/api/objects/delete', { items: JSON.stringify([folder.jid]), true_delete: isFinal });
  processOfflineQueue(() => true);
  await isSent();
  const { files } = await fetchFiles({ [ALPHA]: getState().groups[ALPHA] });
  const names = files[root!].map(({ name }) => name);
  expect(names).toEqual(expect.arrayContaining([`Report, deleted ${how}`, `File, deleted ${how}`]));
  await alice.connect();
});

test('a file that was refused for another reason can be sent again', async () => {
  await server.control('spoil', { path: ApiEndpoints.OBJECT_PUBLISH, status: 400, reason: 'Alpha Team has no room left' });
  await sendFile(ALPHA, 'Evidence');
  processOfflineQueue(() => true);
  await until(() => cards().length > 0);
  expect(card('Evidence').reason).toBe('Alpha Team has no room left');
  await dispatch(sendAgain(card('Evidence')));
  await isSent();
  await until(() => cards().length === 0);
});

test('a refused message is told outside its conversation, too, until it has gone out', async () => {
  await server.control('spoil', { path: ApiEndpoints.MESSAGING_PUBLISH, status: 400, reason: 'Too long' });
  dispatch(
    sendMessage(ALPHA, {
      id: 'late',
      type: 'text',
      to: ALPHA,
      toAlias: 'Alpha Team',
      from: alice.id,
      body: 'Two more boats',
      delay: '2027-01-01T12:00:00Z',
    }),
  );
  processOfflineQueue(() => true);
  await until(() => cards().length > 0);
  expect(card('Two more boats')).toMatchObject({ reason: 'Too long', to: 'Alpha Team' });
  await dispatch(sendAgain(card('Two more boats')));
  await until(({ chat }) => Object.values(chat[ALPHA]).some(({ body, pending }) => body === 'Two more boats' && !pending));
  expect(cards()).toEqual([]);
});
