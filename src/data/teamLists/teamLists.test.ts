/*
 * Runs the team list code against a test server, with the app's own store and alice signed in. The
 * set-up loads one group and picks a list by its name; the tests then share that list and the
 * store. Some spies let requests through and merely record them, others replace the answer so that
 * the list on the server stays as it is. Where a test changes the list for real, it fetches it
 * again before asking about people, because TeamListManager answers from the store.
 */
import { signInApp } from '../../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../../scripts/testing/server';
import { AppStore } from '../../root/store';
import { CAPABILITIES, setCapabilities } from '../account/capabilities';
import { fetchGroupData } from '../sets/loading';
import { fetchTeamList, getTeamList } from './fetching';
import { TeamListManager } from './manager';
import { applyTeamListAndWait, TeamListApi } from './requests';

const { dispatch, getState } = AppStore;
const [ALPHA, TEN] = ['g1@group.localhost', 'g5@group.localhost'];
const READ = '/api/objects/team_list';

let server: TestServer;
let list: string;

/**
 * Replaces one flag and keeps the other capabilities. Tests switch it off, so it is switched on
 * again before each one.
 */
const support = (TeamListAffiliations: boolean) =>
  dispatch(setCapabilities({ ...CAPABILITIES, Groups: { ...CAPABILITIES.Groups, TeamListAffiliations } }));

beforeAll(async () => {
  server = await startServer();
  await signInApp(server, 'alice');
  // The list is looked up among the objects in the store, so the group has to be loaded before.
  await dispatch(fetchGroupData({ [ALPHA]: true }));
  list = getState()
    .objects.values()
    .find(({ name }) => name === 'Night/Day?')!.jid;
});
afterAll(() => server?.stop());
beforeEach(() => support(true));

const people = () => getState().teamLists[list]?.data?.map(({ username }) => username);

test('an unchanged list is asked for once, where the server tells of changes', async () => {
  // Without a mocked answer the spy passes the call on and just counts it.
  const requests = jest.spyOn(TeamListApi, 'getTeamList');
  await dispatch(getTeamList(list));
  await dispatch(getTeamList(list));
  expect(requests).toHaveBeenCalledTimes(1);
  // With the flag off, the same call has to ask the server again, which makes the count go from 1
  // to 2.
  support(false);
  await dispatch(getTeamList(list));
  expect(requests).toHaveBeenCalledTimes(2);
  requests.mockRestore();
});

