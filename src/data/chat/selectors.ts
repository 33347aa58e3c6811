import { weakMapMemoize } from 'reselect';
import { bareJid } from '../../core/jid';
import type { State } from '../../store/access';
import { createSelector } from '../../store/createSelector';
import { shownConversations } from '../news/conversations';
import { activeGroupBroadcast, activeGroupFilters, oldestSetDate } from '../sets/workspaceSelectors';
import type { StoredMessage } from './slices';

export type ShownMessage = StoredMessage & { hidden?: true };

/** Whether the server has told what there is to read in the sets shown together. */
export const isChatRead = (state: State) =>
  [...activeGroupFilters(state), ...activeGroupBroadcast(state)].every((jid) => jid in state.chat);

const hide = weakMapMemoize((message: StoredMessage): ShownMessage => ({ ...message, hidden: true }));

const shownChat = createSelector([(state) => state.chat, shownConversations], (chat, shown) =>
  shown.flatMap((jid) => (chat[jid] ? [chat[jid]] : [])),
);

/** The messages of the sets shown together, in order of time. Everybody can hide only messages of their own. */
export const filteredChat = createSelector([shownChat, oldestSetDate], (conversations, oldest = ''): ShownMessage[] => {
  const messages = conversations.flatMap((conversation) => Object.values(conversation)).filter(({ delay }) => delay >= oldest);
  const key = (from: string, id: string | null | undefined) => `${bareJid(from)} ${id}`;
  const hidden = new Set(messages.flatMap(({ type, from, targetMessageId }) => (type === 'hide' ? key(from, targetMessageId) : [])));
  return messages
    .filter(({ type }) => type !== 'hide')
    .map((message) => (hidden.has(key(message.from, message.id)) ? hide(message) : message))
    .sort((a, b) => (a.delay < b.delay ? -1 : a.delay > b.delay ? 1 : 0));
});
