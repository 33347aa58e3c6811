import { weakMapMemoize } from 'reselect';
import { bareJid } from '../../core/jid';
import type { State } from '../../store/access';
import { createSelector } from '../../store/createSelector';
import { shownConversations } from '../news/conversations';
import { isNewSince, type Reading } from '../news/messages';
import { activeGroupBroadcast, activeGroupFilters, oldestSetDate } from '../sets/workspaceSelectors';
import type { StoredMessage } from './slices';

export type ShownMessage = StoredMessage & { hidden?: true };

/** Whether the server has told what there is to read in the sets shown together. */
export const isChatRead = (state: State) =>
  [...activeGroupFilters(state), ...activeGroupBroadcast(state)].every((jid) => jid in state.chat);

const hide = weakMapMemoize((message: StoredMessage): ShownMessage => ({ ...message, hidden: true }));

/** The messages of the sets shown together that may stand in the chat: the older ones only when they have come since it was read last. */
const shownMessages = createSelector(
  [(state) => state.chat, shownConversations, oldestSetDate, (_: State, reading?: Reading) => reading],
  (chat, shown, oldest = '', reading) =>
    shown.flatMap((jid) =>
      Object.values(chat[jid] ?? {}).filter((message) => message.delay >= oldest || (reading && isNewSince(reading, jid, message))),
    ),
);

/** The messages of the sets shown together, in order of time. Everybody can hide only messages of their own. */
export const filteredChat = createSelector([shownMessages], (messages): ShownMessage[] => {
  const key = (from: string, id: string | null | undefined) => `${bareJid(from)} ${id}`;
  const hidden = new Set(messages.flatMap(({ type, from, targetMessageId }) => (type === 'hide' ? key(from, targetMessageId) : [])));
  return messages
    .filter(({ type }) => type !== 'hide')
    .map((message) => (hidden.has(key(message.from, message.id)) ? hide(message) : message))
    .sort((a, b) => (a.delay < b.delay ? -1 : a.delay > b.delay ? 1 : 0));
});
