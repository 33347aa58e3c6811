/*
 * Tries out the file routes on one running server that all the tests share, as three people. Steps
 * are taken as one person and often checked as another, either in the file list or in a pushed
 * frame. Nothing is reset in between, so what a test leaves behind is still there in the next
 * ones. `roots`, filled at the start and added to later, has to hold a set before `files` can ask
 * for it.
 */
import { unzipSync } from 'fflate';
import { startServer, type Colleague, type TestServer } from '../../scripts/testing/server';

const ALPHA = 'g1@group.localhost';
const BRAVO = 'g2@group.localhost';

let server: TestServer;
let [alice, grace, frank]: Colleague[] = [];
let roots: Record<string, number>;

beforeAll(async () => {
  server = await startServer();
  [alice, grace, frank] = await Promise.all(['alice', 'grace', 'frank'].map((name) => server.signIn(name)));
  // Only these two wait for frames; Frank is checked through his requests alone.
  await Promise.all([alice, grace].map((one) => one.connect()));
  const { reply } = await alice.post('/api/requestItems', { q: JSON.stringify({ [ALPHA]: {}, [BRAVO]: {} }) });
  roots = { [ALPHA]: reply.groups[ALPHA].rootNodeId, [BRAVO]: reply.groups[BRAVO].rootNodeId };
});
// When `startServer` fails there is no server to stop, and its own error should be what shows.
afterAll(() => server?.stop());

const publish = async (name: string, type: string, { who = alice, uri = '', ...fields }: Record<string, any> = {}) => {
  const content = uri && `<uri>${uri}</uri>`;
  const item = `<item><object xmlns="ostrevan"><name>${name}</name><type>${type}</type>${content}</object></item>`;
  // `fields` comes last, so a test can replace the set, the container or the whole item, or add a
  // node to publish into.
  const { reply } = await who.post('/api/objects/publish', { set: ALPHA, container: 'share', item, ...fields });
  return { jid: reply.result2[0].json.jid as string, node: reply.result[0].split('@')[0] as string };
};
const files = async (set: string, who = alice) => {
  // The reply uses this term as its key, so the same text has to serve for asking and for reading.
  const term = `files(nodeId=${roots[set]},recursive)`;
  const { reply } = await who.post('/api/requestItems', { q: JSON.stringify({ [set]: { [term]: 1 } }) });
  return reply.query[set][term] as { jid: string; name: string; parentNodeId: number }[];
};
const names = async (set: string, who = alice) => (await files(set, who)).map(({ name }) => name);

test('a folder is published, copied, moved, shared, thrown away and taken back with all that is in it, and others see each step', async () => {
  const folder = await publish('Orders', 'folder');
  expect(await grace.frame(`group:${ALPHA}:objects?type=share`)).toContain('<name>Orders</name>');
  const inner = await publish('Today', 'folder', { node: folder.node });

  await grace.post('/api/objects/copy', { source_node_id: folder.node, target_node_id: String(roots[BRAVO]) });
  // Whoever copies it is not told of it, and everybody else is.
  expect(await alice.frame(`group:${BRAVO}:objects`, '<name>Today</name>')).toContain('<modified_by>grace@localhost</modified_by>');
  expect(await names(BRAVO)).toEqual(expect.arrayContaining(['Orders', 'Today']));
  // Today lies in Orders, so this would close a circle.
  const { status, reply } = await alice.post('/api/objects/move', { source_node_id: folder.node, target_node_id: inner.node });
  expect([status, reply.reason]).toEqual([400, 'A folder cannot lie in itself']);

  const items = JSON.stringify([inner.jid]);
  await alice.post('/api/objects/delete', { items, true_delete: '0' });
  // The pushed record holds JSON inside XML, so its quotation marks are escaped.
  const deleted = await grace.frame(`id="${inner.jid}"`, `&#34;nodeId&#34;:${inner.node},&#34;parentNodeId&#34;`);
  expect(deleted).toContain('Today');
  await alice.post('/api/objects/restore', { items });
  const { reply: info } = await alice.get(`/api/objects/get_info?object_jid=${inner.jid}`);
  // The array has to match in length too, so the folder is back in exactly one place.
  expect(info.result[0].nodes).toMatchObject([{ parentNodeId: Number(folder.node) }]);

  await alice.post('/api/objects/share', { object_jid: inner.jid, share_to_jid: BRAVO, sharing_type: 'readonly', object_owner_jid: ALPHA });
  expect(await grace.frame(`group:${BRAVO}:objects`, `id="${inner.jid}"`)).toContain('readonly');
  await alice.post('/api/objects/unshare', { object_jid: inner.jid, unshare_target_jid: BRAVO });
  expect(await grace.frame(`group:${BRAVO}:objects`, '<retract')).toBeTruthy();

  await alice.post('/api/objects/delete', { items: JSON.stringify([folder.jid]), true_delete: '1' });
  expect(await names(ALPHA)).not.toContain('Orders');
});

