/*
 * Checks the drawing routes end to end: one user posts, another reads the pushed frame and then
 * the stored document. The server started before the tests is shared by those that need one, while
 * the check on ids reads the sample data alone.
 */
import { startServer, type TestServer } from '../../scripts/testing/server';
import { createSampleWorld } from '../sample';

let server: TestServer;
beforeAll(async () => void (server = await startServer()));
afterAll(() => server?.stop());

test('no two maps of the sample town have drawings with the same id: one map can show several', () => {
  const ids = [...createSampleWorld('localhost').drawings.values()].flatMap((drawings) => [...drawings.keys()]);
  // Without this floor a sample with no drawings would pass the comparison below.
  expect(ids.length).toBeGreaterThan(100);
  expect(new Set(ids).size).toBe(ids.length);
});

test('a drawing is seen by the group, signed by the server, and gone when it is deleted', async () => {
  const [alice, grace] = [await server.signIn('alice'), await server.signIn('grace')];
  await grace.connect();
  const { reply } = await alice.post('/api/requestItems', { login: 'true', interface: 'hh' });
  const jid: string = reply.groups['g1@group.localhost'].map;
  // The escaped ampersand shows whether text survives parsing and serializing; the import at the
  // end has it again, written as &#38;.
  const feature = '<feature xmlns="ostrevan:wb"><text value="A &amp; B"><coordinates>4,52</coordinates><properties/></text></feature>';
  const documentOf = async () => (await grace.get(`/api/objects/whiteboard?jid=${jid}`)).reply as string;

  // The item claims eve as its publisher, so the checks below prove that the server puts its own
  // origin in place of the sender's.
  await alice.post('/api/objects/whiteboard/update', { jid, item: `<item id="new" publisher="eve@localhost">${feature}</item>` });
  expect(await grace.frame(`object:${jid}`)).toContain(`creator="alice@localhost">${feature}</item>`);
  expect(await documentOf()).toContain(feature);
  expect(await documentOf()).not.toContain('eve@localhost');
  expect((await alice.post('/api/objects/whiteboard/update', { jid, item: '<item' })).reply.reason).toBe('This is no drawing');

  const layer = `<fl xmlns="ostrevan:fl">${JSON.stringify({ wb_jid: jid, file_format: 'annotations' })}</fl>`;
  const item = `<item><object><name>Kept</name><type>application/x-vnd.ostrevan.featureslayer</type>${layer}</object></item>`;
  // Kept while the drawing still exists; the removal that follows must not reach this layer.
  const kept = (await alice.post('/api/objects/publish', { set: 'g1@group.localhost', container: 'share', item })).reply.result2[0].json;
  await alice.post('/api/objects/whiteboard/annotation/remove', { jid, item: 'new' });
  expect(await grace.frame(`object:${jid}`)).toContain('<retract id="new"/>');
  expect(await documentOf()).not.toContain('id="new"');
  // What has been kept as a layer stays.
  await alice.post('/api/objects/whiteboard/import_annotations', { target_jid: jid, object_jid: kept.jid });
  expect(await documentOf()).toContain('<label>A &#38; B');
});
