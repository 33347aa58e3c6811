import isEqual from 'lodash/isEqual';
import { signInApp, until } from '../../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../../scripts/testing/server';
import { flashMessage } from '../../core/flashMessage';
import { nextLogin } from '../../core/loginNumber';
import { toasts } from '../../platform/overlays';
import { AppStore } from '../../root/store';
import { bringLogOut } from '../account/endSession';
import { ProfileApi } from '../account/profileApi';
import { notifyMessage } from '../chat/actions';
import { trackNewMessage } from '../chat/slices';
import { getFiles, indexedObjects } from '../files/selectors';
import { trackContainer } from '../files/slices';
import { setRoute } from '../view/navigation';
import { ROUTES, routeTo } from '../view/route';
import { setWriting } from '../view/writing';
import { toggleActiveGroup } from './actions';
import { myInvites } from './memberSelectors';
import { updateAffiliations } from './membership';
import { fetchGroupData } from './loading';
import { receiveInvites } from './receive';
import { updateGroups } from './records';
import { GroupApi } from './requests';
import { myGroups } from './selectors';

const { dispatch, getState } = AppStore;

const [ALPHA, BRAVO, CHARLIE, DIVERS] = [1, 2, 3, 11].map((number) => `g${number}@group.localhost`);
const [HARBOUR_FIRE, FLOOD_WATCH] = ['i1@incident.localhost', 'i2@incident.localhost'];
const ALICE = 'alice@localhost';

let server: TestServer;

beforeAll(async () => {
  server = await startServer();
  const app = await signInApp(server, 'alice');
  await app.connect();
});
afterAll(() => {
  // What has no answer yet would be asked for ever.
  nextLogin();
  return server?.stop();
});

const notices = () => toasts.entries().map(({ value }) => value);
const clearNotices = () => toasts.entries().forEach(({ id }) => toasts.remove(id));
const may = (set: string, kind: string, permission: string) => permission in (getState().permissions[set]?.[kind] ?? {});
const membersOf = (set: string) => (getState().affiliations[set] ?? []).map(({ member }) => member);
const filesOf = (set: string) => getFiles(getState().groups[set].rootNodeId, indexedObjects(getState()).parentNodeId);
const join = (set: string, affiliation: string, user = 'alice') => server.control('join', { user, set, affiliation });

test('my role decides what I may do in each set, and sets that are not mine stay apart', () => {
  expect(Object.keys(myGroups(getState()))).toEqual(expect.arrayContaining([ALPHA, BRAVO, HARBOUR_FIRE]));
  expect(myGroups(getState())).not.toHaveProperty([DIVERS]);
  const managed = [ALPHA, BRAVO, CHARLIE].map((set) => may(set, 'group', 'groups.manage_group'));
  expect(managed).toEqual([true, false, false]);
  expect(may(HARBOUR_FIRE, 'incident', 'incidents.archive_incident')).toBe(true);
});

test('somebody adds me to a group, promotes me and takes me out again, and the app follows', async () => {
  await join(DIVERS, 'member');
  const report = await until(() => (DIVERS in myGroups(getState()) ? Object.values(filesOf(DIVERS))[0] : undefined));
  expect(notices()).toContain('You have been added to Dive Team');
  expect(membersOf(DIVERS).sort()).toEqual([ALICE, 'bob@localhost', 'grace@localhost']);
  expect(Object.keys(getState().chat[DIVERS])).toHaveLength(10);
  expect(report.permissions).not.toHaveProperty(['objects.hard_delete_object']);

  await join(DIVERS, 'manager');
  await until(() => may(DIVERS, 'group', 'groups.manage_group'));
  expect(getState().objects.get(report.jid)!.permissions).toHaveProperty(['objects.hard_delete_object']);

  dispatch(toggleActiveGroup(DIVERS));
  await join(DIVERS, 'none');
  await until(() => getState().activeGroups[0] === ALICE);
  await until(() => notices().includes('You have been removed from Dive Team'));
  expect(getState()).toMatchObject({ route: '/command/groups' });
  expect(myGroups(getState())).not.toHaveProperty([DIVERS]);
  expect(membersOf(DIVERS)).not.toContain(ALICE);
  expect(getState().objects.get(report.jid)).toBeUndefined();
});