test('the file of an order to an incident may be opened by those who are only in one of its groups', async () => {
  const incident = 'i1@incident.localhost';
  const { jid } = await publish('Briefing', 'application/pdf', { set: incident });
  const told = async () =>
    (await frank.get(`/api/objects/get_info?object_jid=${jid}`)).reply.result.map(({ name }: { name: string }) => name);
  // Without a message Frank gets an empty list and no error. This has to be asked first, or the
  // check at the end would prove nothing.
  expect(await told()).toEqual([]);
  await alice.post('/api/groups/chat/set', {
    target: incident,
    text: 'Read this',
    delay: '2027-01-01T12:00:00Z',
    attachment: jid,
    broadcast: 'true',
  });
  // Nothing about the file itself was changed: it is the message naming it as attachment that
  // opens it.
  expect(await told()).toEqual(['Briefing']);
});

test('who may edit what another set has shared can throw it away, and it comes back whole with all that has been put there', async () => {
  const folder = await publish('Boats', 'folder', { set: BRAVO });
  await publish('Engine', 'folder', { set: BRAVO, node: folder.node });
  const [jid, items] = [folder.jid, JSON.stringify([folder.jid])];
  await alice.post('/api/objects/share', {
    object_jid: jid,
    share_to_jid: ALPHA,
    sharing_type: 'canedit',
    destination_node_id: String(roots[ALPHA]),
  });
  const shared = (await files(ALPHA, frank)).find((file) => file.jid === jid) as any;
  // The shared folder has a node of its own in Alpha. Frank needs that one, not `folder.node`,
  // which lies in Bravo.
  const { nodeId } = shared.nodes.find(({ owner }: { owner: string }) => owner === ALPHA);
  await publish('Oars', 'folder', { who: frank, node: String(nodeId) });
  const inAlpha = async () => (await names(ALPHA, frank)).filter((name) => ['Boats', 'Engine', 'Oars'].includes(name));
  expect(await inAlpha()).toEqual(['Boats', 'Engine', 'Oars']);

  const engine = JSON.stringify([(await files(BRAVO)).find(({ name }) => name === 'Engine')!.jid]);
  const permit = (role: string) => alice.post('/api/objects/permissions', { object_jid: jid, target_jid: ALPHA, sharing_type: role });
  // Engine was never shared by itself: what Frank may do with it follows the folder around it.
  await permit('readonly');
  expect((await frank.post('/api/objects/delete', { items: engine })).reply.reason).toBe('You may not do this with Engine');
  await permit('canedit');

  const end = (set: string) => alice.post('/api/objects/unshare', { object_jid: jid, unshare_target_jid: set });
  // Bravo is where the folder was published, so there is no share to end.
  expect((await end(BRAVO)).reply).toEqual({ success: false, reason: 'Boats is not shared with Bravo Team' });

  // The second time finds the folder already thrown away, and must not spoil what the restore
  // needs.
  for (let times = 1; times <= 2; times++) await frank.post('/api/objects/delete', { items, true_delete: '0' });
  expect(await inAlpha()).toEqual([]);
  // Being able to throw something away does not mean being able to take it back: Frank is refused,
  // Alice is not.
  expect((await frank.post('/api/objects/restore', { items })).status).toBe(400);
  expect((await alice.post('/api/objects/restore', { items })).status).toBe(200);
  expect(await inAlpha()).toEqual(['Boats', 'Engine', 'Oars']);
  expect(await names(BRAVO)).toEqual(expect.arrayContaining(['Boats', 'Engine']));

  await end(ALPHA);
  // Oars was published into Alpha, so it outlives the share, while the folder and Engine leave
  // with it.
  expect(await inAlpha()).toEqual(['Oars']);
});

