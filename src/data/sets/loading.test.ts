/*
 * Drives the loading thunks through the app's own store against a test server, with alice signed
 * in once for the whole run. The tests share that store, session and server and run in order, so
 * each one starts from what those before it have left. Failures are ordered from the server with
 * the spoil control, and races are staged by holdAnswer, which keeps an answer back while
 * something else happens. The log-out comes near the end because it empties the state on which the
 * others build.
 */
import { signInApp, until } from '../../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../../scripts/testing/server';
import { nextLogin } from '../../core/loginNumber';
import { SerialQueue } from '../../core/serialQueue';
import { askAgain } from '../../net/question';
import { Alert } from '../../platform/alert';
import { Events } from '../../platform/events';
import { toasts } from '../../platform/overlays';
import { AppStore } from '../../root/store';
import { isInBin } from '../files/isInBin';
import { syncObjects } from '../files/lookup';
import { LOAD_COMPLETED, LOAD_ERROR, LOAD_PENDING, setContainersState, setLoadingObjects } from '../files/objectSlices';
import { fetchArchiveData, updateFolderContents, updateObjects } from '../files/objects';
import { receiveFiles } from '../files/receive';
import { indexedObjects } from '../files/selectors';
import type { ObjectRecord } from '../files/types';
import { updateAffiliates } from './actions';
import * as items from './itemQuery';
import { fetchGroupData, fetchListingsOf, getOtherGroups } from './loading';
import { updateDept } from './organisation';
import { updateDepts, updateGroups } from './records';
import { fetchAffiliations } from './rosters';
import { myGroups, setByJid } from './selectors';
import { syncUsers } from './sync';
import { setDefaultDept } from './workspace';

const { dispatch, getState } = AppStore;
const [ALPHA, DEPT] = ['g1@group.localhost', 'd1@agency.localhost'];

let server: TestServer;
let session: Awaited<ReturnType<typeof signInApp>>;

beforeAll(async () => {
  server = await startServer();
  session = await signInApp(server, 'alice');
});
// Either is undefined if the start failed, and without the optional calls the clean-up would add
// an error of its own.
afterAll(async () => {
  await session?.disconnect();
  await server?.stop();
});

test('users who are named one by one are asked for together', async () => {
  const requests = jest.spyOn(globalThis, 'fetch');
  const names = ['bob', 'carol', 'grace', 'henry'].map((name) => `${name}@localhost`);
  for (const name of names) dispatch(syncUsers([name]));
  await until(({ users }) => names.every((name) => name in users));
  dispatch(syncUsers(names));
  // The count is exact: four names in four calls cost two requests, and the repeat for names that
  // the store holds by then adds none.
  expect(requests).toHaveBeenCalledTimes(2);
  requests.mockRestore();
});

test('a file is found among a thousand that nobody knows any more', async () => {
  // The question is put directly and its answer is not passed to storeListing. It only yields a
  // jid that the server really has.
  const { files } = await items.fetchFiles({ [ALPHA]: getState().groups[ALPHA] });
  const [{ jid }] = Object.values(files).flat();
  // The unknown ones run from o1000000 to o1000999 and the real one comes last, so a list that is
  // cut short or given up at the first miss would never reach it.
  dispatch(syncObjects([...Array.from({ length: 1000 }, (_, index) => `o${1e6 + index}@object.localhost`), jid]));
  await until(({ objects }) => objects.get(jid));
});