test('whoever is taken out of a set while writing a report there leaves its screens afterwards', async () => {
  const form = {};
  await join(DIVERS, 'member');
  await until((state) => DIVERS in myGroups(state));
  dispatch(toggleActiveGroup(DIVERS));
  setWriting(form, true);
  await join(DIVERS, 'none');
  await until((state) => !(DIVERS in myGroups(state)));
  expect(getState().activeGroups[0]).toBe(DIVERS);
  setWriting(form, false);
  expect(getState().activeGroups[0]).toBe(ALICE);
});

test('whoever is moved to another department while writing a report goes there afterwards, and is not signed out', async () => {
  const [form, logOut] = [{}, jest.fn()];
  const [own, other] = ['d1@agency.localhost', 'd2@agency.localhost'];
  bringLogOut(logOut);
  const move = (department: string) => ProfileApi.sendProfile(ALICE, { default_dept: department });
  await join(other, 'member');
  setWriting(form, true);
  await move(other);
  await join(own, 'none');
  await until(({ users, affiliations }) => users[ALICE].defaultDept === other && !affiliations[own].some(({ user }) => user === ALICE));
  expect([getState().defaultDept, logOut.mock.calls.length]).toEqual([own, 0]);
  setWriting(form, false);
  await until(({ defaultDept, loadingSpinner }) => defaultDept === other && !loadingSpinner);
  expect(getState().route).toBe(ROUTES.groups);
  flashMessage('You have been removed from Dive Team');
  expect(notices()).toContain('Your default department has been changed  to Police');

  const creation = routeTo(ROUTES.createGroup, ['incident']);
  dispatch(setRoute(creation));
  // The removal may be told first. The server knows of the move then, and the app does not yet.
  await join(own, 'member');
  await Promise.all([dispatch(updateAffiliations({ setJid: other, affiliations: [{ jid: ALICE, affiliation: 'none' }] })), move(own)]);
  await until(({ defaultDept, loadingSpinner }) => defaultDept === own && !loadingSpinner);
  expect([getState().route, logOut.mock.calls.length]).toEqual([creation, 0]);
  await dispatch(updateAffiliations({ setJid: own, affiliations: [{ jid: ALICE, affiliation: 'none' }] }));
  expect(logOut).toHaveBeenCalled();
});

test('whoever changes the department keeps what is written to incidents, and what comes meanwhile', async () => {
  const [own, other] = ['d1@agency.localhost', 'd2@agency.localhost'];
  const last = (set: string) => Object.values(getState().chat[set] ?? {}).at(-1)?.body;
  await join(other, 'member');
  // Of the second one only a group is mine.
  await server.control('write', { user: 'bob', set: HARBOUR_FIRE, text: 'Everybody out', broadcast: true });
  await server.control('write', { user: 'frank', set: FLOOD_WATCH, text: 'Water is rising', broadcast: true });
  await until(() => last(HARBOUR_FIRE) === 'Everybody out' && last(FLOOD_WATCH) === 'Water is rising');
  await server.control('spoil', { path: '/api/requestItems', delay: 500, times: 2 });
  await ProfileApi.sendProfile(ALICE, { default_dept: other });
  await until(({ loadingSpinner }) => loadingSpinner);
  // No answer that is on its way knows it.
  const message = { id: '999999', type: 'text' as const, from: 'bob@localhost/hh.1', to: ALPHA, body: 'Roof is coming down' };
  dispatch(notifyMessage({ ...message, delay: new Date().toISOString() }));
  await until(({ defaultDept, loadingSpinner }) => defaultDept === other && !loadingSpinner);
  expect([ALPHA, HARBOUR_FIRE, FLOOD_WATCH].map(last)).toEqual(['Roof is coming down', 'Everybody out', 'Water is rising']);
  await ProfileApi.sendProfile(ALICE, { default_dept: own });
  await until(({ defaultDept, loadingSpinner }) => defaultDept === own && !loadingSpinner);
});

