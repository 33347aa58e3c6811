/*
 * Runs `applyTo` against the app's store with both server requests mocked. Each row sets the
 * server's answer and whether the screen is still open, then names the expected toast and the
 * names handed to `show`.
 */
import { TeamListApi } from '../data/teamLists/requests';
import { setTeamList } from '../data/teamLists/slice';
import { RequestError } from '../net/request';
import { toasts } from '../platform/overlays';
import { AppStore } from '../root/store';
import { applyTo } from './applyTeamList';

const list = { jid: 'l@h', name: 'Night' };
const DONE = 'Team list "Night" was sucessfully applied!';

test.each([
  ['it is told', true, {}, DONE, undefined],
  ['those who may not join are shown', true, { not_permitted_users: ['ann@h', 'x@h'] }, DONE, 'Ann, x@h'],
  ['also to whoever has left', false, { not_permitted_users: ['ann@h'] }, 'Following users were not added to "g@h": Ann', undefined],
  ['a failure says why', false, new RequestError('', { status: 400, reason: 'Not now' }), 'Failed to apply team list.\nNot now', undefined],
])('a team list comes into a set: %s', async (_, isOpen, answer, told, shown) => {
  // Only ann@h has an alias here, so x@h is shown by its address: "Ann, x@h".
  AppStore.dispatch(setTeamList(list.jid, { data: [{ jid: 'ann@h', alias: 'Ann' }] }));
  // Fetching the list fails in every row, so the names must come from what the store already
  // holds.
  jest.spyOn(TeamListApi, 'getTeamList').mockRejectedValue(new Error('gone'));
  const apply = jest.spyOn(TeamListApi, 'applyTeamList');
  if (answer instanceof Error) apply.mockRejectedValue(answer);
  else apply.mockResolvedValue(answer);
  const show = jest.fn();
  await AppStore.dispatch(applyTo('g@h', list, { isOpen: () => isOpen, show }));
  // The newest toast counts: for a closed screen the success message comes first and the refused
  // names after it.
  expect(toasts.entries().at(-1)?.value).toBe(told);
  // Undefined here means that `show` was not called.
  expect(show.mock.calls[0]?.[0].users).toBe(shown);
});
