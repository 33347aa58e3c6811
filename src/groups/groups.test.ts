/*
 * Runs the requests and thunks for groups and incidents against a test server, with alice signed
 * in. The tests share one server, one session and one store, so what a test leaves behind is there
 * for the next, and their order matters. server.control changes the server's data or spoils a
 * path, so that its answers come late, are refused or get lost. Since the store may learn of a
 * change apart from the reply, until waits for it.
 */
import { signInApp, until } from '../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { readDate } from '../core/dates';
import { copyGroup } from '../data/sets/copyGroup';
import { requestItems } from '../data/sets/itemQuery';
import { daysBetween } from '../data/sets/lifecycle';
import { extendInactivity } from '../data/sets/lifecycleRequests';
import { GroupApi, requestSet } from '../data/sets/requests';
import { incidentClone, updateAffiliatesAndWait } from '../data/sets/serverTasks';
import type { SetRecord } from '../data/sets/types';
import { attempt } from '../data/transfers/failure';
import { hideModal } from '../data/view/slices';
import { AppStore } from '../root/store';
import { showJoinDialog } from './joining';
import { displayGroupManagement } from './manageMenu';
import type { Host } from './menu';
import { changeMyPlace } from './myPlace';

const { dispatch, getState } = AppStore;
const [ALPHA, BRAVO, DELTA, PUMPS, HARBOUR_FIRE] = [
  'g1@group.localhost',
  'g2@group.localhost',
  'g6@group.localhost',
  'g8@group.localhost',
  'i1@incident.localhost',
];

let server: TestServer;

beforeAll(async () => {
  server = await startServer();
  await (await signInApp(server, 'alice')).connect();
});
// If the server has not started, there is nothing to stop, and the first error stays the one that
// is reported.
afterAll(() => server?.stop());

test('the deadline of an unused group moves as long as the server lets it', async () => {
  const extend = () => dispatch(extendInactivity({ id: DELTA, type: 'group' }));
  // Errors, loading flags and events are stored under type and jid, the status under the jid
  // alone.
  const key = `group:${DELTA}`;
  const { status } = getState().lifecycle;
  expect(status.byGroupId[DELTA]).toMatchObject({ state: 'inactive', days_remaining_to_delete: 3 });

  await extend();
  // 3 days become 17, and the last extension is used up.
  expect(getState().lifecycle.status.byGroupId[DELTA]).toMatchObject({
    state: 'inactive',
    days_remaining_to_delete: 17,
    extensions_remaining: 0,
  });
  const events = await until(({ lifecycle }) => lifecycle.events.byEntityKey[key]);
  expect(events[0]).toMatchObject({ event_type: 'inactive_extended', actor_username: 'alice' });

  // The second attempt is refused. The reason lands in the store, the deadline stays at 17, and
  // loading must be false again, or the panel would keep its veil.
  await extend();
  const { byGroupId, errors, loading } = getState().lifecycle.status;
  expect(errors[key]).toBe('The deadline of Delta Team cannot be moved again');
  expect([byGroupId[DELTA].days_remaining_to_delete, loading[key]]).toEqual([17, false]);
});

test('a group that somebody uses while its deadline moves has none any more', async () => {
  // A function, since each call has to read the store anew.
  const status = () => getState().lifecycle.status.byGroupId[DELTA];
  // The test above has left no extensions, so the group first needs new ones.
  await server.control('neglect', { set: DELTA });
  await until(() => status().extensions_remaining === 2);
  // The delay leaves time for the other change to arrive while the extension is still under way.
  await server.control('spoil', { path: '/api/lifecycle/extend', delay: 500 });
  const extended = dispatch(extendInactivity({ id: DELTA, type: 'group' }));
  await until(() => status().extensions_remaining === 1);
  const used = { state: 'active', days_remaining_to_delete: null, extensions_remaining: 1 };
  // Takes the place of somebody else using the group: it is active and has no deadline.
  dispatch({ type: 'UPDATE_GROUPS', groups: { [DELTA]: { lifecycleStatus: used } } });
  await extended;
  // The late answer must not bring the deadline back, so the whole status is compared.
  expect(status()).toEqual(used);
});