test('of two fetches the newer one counts, for both who wait and also when it fails', async () => {
  const before = people();
  await server.control('spoil', { path: READ, delay: 300 });
  // Started first and not awaited, so that the second fetch overtakes it. After both have settled
  // the stamp has to be that of the second.
  const slow = dispatch(fetchTeamList(list, 'slow'));
  await dispatch(fetchTeamList(list, 'quick'));
  await slow;
  expect(getState().teamLists[list].modified).toBe('quick');

  // A real answer is requested before the spy is set, so the earlier fetch gets good data while
  // the later one fails. Even so both must reject, and the store keeps the stamp and the people
  // from before.
  const reply = TeamListApi.getTeamList(list);
  const requests = jest.spyOn(TeamListApi, 'getTeamList').mockReturnValueOnce(reply);
  const earlier = dispatch(fetchTeamList(list, 'earlier'));
  // Prepared answers are used up in the order of the calls: the good one goes to 'earlier', the
  // rejection to 'later'.
  requests.mockRejectedValueOnce(new Error('gone'));
  const outcomes = await Promise.allSettled([earlier, dispatch(fetchTeamList(list, 'later'))]);
  expect(outcomes.map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  expect(getState().teamLists[list].modified).toBe('quick');
  expect(people()).toEqual(before);
  requests.mockRestore();
});

/**
 * Ann has no affiliation and cat has 'member': two spellings of the same thing, which a save must
 * not take for a change.
 */
const stored = { ann: {}, ben: { affiliation: 'none' }, cat: { affiliation: 'member' } };

// The last column is the update expected, undefined where no request may go out. In the third row
// ben goes from 'none' to nothing, which is sent as 'member', while ann's explicit 'member'
// changes nothing. In the last row the changes to ann and ben are dropped and only the removal of
// cat remains.
test.each([
  ['nothing', true, stored, undefined],
  ['somebody new and somebody gone', true, { ann: {}, cat: {}, dan: {} }, { add: ['dan'], delete: ['ben'] }],
  [
    'what people become',
    true,
    { ...stored, ann: { affiliation: 'member' }, ben: {}, dan: { affiliation: 'none' } },
    { add: ['dan'], delete: [], affiliations: { ben: 'member', dan: 'none' } },
  ],
  ['no affiliations that the server does not know', false, { ann: { affiliation: 'none' }, ben: {} }, { add: [], delete: ['cat'] }],
])('a save sends %s', async (_, hasAffiliations, edited, sent) => {
  support(hasAffiliations);
  // The request is replaced, so these saves do not alter the list that later tests use.
  const update = jest.spyOn(TeamListApi, 'updateTeamList').mockResolvedValue({});
  expect(await TeamListManager.saveMembers(list, edited, stored)).toBe(!!sent);
  expect(update.mock.calls).toEqual(sent ? [[list, sent]] : []);
  update.mockRestore();
});

test('people are added, promoted and removed by any of their names, and only where that changes something', async () => {
  await dispatch(fetchTeamList(list));
  const update = jest.spyOn(TeamListApi, 'updateTeamList');
  const grace = 'grace@localhost';
  // Three of the four names are grace and become one entry; dave is on the list already and is
  // left out.
  expect(await TeamListManager.addMembersById(list, [`${grace}/hh.1`, 'dave@localhost', grace, `${grace}/cc.2`])).toBe(true);
  expect(update).toHaveBeenLastCalledWith(list, { add: [grace], affiliations: { [grace]: 'member' } });
  await dispatch(fetchTeamList(list));
  // Grace became a plain member by being added, so there is nothing to send and the result is
  // false.
  expect(await TeamListManager.promoteToMember(list, `${grace}/hh.1`)).toBe(false);
  expect(TeamListManager.canPromoteToManagerAssistant(list, grace)).toBe(true);
  await TeamListManager.promoteToManagerAssistant(list, grace);
  await dispatch(fetchTeamList(list));
  expect(TeamListManager.getMemberAffiliation(list, grace)).toBe('manager-assistant');
  await TeamListManager.removeMembersById(list, [`${grace}/hh.1`]);
  await dispatch(fetchTeamList(list));
  expect(TeamListManager.getMemberAffiliation(list, grace)).toBeUndefined();
  // Somebody who is not on the list has no affiliation to start from, so no change is offered.
  expect(TeamListManager.canDemoteToMember(list, grace)).toBe(false);
  await expect(TeamListManager.setAffiliation(list, [grace], 'deleted')).rejects.toThrow('Invalid team list affiliation.');
  update.mockRestore();
});

test.each([false, true])('a list comes into a set, and a refusal is no success (asynchronous: %s)', async (isAsync) => {
  await server.control('taskTime', { milliseconds: 0 });
  const path = isAsync ? '/api/objects/team_list/apply_async' : '/api/objects/team_list/apply';
  // The refusal comes with status 200, so it shows in the body alone. It is used up by one
  // request: the second call below goes through.
  await server.control('spoil', { path, status: 200, reason: 'Not now' });
  await expect(applyTeamListAndWait(list, TEN, isAsync)).rejects.toMatchObject({ reason: 'Not now' });
  const { not_permitted_users: refused } = await applyTeamListAndWait(list, TEN, isAsync);
  expect(refused).toEqual(['henry@localhost', 'nils@localhost']);
});

test('an answer that promises a task without naming it is a failure', async () => {
  // The answer reports success but has no task_id, so applyTeamListAndWait has to throw before it
  // waits for a task.
  const apply = jest.spyOn(TeamListApi, 'applyTeamList').mockResolvedValue({ success: true });
  await expect(applyTeamListAndWait(list, TEN, true)).rejects.toThrow();
  apply.mockRestore();
});
