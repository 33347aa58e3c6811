/*
 * Runs `fetchOlderMessages` through the real store against a test server, with one log-in for all
 * tests. `requestItems` is spied on to look at a query, cut an answer or let it fail. The tests
 * share the store and its active group, so their order counts: the second moves to a new group and
 * has to come back to ALPHA for the third.
 */
import { signInApp } from '../../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../../scripts/testing/server';
import { AppStore } from '../../root/store';
import { toggleActiveGroup } from '../sets/actions';
import { updateGroupFilters } from '../sets/workspace';
import * as items from '../sets/itemQuery';
import { GroupApi } from '../sets/requests';
import { addChatMessages } from './actions';
import { fetchOlderMessages } from './history';
import { filteredChat, isChatRead } from './selectors';
import { clearChatMessages } from './slices';

const { dispatch, getState } = AppStore;
const ALPHA = 'g1@group.localhost';

let server: TestServer;
beforeAll(async () => {
  server = await startServer();
  const { me, id } = await signInApp(server, 'alice');
  dispatch(toggleActiveGroup(ALPHA));
  await dispatch(updateGroupFilters(ALPHA, [ALPHA, me]));
  // The id starts with a digit but is not made of digits alone, so `oldestOf` passes over it and
  // it never becomes the `seq` of a query.
  const waiting = { id: '0a-waits', type: 'text' as const, to: ALPHA, from: id, body: 'Not sent yet', delay: '2030-01-01T00:00:00Z' };
  dispatch(addChatMessages(ALPHA, [{ ...waiting, pending: true }]));
});
afterAll(() => server.stop());

test('each pull brings the messages before the oldest one, and one conversation that is missing costs the others nothing', async () => {
  const ask = jest.spyOn(items, 'requestItems');
  const sent = () => Object.values(getState().chat[ALPHA]).filter(({ pending }) => !pending);
  const before = sent();
  await dispatch(fetchOlderMessages());
  const [[first]] = ask.mock.calls;
  expect(Object.keys(first)).toContain('me');
  // Ten means that at most three conversations were asked for; with a fourth the page would shrink
  // to five.
  expect(sent()).toHaveLength(before.length + 10);

  ask.mockImplementationOnce(async (query) => {
    const reply = await jest.requireActual<typeof items>('../sets/itemQuery').requestItems(query);
    delete reply.query!.me;
    return reply;
  });
  await dispatch(fetchOlderMessages());
  // The chat is keyed by id, so a second page that overlapped the first would add fewer than ten.
  expect(sent()).toHaveLength(before.length + 20);
  const ids = sent().map(({ id }) => Number(id));
  expect(new Set(ids).size).toBe(ids.length);

  ask.mockRejectedValueOnce(new Error('No connection'));
  await expect(dispatch(fetchOlderMessages())).rejects.toThrow('No connection');
  expect(sent()).toHaveLength(before.length + 20);
});

test('that nobody has written in a group is known once the server has answered', async () => {
  const { jid } = (await GroupApi.createGroup(getState().defaultDept, 'Night Watch')).result!;
  dispatch(toggleActiveGroup(jid));
  dispatch(updateGroupFilters(jid, [jid]));
  jest.spyOn(items, 'requestItems').mockRejectedValueOnce(new Error('No connection'));
  await expect(dispatch(fetchOlderMessages())).rejects.toThrow('No connection');
  // The failed request threw before anything was dispatched, so the group still has no entry in
  // `state.chat`.
  expect(isChatRead(getState())).toBe(false);
  // An empty page is dispatched too when there is no entry yet, and that entry is what
  // `isChatRead` looks for.
  await dispatch(fetchOlderMessages());
  expect([isChatRead(getState()), filteredChat(getState())]).toEqual([true, []]);
  dispatch(toggleActiveGroup(ALPHA));
});

test('a page that comes after the messages behind it have been cleared is not left standing alone', async () => {
  // The thunk runs up to its request before it returns, so it has picked its oldest message before
  // the next line clears the chat.
  const page = dispatch(fetchOlderMessages());
  dispatch(clearChatMessages(ALPHA));
  await page;
  expect(Object.keys(getState().chat[ALPHA] ?? {})).toEqual(['0a-waits']);
});