test('who and what went while I was away is gone after the return, and the rest stays', async () => {
  await dispatch(fetchAffiliations(ALPHA));
  await dispatch(fetchGroupData({ [ALPHA]: true }));
  // Taken before the made-up files are added, so these are the objects that must outlive the
  // return.
  const loaded = getState().objects.keys();
  const members = () => getState().affiliations[ALPHA].map(({ member }) => member);
  expect(members()).toContain('grace@localhost');

  const { rootNodeId = 0 } = getState().groups[ALPHA];
  // A tree_path starts with the node itself and ends with the root of its container, here
  // [1000000, rootNodeId]. fetchListingsOf relies on that order when it reads the last entry.
  const place = (nodeId: number) => [{ nodeId, parentNodeId: rootNodeId, owner: ALPHA, tree_path: [nodeId, rootNodeId] }];
  const file = (jid: string, nodeId: number): ObjectRecord => ({ jid, name: jid, type: 'text/plain', nodes: place(nodeId) });
  // The server lists neither of the two. Only the pending one may survive the new listing, since
  // an upload under way cannot be in it yet.
  dispatch(updateObjects({ deleted: file('deleted', 1e6), upload: { ...file('upload', 1e6 + 1), pending: true } }));
  dispatch({ type: 'UNSYNC_STATE' });
  // The network was back before the session: this one has come, and gone again without a word.
  dispatch(updateObjects({ unseen: file('unseen', 1e6 + 2) }));
  dispatch(setContainersState({}));
  // fetchGroupData passes over sets marked LOAD_COMPLETED, so without this step no question would
  // go out. The tests below do the same for the same reason.
  dispatch(setLoadingObjects({ [ALPHA]: LOAD_PENDING }));
  await server.control('join', { user: 'grace', set: ALPHA, affiliation: 'none' });

  await Promise.all([dispatch(fetchAffiliations(ALPHA)), dispatch(fetchGroupData({ [ALPHA]: true }))]);
  expect(members()).toContain('bob@localhost');
  expect(members()).not.toContain('grace@localhost');
  // Both sides are sorted because only the contents count: 'deleted' and 'unseen' have gone,
  // 'upload' and all that was loaded before have stayed.
  expect(getState().objects.keys().sort()).toEqual([...loaded, 'upload'].sort());
});

/** The next answer has left the server when this completes, and arrives, or is lost, with the call of what it gives. */
const holdAnswer = (ask: () => Promise<unknown>) =>
  new Promise<(isLost?: boolean) => Promise<unknown>>((hold) => {
    const { fetch } = globalThis;
    // Only the next request is held, so ask has to be the one that makes it. Later requests pass
    // straight through, which lets a test hold several answers one after the other.
    jest.spyOn(globalThis, 'fetch').mockImplementationOnce(async (...request) => {
      const answer = await fetch(...request);
      // hold is called only once the real answer is here, so whoever awaits holdAnswer knows that
      // the server has spoken and that its answer can only be older than what follows. Called with
      // true, the function throws what fetch throws when the network fails. Either way it returns
      // asked, so that awaiting it also covers the handling of the answer.
      if (await new Promise<boolean>((arrive) => hold((isLost = false) => (arrive(isLost), asked)))) throw new TypeError('Failed to fetch');
      return answer;
    });
    // Runs after the spy is in place, or the request would slip past it. The spy reads asked only
    // when the answer is released, by which time it is assigned.
    const asked = ask();
  });

test.each([
  ['a group', ALPHA, false],
  ['the archive', DEPT, true],
])(
  'what was deleted from %s without a word is found in the bin, and nothing is asked for that I may not read',
  async (_, jid, isArchive) => {
    const { files } = await items.fetchFiles({ [jid]: setByJid(getState(), jid)! }, isArchive);
    const file = Object.values(files)
      .flat()
      .find(({ type }) => type === 'application/pdf')!;
    // A set without any permission for me. The path [100, 99] ends in 99, which is no archive node
    // of the lender, so fetchListingsOf counts the place as shared and must then drop it through
    // mayView.
    const lender = { jid: 'g99@group.localhost', rootNodeId: 99 };
    dispatch(updateGroups({ [lender.jid]: lender }));
    dispatch({ type: 'UNSYNC_STATE' });
    dispatch(setLoadingObjects({ [ALPHA]: LOAD_PENDING }));
    const lent = { nodeId: 100, parentNodeId: 99, owner: lender.jid, tree_path: [100, 99] };
    dispatch(updateObjects({ [file.jid]: { ...file, nodes: [...file.nodes!, lent] } }));
    const device = await server.signIn('alice');
    // Without true_delete the file goes to the bin. A later test passes '1', and there the object
    // disappears altogether.
    await device.post('/api/objects/delete', { items: JSON.stringify([file.jid]) });

    const asked = jest.spyOn(items, 'fetchFiles');
    await dispatch(fetchListingsOf(file.jid));
    expect(isInBin(getState(), file.jid)).toBe(true);
    // The first argument of fetchFiles maps jid to set, so its keys are the sets that were asked
    // for.
    expect(asked.mock.calls.flatMap(([sets]) => Object.keys(sets))).not.toContain(lender.jid);
    asked.mockRestore();
  },
);

