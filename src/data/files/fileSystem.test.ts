/*
 * Drives FileSystem.send and the object actions of the real store against a test server, signed in
 * as alice. Server, session and store are set up once, so what one test shares, copies or
 * publishes is still there for the next, and their order matters. Faults are planted through the
 * server's 'spoil' control. The callbacks write each outcome to a log that is emptied before each
 * test.
 */
import { signInApp, until } from '../../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../../scripts/testing/server';
import { pickedAddress } from '../../platform/browserFiles';
import { toasts } from '../../platform/overlays';
import { AppStore } from '../../root/store';
import { fetchFiles } from '../sets/itemQuery';
import { pickBy } from '../../core/utils';
import { retractNodes } from './actions';
import { ACTION, type Action } from './actionRules';
import { chooser } from './chooser';
import { FileSystem } from './fileSystem';
import { Bookmark, GeoTag, GmsItem } from './itemModels';
import { objectDelete, objectMeta, objectRestore, storeListing } from './objects';
import * as requests from './requests';
import { indexedObjects } from './selectors';

const { dispatch, getState } = AppStore;
const { send } = FileSystem;
const [ALPHA, BRAVO] = ['g1@group.localhost', 'g2@group.localhost'];

let server: TestServer;
beforeAll(async () => {
  server = await startServer();
  const session = await signInApp(server, 'alice');
  await session.connect();
  dispatch(storeListing(await fetchFiles(pickBy(getState().groups, (_, jid) => jid === ALPHA || jid === BRAVO))));
});
afterAll(() => server.stop());

const rootOf = (set: string) => getState().groups[set].rootNodeId!;
/**
 * A shared file has an entry for each of its places, so the owner picks the one in ALPHA. It reads
 * the store at each call and gives undefined while nothing fits, which lets until() wait for it.
 */
const find = (name: string) =>
  indexedObjects(getState())
    .nodeId.values()
    .find((entry) => entry.name === name && entry.owner === ALPHA)!;

/**
 * A success is ['done', jid], a failure [message, jid, action].
 */
const log: unknown[][] = [];
const callbacks = {
  onSuccess: (jid?: string) => void log.push(['done', jid]),
  onFailure: (message: string, jid: string | undefined, action: Action) => void log.push([message, jid, action]),
};
// Emptied in place, because the callbacks hold on to this very array.
beforeEach(() => void (log.length = 0));
/**
 * Stands in for the window: the same answer for whatever is asked, without a wait.
 */
const always = (action?: Action) => () => ({ action, forAll: true });
const toBravo = (names: string[], ...rest: [Set<Action>, Parameters<typeof send>[5]?]) =>
  send(
    BRAVO,
    rootOf(BRAVO),
    names.map((name) => find(name)),
    rest[0],
    callbacks,
    rest[1],
  );

test('each object gets what was chosen for it, in turn, and each outcome is told once', async () => {
  const wanted = new Set<Action>([ACTION.COPY, ACTION.SHARE_READ_ONLY]);
  // Not awaited yet: it ends only after the answers below, so waiting here would hang.
  const sent = toBravo(['Quay.png', 'Hydrants.kml', 'Plans'], wanted);
  // For the first alone; then for all that are left.
  await until(() => chooser.request()?.meta.fileJid === find('Quay.png').jid);
  chooser.request()!.answer({ action: ACTION.SHARE_READ_ONLY, forAll: false });
  // Answering has cleared the first question, so this is the second one. Its answer also covers
  // Plans: three objects, two questions.
  await until(() => chooser.request()?.forAll === false);
  chooser.request()!.answer({ action: ACTION.COPY, forAll: true });
  await sent;
  expect(log.map(([outcome]) => outcome)).toEqual(['done', 'done', 'done']);
  expect(log[0][1]).toBe(find('Quay.png').jid);
  // A copy is another object.
  expect(log[1][1]).not.toBe(find('Hydrants.kml').jid);
  // The store may hear of the share later than send ends.
  await until(() => find('Quay.png').shared_with?.some(({ role }) => role === 'readonly'));

  // It is there by now: the others are not held up by that.
  log.length = 0;
  // Quay.png now has BRAVO among its shares, so sharing it again leads nowhere. Plans was only
  // copied before, so its own share still goes through.
  await toBravo(['Quay.png', 'Plans'], wanted, always(ACTION.SHARE_READ_ONLY));
  expect(log).toEqual([
    ['It is there already.', find('Quay.png').jid, ACTION.SHARE_READ_ONLY],
    ['done', find('Plans').jid],
  ]);
});

