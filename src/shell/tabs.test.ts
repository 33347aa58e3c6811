/*
 * Runs every case over all of `TABS` and compares the whole list of matches, so a tab that is
 * marked by mistake fails a case just as a missing one does. Expected names have to follow the
 * order of `TABS`, which the filter keeps.
 */
import { AppStore } from '../root/store';
import type { State } from '../store/access';
import { isHighlighted, isSelected, TABS } from './tabs';

test.each([
  ['/command/files/12', '/command/maps', ['files']],
  ['/command/roster/7@group.quelm.test', '/command/maps', ['groups']],
  ['/command/imageWhiteBoard', '/command/maps', ['maps']],
  ['/command/TeamList/Night/7@group.quelm.test', '/command/text', ['text']],
  ['/command/imageWhiteBoard', '/command/imageWhiteBoard', []],
])('%s after %s selects %j', (route, previousRoute, selected) => {
  // In the last case the image is its own previous route. No tab can be traced from that, so none
  // is selected.
  const found = TABS.filter((tab) => isSelected({ route, previousRoute }, tab.route));
  expect(found.map((tab) => tab.route)).toEqual(selected.map((name) => `/command/${name}`));
});

const [here, team, other] = ['1@group.quelm.test', '2@group.quelm.test', '3@group.quelm.test'];

// The empty list in the second case is deliberate input: a group's key in `newFiles` is enough to
// mark the tab.
test.each<[string, Partial<State>, string[]]>([
  ['nothing', {}, []],
  ['a file here', { newFiles: { [here]: [] } }, ['files']],
  ['a file elsewhere', { newFiles: { [other]: ['1'] } }, ['groups']],
  ['files here and elsewhere', { newFiles: { [here]: ['1'], [other]: ['2'] } }, ['files']],
  ['a message here', { newMessages: { [here]: true } }, ['groups', 'text']],
  ['a message of a group that is shown together with it', { newMessages: { [team]: true } }, ['text']],
  ['the same while the chat is open', { newMessages: { [team]: true }, route: '/command/text' }, []],
  ['a message elsewhere', { newMessages: { [other]: true } }, ['groups']],
  ['a new group', { newGroups: { [other]: true } }, ['groups']],
])('%s marks its tabs', (_, marks, marked) => {
  // Group 1 is active and its filter adds group 2, so a message in 2 counts as near and one in 3
  // as elsewhere. `marks` comes last because a case may replace the route, too.
  const state = { ...AppStore.getState(), route: '/command/maps', activeGroups: [here], groupFilters: { [here]: [team] }, ...marks };
  const found = TABS.filter((tab) => isHighlighted(state, tab.route));
  expect(found.map((tab) => tab.route)).toEqual(marked.map((name) => `/command/${name}`));
});