test('what lies in an archive that is not loaded with mine has mine not loaded again and again', async () => {
  const other = { jid: 'd99@agency.localhost', archiveNodeId: 97 };
  dispatch(updateDepts({ [other.jid]: other }));
  const { permissions } = getState();
  // The permission makes the archive readable, so a missing right cannot be what holds the
  // question back. The path [96, 97] ends in archiveNodeId 97, which makes the file archived, and
  // only the look into setsWithArchives prevents a load.
  dispatch({ type: 'BUILD_PERMISSIONS', permissions: { ...permissions, [other.jid]: { archive: { 'objects.view_container': 1 } } } });
  const nodes = [{ nodeId: 96, parentNodeId: 97, owner: other.jid, tree_path: [96, 97] }];
  dispatch(updateObjects({ theirs: { jid: 'theirs', name: 'Plan.pdf', type: 'application/pdf', nodes } }));
  const asked = jest.spyOn(items, 'fetchFiles');
  await dispatch(fetchListingsOf('theirs'));
  expect(asked).not.toHaveBeenCalled();
  asked.mockRestore();
  // The store is shared, so the permissions are put back for the tests that follow.
  dispatch({ type: 'BUILD_PERMISSIONS', permissions });
});

test('of a listing that nobody has asked to see no failure is told', async () => {
  await dispatch(fetchGroupData({ [ALPHA]: true }));
  dispatch(setLoadingObjects({ [ALPHA]: LOAD_PENDING }));
  const [file] = indexedObjects(getState()).rootNodeId.get(getState().groups[ALPHA].rootNodeId)!;
  const told = jest.spyOn(Alert, 'alert');
  // A refusal is told even to those who have been told before, which makes it the hardest case for
  // silence. fetchListingsOf loads silently, so nobody is entered as waiting and no alert is due.
  await server.control('spoil', { path: '/api/requestItems', status: 403 });
  await dispatch(fetchListingsOf(file.jid));
  // LOAD_ERROR proves that the question was asked and failed, so the empty list of alerts means
  // silence and not that nothing happened.
  expect([getState().objectsLoading[ALPHA], told.mock.calls]).toEqual([LOAD_ERROR, []]);
  told.mockRestore();
});

test('who opens files that the app asks for already waits for the same answer, and hears once that it does not come', async () => {
  dispatch(setLoadingObjects({ [ALPHA]: LOAD_PENDING }));
  const [file] = indexedObjects(getState()).rootNodeId.get(getState().groups[ALPHA].rootNodeId)!;
  const told = jest.spyOn(Alert, 'alert');
  const asked = jest.spyOn(items, 'fetchFiles');
  await server.control('spoil', { path: '/api/requestItems', status: 503, times: 2 });
  // Not awaited, because the attempts go on after the first failure and the test has to step in
  // between two of them.
  void dispatch(fetchListingsOf(file.jid));
  await until(({ objectsLoading }) => objectsLoading[ALPHA] === LOAD_ERROR);
  expect(told).not.toHaveBeenCalled();
  // This caller is the first to be entered as waiting. As the set stands at LOAD_ERROR, askAgain
  // cuts the pause short. The second attempt then fails and is told, and the third succeeds.
  await dispatch(fetchGroupData({ [ALPHA]: true }));
  // One alert for three attempts: two spoiled answers and the one that came through.
  expect([told.mock.calls.length, asked.mock.calls.length]).toEqual([1, 3]);
  told.mockRestore();
  asked.mockRestore();
});