test('a file above their level is not there for those who could see it before', async () => {
  const content = new FormData();
  content.append('file', new Blob(['Door code 4711']), 'Codes 3. Floor');
  // A plain `fetch` with a form, as the upload is multipart and gets its content type from the
  // form; the session has to go along as a cookie.
  const upload = await fetch(`${server.url}/api/objects/upload/`, { method: 'POST', headers: { cookie: alice.cookie() }, body: content });
  const uri = (await upload.json()).data.url;
  const { jid } = await publish('Codes', 'text/plain', { uri });
  await grace.frame(`id="${jid}"`);
  // Two ways to the file are checked: its place in the list and its content by direct address.
  // Hiding it only from the list would give [false, true].
  const seen = async () => [
    (await names(ALPHA, grace)).includes('Codes'),
    (await grace.get(`/api/objects/dl/${uri}`)).reply === 'Door code 4711',
  ];
  // Another's fields are stored as they come, and keep nobody from their files.
  const fields = '<type>application/x-vnd.ostrevan.bm</type><bm>{"files":7}</bm>';
  await publish('Link', '', { item: `<item><object xmlns="ostrevan"><name>Link</name>${fields}</object></item>` });
  expect(await seen()).toEqual([true, true]);

  await alice.post('/api/objects/clearance', { object_jid: jid, clearance_level: '2' });
  await grace.frame('<retract');
  expect(await seen()).toEqual([false, false]);
  // The content is still there: the new level keeps out Grace, not Alice.
  expect((await alice.get(`/api/objects/dl/${uri}`)).reply).toBe('Door code 4711');
  await alice.post('/api/objects/clearance', { object_jid: jid, clearance_level: '1' });
  await grace.frame(`id="${jid}"`);
  expect(await seen()).toEqual([true, true]);
});

test('what an incident has for its groups can be read in each of them, also in a new one', async () => {
  const { reply } = await alice.post('/api/incidents/create_group', { jid: 'i1@incident.localhost', name: 'Drones' });
  const group = reply.result.jid;
  // `files` looks the root up here, and this group did not exist at the start.
  Object.assign(roots, { [group]: reply.result.rootNodeId });
  const briefing = async () => (await files(group)).find(({ name }) => name === 'Briefing.pdf')!;
  const { parentNodeId } = await briefing();
  // Goes into the folder in which Briefing.pdf lies, which the incident has for its groups; that
  // is why Frank finds it through another group.
  await publish('Wind.txt', 'text/plain', { set: group, node: String(parentNodeId) });
  const own = await frank.post('/api/requestItems', { q: JSON.stringify({ 'g9@group.localhost': {} }) });
  roots['g9@group.localhost'] = own.reply.groups['g9@group.localhost'].rootNodeId;
  expect(await names('g9@group.localhost', frank)).toEqual(expect.arrayContaining(['Briefing.pdf', 'Wind.txt']));
});

test('a folder comes as a zip, and a layer as a KMZ', async () => {
  await server.control('taskTime', { milliseconds: 0 });
  const fetchZip = async (url: string) =>
    unzipSync(new Uint8Array(await (await fetch(server.url + url, { headers: { cookie: alice.cookie() } })).arrayBuffer()));
  // A string and not a record: the route reads the raw body with a pattern of its own.
  const task = await alice.post('/api/objects/bulk_export', `target_node_ids=[${roots[ALPHA]}]`);
  const askOutcome = async (): Promise<any> => {
    const { reply } = await alice.get(`/api/task_status?task_id=${task.reply.task_id}`);
    return reply.status === 'pending' ? askOutcome() : reply;
  };
  const reply = await askOutcome();
  // The path starts with Plans, because a root adds no folder of its own.
  expect(Object.keys(await fetchZip(reply.result.url))).toContain('Plans/Buildings/Warehouse 12.pdf');

  const { reply: list } = await alice.post('/api/requestItems', {
    q: JSON.stringify({ [ALPHA]: { [`files(nodeId=${roots[ALPHA]},recursive)`]: 1 } }),
  });
  const layer = Object.values<any>(list.query[ALPHA])[1].find(({ name }: { name: string }) => name === 'Hydrants.kml');
  const exported = await alice.post('/api/objects/features_layer/export', { object_jid: layer.jid });
  expect(Buffer.from((await fetchZip(exported.reply.url))['doc.kml']).toString()).toContain('<coordinates>4.90601,52.37746</coordinates>');
});
