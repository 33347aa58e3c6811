import { unzipSync } from 'fflate';
import { startServer, type Colleague, type TestServer } from '../../scripts/testing/server';

const ALPHA = 'g1@group.localhost';
const BRAVO = 'g2@group.localhost';

let server: TestServer;
let [alice, grace]: Colleague[] = [];
let roots: Record<string, number>;

beforeAll(async () => {
  server = await startServer();
  [alice, grace] = await Promise.all(['alice', 'grace'].map((name) => server.signIn(name)));
  await Promise.all([alice, grace].map((one) => one.connect()));
  const { reply } = await alice.post('/api/requestItems', { q: JSON.stringify({ [ALPHA]: {}, [BRAVO]: {} }) });
  roots = { [ALPHA]: reply.groups[ALPHA].rootNodeId, [BRAVO]: reply.groups[BRAVO].rootNodeId };
});
afterAll(() => server?.stop());

const publish = async (name: string, type: string, fields: Record<string, string> = {}) => {
  const item = `<item><object xmlns="ostrevan"><name>${name}</name><type>${type}</type></object></item>`;
  const { reply } = await alice.post('/api/objects/publish', { set: ALPHA, container: 'share', item, ...fields });
  return { jid: reply.result2[0].json.jid as string, node: reply.result[0].split('@')[0] as string };
};
const names = async (set: string) => {
  const term = `files(nodeId=${roots[set]},recursive)`;
  const { reply } = await alice.post('/api/requestItems', { q: JSON.stringify({ [set]: { [term]: 1 } }) });
  return reply.query[set][term].map(({ name }: { name: string }) => name);
};

test('a folder is published, copied, moved, shared, thrown away and taken back with all that is in it, and others see each step', async () => {
  const folder = await publish('Orders', 'folder');
  expect(await grace.frame(`group:${ALPHA}:objects?type=share`)).toContain('<name>Orders</name>');
  const inner = await publish('Today', 'folder', { node: folder.node });

  await alice.post('/api/objects/copy', { source_node_id: folder.node, target_node_id: String(roots[BRAVO]) });
  expect(await names(BRAVO)).toEqual(expect.arrayContaining(['Orders', 'Today']));
  const { status, reply } = await alice.post('/api/objects/move', { source_node_id: folder.node, target_node_id: inner.node });
  expect([status, reply.reason]).toEqual([400, 'A folder cannot lie in itself']);

  const items = JSON.stringify([inner.jid]);
  await alice.post('/api/objects/delete', { items, true_delete: '0' });
  const deleted = await grace.frame(`id="${inner.jid}"`, `&#34;nodeId&#34;:${inner.node},&#34;parentNodeId&#34;`);
  expect(deleted).toContain('Today');
  await alice.post('/api/objects/restore', { items });
  const { reply: info } = await alice.get(`/api/objects/get_info?object_jid=${inner.jid}`);
  expect(info.result[0].nodes).toMatchObject([{ parentNodeId: Number(folder.node) }]);

  await alice.post('/api/objects/share', { object_jid: inner.jid, share_to_jid: BRAVO, sharing_type: 'readonly', object_owner_jid: ALPHA });
  expect(await grace.frame(`group:${BRAVO}:objects`, `id="${inner.jid}"`)).toContain('readonly');
  await alice.post('/api/objects/unshare', { object_jid: inner.jid, unshare_target_jid: BRAVO });
  expect(await grace.frame(`group:${BRAVO}:objects`, '<retract')).toBeTruthy();

  await alice.post('/api/objects/delete', { items: JSON.stringify([folder.jid]), true_delete: '1' });
  expect(await names(ALPHA)).not.toContain('Orders');
});

test('a folder comes as a zip, and a layer as a KMZ', async () => {
  await server.control('taskTime', { milliseconds: 0 });
  const fetchZip = async (url: string) =>
    unzipSync(new Uint8Array(await (await fetch(server.url + url, { headers: { cookie: alice.cookie() } })).arrayBuffer()));
  const task = await alice.post('/api/objects/bulk_export', `target_node_ids=[${roots[ALPHA]}]`);
  const askOutcome = async (): Promise<any> => {
    const { reply } = await alice.get(`/api/task_status?task_id=${task.reply.task_id}`);
    return reply.status === 'pending' ? askOutcome() : reply;
  };
  const reply = await askOutcome();
  expect(Object.keys(await fetchZip(reply.result.url))).toContain('Plans/Buildings/Warehouse 12.pdf');

  const { reply: list } = await alice.post('/api/requestItems', {
    q: JSON.stringify({ [ALPHA]: { [`files(nodeId=${roots[ALPHA]},recursive)`]: 1 } }),
  });
  const layer = Object.values<any>(list.query[ALPHA])[1].find(({ name }: { name: string }) => name === 'Hydrants.kml');
  const exported = await alice.post('/api/objects/features_layer/export', { object_jid: layer.jid });
  expect(Buffer.from((await fetchZip(exported.reply.url))['doc.kml']).toString()).toContain('<coordinates>4.90601,52.37746</coordinates>');
});