test('whoever is put into a group while the department changes has it and is told so, and one that they leave is gone', async () => {
  const [own, other] = ['d1@agency.localhost', 'd2@agency.localhost'];
  const sets = () => [DIVERS, BRAVO].map((set) => [set in myGroups(getState()), may(set, 'group', 'groups.list_group')]);
  const move = (department: string) => ProfileApi.sendProfile(ALICE, { default_dept: department });
  const moved = (department: string) => until(({ defaultDept, loadingSpinner }) => defaultDept === department && !loadingSpinner);
  const answerIn = (delay: number) => server.control('spoil', { path: '/api/requestItems', delay });
  await answerIn(500);
  await move(other);
  await until(({ loadingSpinner }) => loadingSpinner);
  // Its members come last.
  await answerIn(1500);
  await join(DIVERS, 'member');
  await join(BRAVO, 'none');
  await moved(other);
  await until(({ newGroups }) => DIVERS in newGroups);
  expect(sets()).toEqual([
    [true, true],
    [false, false],
  ]);
  await join(DIVERS, 'none');
  await join(BRAVO, 'member');
  await until(() => isEqual(sets().flat(), [false, false, true, true]));
  await move(own);
  await moved(own);
});

test('whoever is moved on while they are put into a group ends in the last department', async () => {
  const [own, other, last] = [1, 2, 5].map((number) => `d${number}@agency.localhost`);
  const move = (department: string) => ProfileApi.sendProfile(ALICE, { default_dept: department });
  await join(other, 'member');
  await join(last, 'member');
  const send = globalThis.fetch;
  const held: (() => void)[] = [];
  const hold = jest.spyOn(globalThis, 'fetch').mockImplementation(async (url, options) => {
    if (String(options?.body).startsWith('login=')) await new Promise<void>((resolve) => held.push(resolve));
    return send(url, options);
  });
  await move(other);
  await until(() => held.length === 1);
  await move(last);
  await until(() => held.length === 2);
  await join(DIVERS, 'member');
  await until(() => membersOf(DIVERS).includes(ALICE));
  // Asked anew, the first question might be answered last.
  held[0]();
  await until(({ loadingSpinner }) => !loadingSpinner);
  expect(held).toHaveLength(2);
  hold.mockRestore();
  held[1]();
  await until(({ defaultDept }) => defaultDept === last);
  await join(DIVERS, 'none');
  await move(own);
  await until(({ defaultDept, loadingSpinner }) => defaultDept === own && !loadingSpinner);
});

test('whoever loses the workspace goes on with what has nothing to do with it, and reads in one notice what else is lost', async () => {
  const [settings, creation] = [ROUTES.settings, routeTo(ROUTES.createGroup, ['incident'])];
  for (const [route, then] of [
    [settings, settings],
    [creation, creation],
    [routeTo(ROUTES.editRoster, [DIVERS]), ROUTES.groups],
  ]) {
    for (const set of [DIVERS, CHARLIE]) await join(set, 'member');
    await until((state) => DIVERS in myGroups(state) && CHARLIE in myGroups(state));
    dispatch(toggleActiveGroup(DIVERS));
    dispatch(setRoute(route));
    // Both at once, however slow the server is.
    for (const setJid of [DIVERS, CHARLIE])
      void dispatch(updateAffiliations({ setJid, affiliations: [{ jid: ALICE, affiliation: 'none' }] }));
    for (const set of [DIVERS, CHARLIE]) await join(set, 'none');
    await until(() => notices().includes('You have been removed from Dive Team, Charlie Team'));
    expect(getState()).toMatchObject({ activeGroups: [ALICE], route: then });
    clearNotices();
  }
  await join(CHARLIE, 'member');
  await until((state) => CHARLIE in myGroups(state));
});

test('whoever leaves a set hears no more of what was new in it', async () => {
  const marks = () => [getState().newGroups, getState().newMessages, getState().newFiles].map((marked) => DIVERS in marked);
  await join(DIVERS, 'member');
  await until(({ newGroups }) => DIVERS in newGroups);
  dispatch(trackNewMessage(DIVERS));
  dispatch(trackContainer(DIVERS));
  expect(marks()).toEqual([true, true, true]);
  await join(DIVERS, 'none');
  await until((state) => !(DIVERS in myGroups(state)));
  expect(marks()).toEqual([false, false, false]);
});