test('what others delete and rename while a listing is on its way stays so when it comes', async () => {
  // bob's changes have to reach the store while the listing is held, and they come over this
  // connection.
  await session.connect();
  const bob = await server.signIn('bob');
  const listed = () => indexedObjects(getState()).rootNodeId.get(getState().groups[ALPHA].rootNodeId)!;
  const [gone, renamed] = listed().filter(({ type }) => type === 'application/pdf');
  dispatch(setLoadingObjects({ [ALPHA]: LOAD_PENDING }));
  // The held listing was written before bob acts, so it still has the deleted file and the old
  // name.
  const arrive = await holdAnswer(() => dispatch(fetchGroupData({ [ALPHA]: true })));
  await bob.post('/api/objects/delete', { items: JSON.stringify([gone.jid]), true_delete: '1' });
  await bob.post('/api/objects/meta', { target: renamed.jid, data: JSON.stringify({ name: 'Evidence' }) });
  const names = () => [getState().objects.get(gone.jid)?.name, getState().objects.get(renamed.jid)?.name];
  // join writes undefined as nothing, so ',Evidence' means that the first file is gone and the
  // second has its new name.
  await until(() => names().join() === ',Evidence');
  await arrive();
  expect(names()).toEqual([undefined, 'Evidence']);
});

test('who joins and who leaves a set while its members are on their way has done so when they come', async () => {
  const isMember = (name: string) => getState().affiliations[ALPHA].some(({ member }) => member === `${name}@localhost`);
  const arrive = await holdAnswer(() => dispatch(fetchAffiliations(ALPHA, true)));
  await server.control('join', { user: 'henry', set: ALPHA, affiliation: 'member' });
  await server.control('join', { user: 'frank', set: ALPHA, affiliation: 'none' });
  // Both changes must be in the store before the older answer is let in, or the test would not
  // show which of them wins.
  await until(() => isMember('henry') && !isMember('frank'));
  await arrive();
  expect([isMember('henry'), isMember('frank')]).toEqual([true, false]);
});

test('what somebody tells about themselves while the members are on their way is not taken back when they come', async () => {
  const bob = await server.signIn('bob');
  const arrive = await holdAnswer(() => dispatch(fetchAffiliations(ALPHA, true)));
  await bob.post('/api/groups/profile/set', { jid: bob.jid, data: JSON.stringify({ notes: 'Behind the mill' }) });
  const notes = () => getState().users[bob.jid].notes;
  await until(() => notes() === 'Behind the mill');
  // The held answer dates from before the note, so taking it over as it stands would bring back
  // the older profile.
  await arrive();
  expect(notes()).toBe('Behind the mill');
});

test('what changed while the connection was lost is known after the return, whatever else is asked meanwhile', async () => {
  const { name } = getState().groups[ALPHA];
  // Only the store gets the old name. The server keeps the right one, so finding that in the
  // answer shows that it was really sent.
  dispatch(updateGroups({ [ALPHA]: { name: 'Its old name' } }));
  const arrive = await holdAnswer(items.loginRequestItems);
  // A second question overtakes the held one and must not make the log-in answer leave out what
  // changed.
  await items.requestItems({ [DEPT]: { groups: 1 } });
  expect(await arrive()).toMatchObject({ groups: { [ALPHA]: { name } } });
});

const fileInFolder = () => {
  const { objects } = getState();
  const places = objects.values().flatMap(({ type, nodes = [] }) => (type === 'folder' ? [] : nodes));
  // A file directly in the root has a path of two entries, itself and the root. More than two
  // means a folder in between, and path[1] is the one right above the file.
  const { nodeId, tree_path: path } = places.find(({ owner, tree_path }) => owner === ALPHA && tree_path.length > 2)!;
  const { nodeId: placed } = indexedObjects(getState());
  return [nodeId, path[1]].map((node) => objects.get(placed.get(node)!.jid)!);
};