test('a list of groups that comes late does not open again what somebody has closed', async () => {
  // Not awaited here, so that the modal is closed while the list is still on its way. False at the
  // end means that no modal is open.
  const listed = dispatch(showJoinDialog());
  dispatch(hideModal());
  await listed;
  expect(getState().modalMetadata).toBe(false);
});

// Calendar days count, not spans of 24 hours: from half past eleven at night to ten past midnight
// two nights on is 2, and twenty minutes back over midnight is -1. The first two rows cross nights
// in which European clocks change, where dividing milliseconds may go wrong. What can't be read as
// a date gives null, not 0.
test.each([
  ['2025-03-29T23:30:00', '2025-03-31T00:10:00', 2],
  ['2025-10-26T00:30:00', '2025-10-27T00:10:00', 1],
  ['2025-06-01T12:00:00', '2025-06-01', 0],
  ['2025-06-02T00:10:00', '2025-06-01T23:50:00', -1],
  ['2025-06-01T12:00:00', 'soon', null],
  ['2025-06-01T12:00:00', undefined, null],
])('from %s to %s', (from, until, days) => expect(daysBetween(new Date(from), readDate(until))).toBe(days));

test('a roster is changed at once or as a task of the server, with the same result', async () => {
  // Tasks of the server take no time here, so that the second way does not slow the test.
  await server.control('taskTime', { milliseconds: 0 });
  const place = (affiliation: string, isAsync: boolean) =>
    updateAffiliatesAndWait('group', { jid: ALPHA, members: ['carol@localhost'], affiliation }, true, isAsync);
  // The two ways set different affiliations. With the same one, the second wait would already be
  // met by the result of the first.
  expect(await place('manager-assistant', false)).toMatchObject({ success: true, not_permitted_users: [] });
  const carol = () => getState().affiliations[ALPHA]?.find(({ member }) => member === 'carol@localhost')?.affiliation;
  await until(() => carol() === 'manager-assistant');
  expect(await place('member', true)).toMatchObject({ success: true, not_permitted_users: [] });
  await until(() => carol() === 'member');

  // Nobody but its manager and the assistants may do so.
  const change = { jid: BRAVO, members: ['carol@localhost'], affiliation: 'member' };
  // A refused roster change resolves with success false, directly and as a task. It does not
  // reject as the calls in the next test do.
  const refusal = { success: false, reason: 'You may not change the roster of Bravo Team' };
  for (const isAsync of [false, true]) expect(await updateAffiliatesAndWait('group', change, true, isAsync)).toMatchObject(refusal);
});

test('a refusal is a failure with its reason, whatever its status', async () => {
  await expect(GroupApi.leaveInvitedSet('group', ALPHA)).rejects.toMatchObject({ reason: 'Alpha Team needs a manager' });
  // This response has the status 200, so the refusal stands in the body alone. The mock serves one
  // fetch, and later ones reach the server again.
  jest.spyOn(globalThis, 'fetch').mockResolvedValueOnce(new Response('{"success":false,"reason":"No credit"}'));
  await expect(GroupApi.sendSmsAlert({ msg: 'Help', recipients: [ALPHA], status_requested: false })).rejects.toMatchObject({
    reason: 'No credit',
  });
});

test('a group that is deleted again after a lost answer is gone, though the server refuses the second time', async () => {
  const { result } = await GroupApi.createGroup(getState().defaultDept, 'Night watch');
  await GroupApi.deactivate('group', result!.jid, false);
  // The second call has to resolve: a rejection would fail the test here.
  await GroupApi.deactivate('group', result!.jid, false);
  // The counterpart: a refusal for another reason still rejects. It also keeps ALPHA alive, which
  // later tests need.
  const refusal = { path: '/api/groups/deactivate', status: 403, reason: 'Not yours' };
  await server.control('spoil', refusal);
  await expect(GroupApi.deactivate('group', ALPHA, false)).rejects.toMatchObject({ reason: refusal.reason });
});