test('what may be done with a file follows as its folder is shared, and as it leaves a group that I lead', async () => {
  // Bob calls the server directly, so Alice's store can learn of his changes only from what the
  // server sends.
  const bob = await server.signIn('bob');
  const share = (object: string, owner: string, target: string) =>
    bob.post('/api/objects/share', { object_jid: object, share_to_jid: target, sharing_type: 'canedit', object_owner_jid: owner });
  const unshare = (object: string, target: string) => bob.post('/api/objects/unshare', { object_jid: object, unshare_target_jid: target });
  const may = (jid: string, right: string) => `objects.${right}` in (getState().objects.get(jid)?.permissions ?? {});

  const plans = find('Plans');
  const [{ jid: inside }] = indexedObjects(getState()).parentNodeId.get(plans.nodeId)!;
  // The test before has shared Plans with BRAVO. That is taken back first, so that the share below
  // is a real change.
  await unshare(plans.jid, BRAVO);
  await until(() => may(inside, 'share_object'));
  // The question for what lies in it has no answer.
  await server.control('spoil', { path: '/api/requestItems', status: 403 });
  await share(plans.jid, ALPHA, BRAVO);
  // The right has to go although the request for the items is refused.
  await until(() => !may(inside, 'share_object'));

  // With a single place, the one in ALPHA can only come from the share below.
  const theirs = indexedObjects(getState())
    .rootNodeId.get(rootOf(BRAVO))!
    .find(({ type, nodes }) => type === 'application/pdf' && nodes!.length === 1)!;
  expect(may(theirs.jid, 'hard_delete_object')).toBe(false);
  await share(theirs.jid, BRAVO, ALPHA);
  await until(() => may(theirs.jid, 'hard_delete_object'));
  const { nodes = [] } = getState().objects.get(theirs.jid)!;
  dispatch(retractNodes(nodes.flatMap(({ nodeId, owner }) => (owner === ALPHA ? [nodeId] : []))));
  // No until() here: the rights must be right as soon as the dispatch returns.
  expect(may(theirs.jid, 'hard_delete_object')).toBe(false);
});

test('whoever closes the question has chosen nothing, and nobody waits for ever', async () => {
  const sent = toBravo(['Harbour camera'], new Set([ACTION.COPY]));
  await until(() => chooser.request());
  chooser.request()!.answer({ forAll: false });
  await sent;
  // Harbour camera is on the server already, so PUBLISH is not offered for it. With no action to
  // show there is no question, and send must still end.
  await toBravo(['Harbour camera'], new Set([ACTION.PUBLISH]));
  expect([log, chooser.request()]).toEqual([[], undefined]);
  // Nobody answers here, so a lone SELECT for a file that lies in the folder has to settle by
  // itself.
  const here = await FileSystem.showOptionsForFile(find('Harbour camera'), ALPHA, rootOf(ALPHA), new Set([ACTION.SELECT]));
  expect(here.action).toBe(ACTION.SELECT);
});

test('a copy that is chosen again after its answer was lost is there once', async () => {
  const copy = () => toBravo(['Siren.wav'], new Set([ACTION.COPY]), always(ACTION.COPY));
  const copies = () =>
    getState()
      .objects.values()
      .filter(({ name, nodes }) => name === 'Siren.wav' && nodes?.some(({ owner }) => owner === BRAVO));
  // Counted beforehand, since BRAVO may hold a file of this name already.
  const before = [...copies()].length;
  await server.control('spoil', { path: '/api/objects/copy', isLost: true });
  // The copy is made but its answer is lost, and the look at what has arrived fails too. So the
  // first attempt can only be told as failed.
  await server.control('spoil', { path: '/api/requestItems', status: 500 });
  await copy();
  await copy();
  expect(log.map(([outcome]) => outcome)).toEqual([expect.stringContaining('connection'), 'done']);
  await until(() => getState().objects.get(log[1][1] as string));
  // Two attempts, one more copy: the second must find what the first has made.
  expect([...copies()]).toHaveLength(before + 1);
});

test('what the app makes and what lies on the device is published, and a link can be changed', async () => {
  const publish = (subject: Parameters<typeof send>[2][number]) =>
    send(ALPHA, rootOf(ALPHA), [subject], new Set([ACTION.PUBLISH]), callbacks, always(ACTION.PUBLISH));
  // Without a JID it is a new link; with JID and node it stands for one that exists.
  const create = (url: string, jid?: string, nodeId?: number) =>
    new Bookmark(jid, 'Tides', new GeoTag(52.3, 4.9, true), url, 'bookmark', { display: 'tab' }, 'share', nodeId);
  await publish(create('https://tides.test'));
  await publish(new GmsItem(undefined, 'HRB1207', undefined, 'HRB', '1207', { Meldkamer: 'HRB' }));
  // A plain object without a JID counts as a file of this device.
  await publish({ uri: pickedAddress(new File(['<kml/>'], 'exits.kml')), name: 'exits.kml', type: 'text/xml' });
  expect(log.map(([outcome]) => outcome)).toEqual(['done', 'done', 'done']);
  const link = await until(() => find('Tides'));
  expect(link).toMatchObject({ bookmark_url: 'https://tides.test', latitude: 52.3, mappable: true });
  expect(await until(() => find('HRB1207'))).toMatchObject({ gms_data: { Meldkamer: 'HRB' } });
  expect(await until(() => find('exits.kml'))).toMatchObject({ featureslayerobject_data: { geojson_data_source: 'kml' } });

  const changed = create('https://tides.test/today', link.jid, Number(link.nodeId));
  await send(ALPHA, rootOf(ALPHA), [changed], new Set([ACTION.UPDATE]), callbacks, always(ACTION.UPDATE));
  await until(() => find('Tides').bookmark_url === 'https://tides.test/today');
  // Quay.png is a file, so nothing can be put below it.
  expect([FileSystem.canPublishTo(ALPHA, rootOf(ALPHA)), FileSystem.canPublishTo(ALPHA, find('Quay.png').nodeId)]).toEqual([true, false]);
});