test('a question from before a lost connection takes nothing back of what a later one has brought', async () => {
  const bob = await server.signIn('bob');
  // Three questions are under way before the connection is lost, and each is asked anew after it.
  // The old answers are let in last.
  const members = await holdAnswer(() => dispatch(fetchAffiliations(ALPHA, true)));
  const archives = await holdAnswer(() => dispatch(fetchArchiveData()));
  const [file, folder] = fileInFolder();
  const contents = await holdAnswer(() => dispatch(updateFolderContents(ALPHA, 'share', [folder])));
  await session.disconnect();
  Events.emit('connected', false);
  await bob.post('/api/groups/profile/set', { jid: bob.jid, data: JSON.stringify({ notes: 'On the roof' }) });
  await bob.post('/api/objects/meta', { target: file.jid, data: JSON.stringify({ name: 'Way in' }) });
  dispatch(setLoadingObjects({ [ALPHA]: LOAD_PENDING }));
  await Promise.all([dispatch(fetchAffiliations(ALPHA, true)), dispatch(fetchArchiveData()), dispatch(fetchGroupData({ [ALPHA]: true }))]);
  const now = () => {
    const { users, objects, objectsLoading } = getState();
    return [users[bob.jid].notes, objects.get(file.jid)?.name, objectsLoading['alice@localhost/archive']];
  };
  const later = ['On the roof', 'Way in', LOAD_COMPLETED];
  expect(now()).toEqual(later);
  // The two old answers carry the earlier note and name. The archive question is lost instead, and
  // its late failure must not turn LOAD_COMPLETED into an error.
  await Promise.all([members(), contents(), archives(true)]);
  expect(now()).toEqual(later);
  // Later tests wait for changes that the server sends by itself, so the connection is opened
  // again.
  await session.connect();
});

test('a folder that changes again and again while the server struggles is asked for again by its newest question alone', async () => {
  const [, folder] = fileInFolder();
  await server.control('spoil', { path: '/api/requestItems', status: 503, times: 10 });
  const requests = jest.spyOn(globalThis, 'fetch');
  // spyOn hands back a spy that is still in place, such as the one from holdAnswer, and its
  // earlier calls would spoil the count.
  requests.mockClear();
  for (let time = 0; time < 10; time++) dispatch(receiveFiles([{ node: `group:${ALPHA}:objects?type=share`, object: folder }]));
  await Promise.all(requests.mock.results.map(({ value }) => value));
  await until(() => {
    // until checks again and again, and each check cuts the pause before the next attempt short.
    askAgain();
    return requests.mock.calls.length > 10;
  });
  // Ten questions that failed and one repeat by the newest. If each repeated itself there would be
  // up to twenty.
  expect(requests).toHaveBeenCalledTimes(11);
  requests.mockRestore();
});

test('without a network one alert tells that files are missing, however often they are asked for, and they come by themselves', async () => {
  await server.control('spoil', { path: '/api/requestItems', status: 0 });
  dispatch(setLoadingObjects({ [ALPHA]: LOAD_PENDING }));
  const alert = jest.spyOn(Alert, 'alert').mockImplementation(() => {});
  // Not awaited, because the promise stays open through the failure until the files have come.
  const asked = dispatch(fetchGroupData({ [ALPHA]: true }));
  await until(({ objectsLoading }) => objectsLoading[ALPHA] === LOAD_ERROR);
  // The set is already entered as waiting, so this call neither prompts a new attempt nor earns a
  // second alert. That is why the test calls askAgain itself.
  const askedAgain = dispatch(fetchGroupData({ [ALPHA]: true }));
  askAgain();
  await Promise.all([asked, askedAgain]);
  expect(getState().objectsLoading[ALPHA]).toBe(LOAD_COMPLETED);
  expect(alert).toHaveBeenCalledTimes(1);
});

test('who has just accepted an invitation is known as invited, and so can leave again', async () => {
  const [set, member] = ['new@group.localhost', 'alice@localhost'];
  const entry = { member, user: member, jid: member, affiliation: 'member' };
  jest.spyOn(items, 'requestItems').mockImplementationOnce(async () => {
    // The entry reaches the store while the question is open and lacks the invited mark. In the
    // tests above such news wins over the answer, but here the answer alone knows of the
    // invitation, so the two must be joined.
    dispatch(updateAffiliates({ [set]: [entry] }));
    return { success: true, query: { [set]: { jid: set, affiliates: [{ ...entry, invited: true }] } } };
  });
  await dispatch(fetchAffiliations(set, true));
  expect(getState().affiliations[set]).toEqual([{ ...entry, invited: true }]);
});