test('what a set of mine lends to one that I leave stays lent, and what I knew as its leader goes', async () => {
  await dispatch(fetchGroupData({ [ALPHA]: true }));
  await join(DIVERS, 'manager');
  await until(() => may(DIVERS, 'group', 'groups.manage_group'));
  await server.control('invite', { user: 'carol', set: DIVERS });
  await until(({ invites }) => invites[DIVERS]?.['carol@localhost']);
  const lent = await until(({ objects }) =>
    objects.values().find(({ nodes = [] }) => nodes.length > 1 && nodes.some(({ owner }) => owner === DIVERS)),
  );
  await join(ALPHA, 'none');
  await join(DIVERS, 'member');
  await until((state) => !(ALPHA in myGroups(state)) && !may(DIVERS, 'group', 'groups.manage_group'));
  const { jid, shared_with, shared_by_info } = lent;
  expect(getState().objects.get(jid)).toMatchObject({ shared_with, shared_by_info });
  dispatch(receiveInvites([{ invitee: 'dave@localhost', status: 'pending', targetId: DIVERS, targetName: 'Dive Team' }]));
  expect(getState().invites[DIVERS]).toEqual({});
  await join(DIVERS, 'none');
  await join(ALPHA, 'manager');
  await until(() => Object.keys(filesOf(ALPHA)).length > 0);
});

test('what a set shares with another one of mine stays there when I leave, but not my rights as its leader', async () => {
  const drill = 'i3@incident.localhost';
  await dispatch(fetchGroupData({ [ALPHA]: true }));
  const mayErase = () => {
    const plan = Object.values(filesOf(ALPHA)).find(({ name }) => name === 'Shift plan.pdf');
    return plan && 'objects.hard_delete_object' in plan.permissions!;
  };
  expect(mayErase()).toBe(false);
  await join(drill, 'manager-assistant');
  await until(mayErase);
  await join(drill, 'none');
  await until(() => mayErase() === false);
});

test('who comes back to an incident speaks there with their group again', async () => {
  const [flood, boats] = ['i2@incident.localhost', 'g10@group.localhost'];
  for (const affiliation of ['member', 'none', 'member']) {
    await join(flood, affiliation);
    await until((state) => flood in myGroups(state) === (affiliation === 'member'));
  }
  expect(getState().groupFilters[flood]).toEqual([flood, boats]);
  await join(flood, 'none');
  await until((state) => !(flood in myGroups(state)));
});

const push = (affiliation: string) => dispatch(updateAffiliations({ setJid: DIVERS, affiliations: [{ jid: ALICE, affiliation }] }));

test('who is removed while the answer about the joining is on its way stays outside', async () => {
  const joining = push('member');
  await push('none');
  await joining;
  expect(myGroups(getState())).not.toHaveProperty([DIVERS]);
  expect(membersOf(DIVERS)).not.toContain(ALICE);
});

test.each([
  ['lost', 503, 'You have been added to Dive Team'],
  ['refused', 403, 'You were unable to join Dive Team'],
])('who has been put into a group has it although one answer was lost, and is told of a refusal: %s', async (_, status, told) => {
  clearNotices();
  await server.control('spoil', { path: '/api/requestItems', status });
  await push('member');
  expect(DIVERS in myGroups(getState())).toBe(status === 503);
  expect(notices()).toContain(told);
  await push('none');
});

test('who hears of a joining twice before the answer is in has joined all the same', async () => {
  const joining = push('member');
  dispatch(updateGroups({ [DIVERS]: { myAffiliation: 'member' } }));
  await push('member');
  await joining;
  expect(myGroups(getState())).toHaveProperty([DIVERS]);
  await push('none');
});

test('an invitation shows, follows its group to a new name, and lets me in and out again, though the answers are lost', async () => {
  await server.control('invite', { user: 'alice', set: DIVERS });
  expect(await until(() => myInvites(getState())[DIVERS])).toMatchObject({ name: 'Dive Team', status: 'pending' });
  const bob = await server.signIn('bob');
  await bob.post('/api/groups/profile/set', { jid: DIVERS, data: JSON.stringify({ name: 'Dive Rescue' }) });
  await until(() => myInvites(getState())[DIVERS].name === 'Dive Rescue');
  await server.control('spoil', { path: '/api/groups/invite/accept', isLost: true });
  await GroupApi.updateInviteRequest('group', DIVERS, 'accept');
  await until(() => DIVERS in myGroups(getState()) && !(DIVERS in myInvites(getState())));
  await server.control('spoil', { path: '/api/groups/leave', isLost: true });
  await GroupApi.leaveInvitedSet('group', DIVERS);
  await until(() => !(DIVERS in myGroups(getState())));
});
