import type { State } from '../../store/access';
import { createSelector } from '../../store/createSelector';
import { myDepts } from '../sets/selectors';
import type { SetMap, SetRecord } from '../sets/types';
import { activeGroupBroadcast, activeGroupFilters } from '../sets/workspaceSelectors';

/** The incidents of which only groups are mine. What is written to them reaches me, too. */
export const incidentsAbove = (mine: Record<string, { incident?: string }>) => [
  ...new Set(Object.values(mine).flatMap(({ incident }) => (incident && !(incident in mine) ? incident : []))),
];

/** Whether departments have conversations of their own. */
export const hasBroadcasts = ({ capabilities }: Pick<State, 'capabilities'>) => capabilities.Chat?.Broadcasts?.Agency === true;

/** What is written to a department of mine stands in every chat: no row of the groups tab leads to it. */
const departments = createSelector([hasBroadcasts, (state) => state.defaultDept, myDepts], (isHeard, own, mine) =>
  isHeard ? [own, ...Object.keys(mine)] : [own],
);

/** The conversations that stand together in the chat of the active workspace. */
export const shownConversations = createSelector([activeGroupFilters, activeGroupBroadcast, departments], (filter, broadcast, depts) => [
  ...new Set([...filter, ...broadcast, ...depts]),
]);

/** Those of them in which something is unread. */
export const unreadHere = createSelector([shownConversations, (state: State) => state.newMessages], (shown, news) =>
  shown.filter((jid) => jid in news),
);

/** Whether the row of one of my sets tells of unread messages: its own, and those to an incident that has no row. */
export const hasUnread = ({ newMessages }: Pick<State, 'newMessages'>, { jid, incident = '' }: SetRecord, mine: SetMap) =>
  jid in newMessages || (incident in newMessages && !(incident in mine));
