/*
 * Checks against a test server that something whose creation succeeded but whose answer was lost
 * is not created a second time. Each test spoils one answer, then calls the same function again
 * under another name, and expects a single item that bears the new name. The session is signed in
 * and connected once for all of them.
 */
import { signInApp, until } from '../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { FOLDER } from '../data/files/objectTypes';
import { publishOnce } from '../data/files/published';
import { requestItems } from '../data/sets/itemQuery';
import { myGroups } from '../data/sets/selectors';
import { AppStore } from '../root/store';
import { createSet, type Kind } from './save';

const { dispatch, getState } = AppStore;

let server: TestServer;
beforeAll(async () => {
  server = await startServer();
  await (await signInApp(server, 'alice')).connect();
});
// If the server did not start, there is nothing to stop, and an error here would only add to the
// first one.
afterAll(() => server?.stop());

test.each<[Kind, string, string | undefined]>([
  ['group', '/api/groups/create', undefined],
  ['incident', '/api/incidents/create', undefined],
  ['group', '/api/incidents/create_group', 'i1@incident.localhost'],
])('a new %s whose answer from %s is lost is mine, and there once, beside an older one of the same name', async (type, path, parentJid) => {
  const [name, better] = [`Lighters of ${path}`, `Barges of ${path}`];
  // Made by a createSet of its own, so the one under test has no memory of it. As it has the same
  // name, looking for the name alone could find the wrong set.
  const older = await dispatch(createSet({ type, parentJid }))(name);
  // Called after the older set is in the store, because createSet hands the state of this moment
  // to its finder.
  const create = dispatch(createSet({ type, parentJid }));
  await server.control('spoil', { path, isLost: true });
  const created = await create(name);
  expect(created).not.toBe(older);
  await until(() => created in myGroups(getState()));
  // The second call neither creates nor fails: it gives the JID of the first and changes the name
  // on the server.
  expect(await create(better)).toBe(created);
  const { groups, incidents } = await requestItems({ [getState().defaultDept]: { groups: 1, incidents: 1 } });
  const found = Object.values({ ...groups, ...incidents }).filter((set) => [name, better].includes(set.name!));
  // Keyed by JID, so a set created twice would show up as a third entry and fail the comparison.
  expect(Object.fromEntries(found.map((set) => [set.jid, set.name]))).toEqual({ [older]: name, [created]: better });
});

test('a folder whose answer is lost is there once', async () => {
  const { me } = getState();
  await server.control('spoil', { path: '/api/objects/publish', isLost: true });
  const publish = publishOnce({ type: FOLDER, setJid: me });
  await publish('Lighters');
  await publish('Barges');
  // The term is both the question and the key under which the answer is found, so the same string
  // has to be used for both.
  const term = `files(nodeId=${getState().users[me].rootNodeId},recursive)`;
  const files: { name: string }[] = (await requestItems({ [me]: { [term]: 1 } })).query![me][term];
  // A folder left under the first name, or a second one, would make this list longer.
  expect(files.map(({ name }) => name).filter((name) => ['Lighters', 'Barges'].includes(name))).toEqual(['Barges']);
});
