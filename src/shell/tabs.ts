/*
 * Lists the tabs and works out from the store's state which of them are selected or carry news.
 * The predicates take the state as an argument and change nothing, so components can use them as
 * selectors. `prefetch` is the one function here that reads the current state itself and
 * dispatches.
 */
import { shownConversations } from '../data/news/conversations';
import { loadShownData } from '../data/view/shownData';
import { isAt, ROUTES } from '../data/view/route';
import type { IconFactory } from '../icons/svg';
import { TabIcons } from '../icons/tabs';
import { dispatch, state, type State } from '../store/access';

export type Tab = { route: string; label: string; icon: IconFactory };

export const TABS: Tab[] = [
  { route: ROUTES.groups, label: 'common:labels:groupsIncidents', icon: TabIcons.groupIcon },
  { route: ROUTES.chat, label: 'common:labels:messages', icon: TabIcons.textIcon },
  { route: ROUTES.maps, label: 'common:tooltips:map', icon: TabIcons.mapIcon },
  { route: ROUTES.files, label: 'common:labels:files', icon: TabIcons.filesIcon },
  { route: ROUTES.archive, label: 'common:labels:archive', icon: TabIcons.resourceIcon },
];

/** The tab from which a team list or an image was opened stays selected. */
export const isSelected = ({ route, previousRoute }: Pick<State, 'route' | 'previousRoute'>, tab: string) =>
  isAt(route, tab) ||
  (tab === ROUTES.groups && isAt(route, ROUTES.roster)) ||
  ((isAt(route, ROUTES.teamList) || isAt(route, ROUTES.imageWhiteboard)) && isAt(previousRoute, tab));

/** Something new waits behind the tab. */
export const isHighlighted = (current: State, tab: string) => {
  const { newFiles, newMessages, newGroups, route } = current;
  const active = current.activeGroups[0];
  const isAny = (marks: object) => Object.keys(marks).length > 0;

  // The key alone counts, so an entry with an empty list marks the tab as well.
  if (tab === ROUTES.files) return active in newFiles;
  if (tab === ROUTES.chat) {
    // The active group is added by hand to the conversations shown with it. While the chat itself
    // is open, nothing marks its tab.
    return route !== ROUTES.chat && [active, ...shownConversations(current)].some((jid) => jid in newMessages);
  }
  if (tab !== ROUTES.groups) return false;
  // New files in the active group belong to the files tab and take precedence: with files in
  // groups 1 and 3 and group 1 active, the files do not mark this tab.
  if (isAny(newGroups) || (isAny(newFiles) && !(active in newFiles))) return true;
  // Unlike for the chat tab, the active group is not added here, so one message in it can mark
  // both tabs.
  return Object.keys(newMessages).some((jid) => !shownConversations(current).includes(jid));
};

/** Begins to load what the tab shows while the finger is still on it. */
export const prefetch = (tab: string) => {
  // Compares the exact route: from a page below the tab, such as `/command/files/12`, the list is
  // still loaded.
  if (state().route !== tab) dispatch(loadShownData(tab));
};