test('who is out of a set when its files arrive has them after coming back', async () => {
  const files = () => indexedObjects(getState()).rootNodeId.get(getState().groups[ALPHA].rootNodeId)?.length ?? 0;
  dispatch(setLoadingObjects({ [ALPHA]: LOAD_PENDING }));
  const arrive = await holdAnswer(() => dispatch(fetchGroupData({ [ALPHA]: true })));
  await server.control('join', { user: 'alice', set: ALPHA, affiliation: 'none' });
  await until(({ groups }) => groups[ALPHA].myAffiliation === 'none');
  await arrive();
  // The answer did arrive, but for somebody who is no longer in the set, so its files must not be
  // stored.
  expect(files()).toBe(0);
  await server.control('join', { user: 'alice', set: ALPHA, affiliation: 'manager' });
  // The test asks for nothing here: coming back has to bring the files by itself.
  await until(() => files() > 0);
});

test('the groups of my department that I am not in are listed by name', async () => {
  await dispatch(getOtherGroups(myGroups(getState()), DEPT, true));
  const names = getState().otherGroups.data.map(({ name }) => name);
  expect(names).toEqual(expect.arrayContaining(['Charlie Team', 'Dive Team']));
  expect(names).not.toContain('Alpha Team');
  // getOtherGroups sorts by the name in small letters, while this sort tells capitals apart. The
  // two agree as long as the names are capitalised alike.
  expect(names).toEqual([...names].sort());
});

test('a new department brings its roster and its archive, and one lost answer neither covers the screen nor keeps it away', async () => {
  await updateDept(dispatch, getState, DEPT);
  await until(({ objectsLoading }) => objectsLoading[`${DEPT}/archive`] === LOAD_COMPLETED);
  const { affiliations, loadingSpinner, activeGroups } = getState();
  expect(affiliations[DEPT].map(({ member }) => member)).toContain('henry@localhost');
  expect([loadingSpinner, activeGroups]).toEqual([false, ['alice@localhost']]);
  const { archiveNodeId } = getState().depts[DEPT];
  const archive = indexedObjects(getState()).rootNodeId.get(archiveNodeId)!;
  expect(archive.every(({ permissions = {} }) => 'objects.view_object' in permissions)).toBe(true);

  await server.control('spoil', { path: '/api/requestItems', status: 500 });
  // Another default department is set first, so that finding DEPT at the end proves that the
  // repeated update has set it.
  dispatch(setDefaultDept('d2@agency.localhost'));
  const updated = updateDept(dispatch, getState, DEPT);
  // The failure is shown as a toast and the spinner is gone, although the update itself is still
  // open and goes on only after askAgain.
  await until(({ loadingSpinner: covers }) => !covers && toasts.entries().at(-1)?.value === 'Sorry, something went wrong.');
  askAgain();
  await updated;
  expect(getState().defaultDept).toBe(DEPT);
});

test('what was asked for before a log-out changes nothing after it', async () => {
  const asked = [
    dispatch(fetchGroupData({ 'g2@group.localhost': true })),
    dispatch(fetchAffiliations('g2@group.localhost')),
    dispatch(getOtherGroups({}, DEPT)),
    dispatch((own, read) => updateDept(own, read, DEPT)),
  ];
  // The log-in number moves on before the state is cleared, while all four questions are still
  // open.
  nextLogin();
  dispatch({ type: 'CLEAR_STATE' });
  const empty = getState();
  expect(empty.loadingSpinner).toBe(false);
  await Promise.all(asked);
  // toBe compares identity, so even an equal copy of the state would fail. That also covers the
  // spinner which getOtherGroups sets one turn later.
  expect(getState()).toBe(empty);
});

test('a job that fails does not hold up the next', async () => {
  // The comma expression first settles the outer promise and then lets the job fail, so the test
  // can go on although the job rejects.
  const failing = new Promise<void>((resolve) => SerialQueue.addToQueue({ process: async () => (resolve(), Promise.reject(new Error())) }));
  await failing;
  // Completes only if the queue runs this job. A queue stuck on the failure would let the test
  // time out.
  await new Promise<void>((resolve) => SerialQueue.addToQueue({ process: async () => resolve() }));
});