test('a link that is saved again after its answer was lost is there once, as it was written last', async () => {
  const link = new Bookmark(undefined, 'Ebb', undefined, 'https://quelm.test/a', 'web', {});
  const save = () => send(ALPHA, rootOf(ALPHA), [link], new Set([ACTION.PUBLISH]), callbacks, always(ACTION.PUBLISH));
  await server.control('spoil', { path: '/api/objects/publish', isLost: true });
  await server.control('spoil', { path: '/api/requestItems', status: 500 });
  await save();
  expect(log).toEqual([[expect.any(String), undefined, ACTION.PUBLISH]]);
  // Changed in place on purpose: the publication is remembered for this object, and a new Bookmark
  // would be published as another link.
  Object.assign(link, { name: 'Low ebb', url: 'https://quelm.test/b' });
  await save();
  const { texts } = await server.control('written');
  // The pattern fits 'Ebb' as well as 'Low ebb', so a second link left under the old name would
  // show up here.
  expect(Object.keys(texts).filter((jid) => /ebb/i.test(texts[jid]))).toEqual([log[1][1]]);
  await until(() => getState().objects.get(log[1][1] as string)?.bookmark_url === link.url);
  expect(getState().objects.get(log[1][1] as string)?.name).toBe('Low ebb');
});

test('a file that has been shared is not told as failed because the answer was lost', async () => {
  // Here the look at the object still works. It finds BRAVO with the role that was asked for, so
  // the share counts as done.
  await server.control('spoil', { path: '/api/objects/share', isLost: true });
  await toBravo(['Notes'], new Set([ACTION.SHARE_READ_ONLY]), always(ACTION.SHARE_READ_ONLY));
  expect(log).toEqual([['done', find('Notes').jid]]);
});

test('what is deleted or restored once more after a lost answer has worked, though the server refuses the second time', async () => {
  // Works on a copy, so that Quay.png itself stays. The plain requests change the server without
  // going through the store's own actions.
  const { object_jid: jid } = await requests.copyObject(find('Quay.png').nodeId, rootOf(ALPHA));
  const refuse = (path: string) => server.control('spoil', { path: `/api/objects/${path}`, status: 400, reason: 'Not now' });
  await requests.objectDelete([jid]);
  await refuse('delete');
  // Refused, but the object is deleted already, which is what was wanted: true.
  expect(await dispatch(objectDelete([jid]))).toBe(true);
  await refuse('restore');
  // Refused while it still is deleted, so this one has really failed. The plain restore that
  // follows makes the next attempt true.
  expect(await dispatch(objectRestore([jid]))).toBe(false);
  await requests.objectRestore([jid]);
  expect(await dispatch(objectRestore([jid]))).toBe(true);
  await requests.objectDelete([jid], true);
  expect(await dispatch(objectDelete([jid], true))).toBe(true);
});

// A refusal can also come with status 200, so the status alone does not tell success.
test.each([200, 400])('a refusal with status %i is told in the words of the server', async (status) => {
  await server.control('spoil', { path: '/api/objects/copy', status, reason: 'The folder is full' });
  await toBravo(['Plans'], new Set([ACTION.COPY]), always(ACTION.COPY));
  expect(log).toEqual([['The folder is full', find('Plans').jid, ACTION.COPY]]);

  const { jid } = find('Plans');
  // These are only prepared here; each runs when it is dispatched, after the refusal for its path
  // has been planted. The key is both the path and the end of the expected words.
  const changes = { delete: objectDelete([jid]), meta: objectMeta(jid, { name: 'Maps' }) };
  for (const [path, change] of Object.entries(changes)) {
    await server.control('spoil', { path: `/api/objects/${path}`, status: 403, reason: `No ${path}` });
    await dispatch(change);
    expect(toasts.entries()[0].value).toBe(`No ${path}`);
  }
});

test('what was offered and is no longer allowed is told', async () => {
  // Plans is neither a new file nor a new model, so PUBLISH is not open for it. As an action was
  // chosen all the same, this must end in a message and not in silence.
  await toBravo(['Plans'], new Set([ACTION.PUBLISH]), always(ACTION.PUBLISH));
  expect(log).toEqual([['You do not have permission to change the selected items.', find('Plans').jid, ACTION.PUBLISH]]);
});