test('an incident is copied while the user goes on, and a failed attempt can be repeated', async () => {
  // Pairs of set and status, so that a second entry for the same set would show.
  const entries = () => Object.values(getState().tasks).map(({ targetId, status }) => [targetId, status]);
  await server.control('spoil', { path: '/api/incidents/clone_incident', status: 400 });
  await incidentClone(HARBOUR_FIRE, dispatch);
  // The failed attempt leaves one entry with status 1. The repetition takes it over with status 2
  // and adds none.
  expect(entries()).toEqual([[HARBOUR_FIRE, 1]]);
  await incidentClone(HARBOUR_FIRE, dispatch);
  expect(entries()).toEqual([[HARBOUR_FIRE, 2]]);
  // The entry goes when the work is done, and the copy comes to the store by itself, so both are
  // waited for. The test has a longer limit of 10 seconds for this.
  await until(({ tasks }) => Object.keys(tasks).length === 0);
  await until(({ incidents }) => Object.values(incidents).some(({ name }) => name === 'Harbour Fire (copy)'));
}, 10_000);

test('a group is copied into an incident once, also when it is chosen again because nobody has answered', async () => {
  const { groups, incidents } = getState();
  const copy = () => dispatch(attempt(() => dispatch(copyGroup(incidents[HARBOUR_FIRE], groups[ALPHA]))));
  // The copy request gets no answer, and the requests for items fail five times after that, so the
  // app can't find out at first whether the copy exists.
  await server.control('spoil', { path: '/api/incidents/add_group_copy', isLost: true });
  await server.control('spoil', { path: '/api/requestItems', status: 503, times: 5 });
  // copy is itself the condition, so it is chosen again until it succeeds.
  await until(copy);
  // Counts what the server holds and not what the store believes.
  const copies = async () => {
    const reply = await requestItems({ [getState().defaultDept]: { groups: 1 } });
    return Object.values(reply.groups!).filter(({ name, incident }) => name === 'Alpha Team' && incident === HARBOUR_FIRE).length;
  };
  expect(await copies()).toBe(1);
  // Once a copy has succeeded, choosing it again is a new wish and makes a second one.
  await copy();
  expect(await copies()).toBe(2);
});

test('a group of an incident of mine stays with it, wherever its menu is opened', () => {
  const entriesOf = (jid: string) => {
    // The menu is read from the modal that it opens. No entry is chosen, so an empty host will do.
    displayGroupManagement(getState().groups[jid], {} as Host);
    const { options } = getState().modalMetadata as { options: (false | { text: string })[] };
    // Entries that are not offered may stand in the list as false, and are passed over.
    return options.flatMap((option) => (option && /^(Leave|Delete|Archive)/.test(option.text) ? option.text : []));
  };
  // PUMPS belongs to an incident and offers none of the three, while ALPHA stands alone and can be
  // deleted or archived.
  expect([entriesOf(PUMPS), entriesOf(ALPHA)]).toEqual([[], ['Delete Group', 'Archive Group']]);
});

test('whoever has left a group is not told that it has failed because the answer was lost', async () => {
  await server.control('spoil', { path: '/api/groups/useraffil/set_multi', isLost: true });
  // The answer is lost, yet this must not reject. jid and type are the fields given, hence the
  // cast.
  await changeMyPlace({ jid: BRAVO, type: 'group' } as SetRecord, [{ members: ['alice@localhost'], affiliation: 'none' }], true);
  // Asks the server, which shows that the request had taken effect although its answer was lost.
  expect((await requestSet(BRAVO))?.myAffiliation).toBe('none');
});
