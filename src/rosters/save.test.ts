import { signInApp } from '../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { FOLDER } from '../data/files/objectTypes';
import { publishOnce } from '../data/files/published';
import { requestItems } from '../data/sets/itemQuery';
import { AppStore } from '../root/store';
import { createSet, type Kind } from './save';

const { dispatch, getState } = AppStore;

let server: TestServer;
beforeAll(async () => {
  server = await startServer();
  await (await signInApp(server, 'alice')).connect();
});
afterAll(() => server?.stop());

test.each<[Kind, string, string | undefined]>([
  ['group', '/api/groups/create', undefined],
  ['incident', '/api/incidents/create', undefined],
  ['group', '/api/incidents/create_group', 'i1@incident.localhost'],
])('a new %s whose answer from %s is lost is there once, beside an older one of the same name', async (type, path, parentJid) => {
  const set = { type, name: `Lighters of ${path}`, parentJid };
  const older = await dispatch(createSet(set))();
  const create = dispatch(createSet(set));
  await server.control('spoil', { path, isLost: true });
  const created = await create();
  expect(created).not.toBe(older);
  const { groups, incidents } = await requestItems({ [getState().defaultDept]: { groups: 1, incidents: 1 } });
  const ofThisName = Object.values({ ...groups, ...incidents }).filter(({ name }) => name === set.name);
  expect(ofThisName.map(({ jid }) => jid).sort()).toEqual([older, created].sort());
});

test('a folder whose answer is lost is there once', async () => {
  const { me } = getState();
  await server.control('spoil', { path: '/api/objects/publish', isLost: true });
  await publishOnce({ type: FOLDER, name: 'Lighters', setJid: me })();
  const term = `files(nodeId=${getState().users[me].rootNodeId},recursive)`;
  const files: { name: string }[] = (await requestItems({ [me]: { [term]: 1 } })).query![me][term];
  expect(files.filter(({ name }) => name === 'Lighters')).toHaveLength(1);
});
