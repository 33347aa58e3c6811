import { weakMapMemoize } from 'reselect';
import { bareJid, senderOf } from '../../core/jid';
import type { State } from '../../store/access';
import { createSelector } from '../../store/createSelector';
import { shownConversations } from '../news/conversations';
import { isNewSince, type Reading } from '../news/messages';
import { activeGroupBroadcast, activeGroupFilters, oldestSetDate } from '../sets/workspaceSelectors';
import { attachmentJid } from './message';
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

/**
 * A browser sends a request again when the line breaks after the server has taken it, and then everybody has the message twice. Times tell
 * whole seconds, in which nobody writes the same twice.
 */
const isCopy = (one: StoredMessage, other: StoredMessage) =>
  !one.pending &&
  !other.pending &&
  (['delay', 'body', 'type', 'to'] as const).every((field) => one[field] === other[field]) &&
  senderOf(one.from) === senderOf(other.from) &&
  attachmentJid(one) === attachmentJid(other);

/** In order of time, so that copies lie near each other. Whoever has hidden one of them has hidden the message. */
const withoutCopies = (messages: ShownMessage[]) => {
  const kept: ShownMessage[] = [];
  for (const message of messages) {
    let place = kept.length - 1;
    while (kept[place]?.delay === message.delay && !isCopy(kept[place], message)) place--;
    if (kept[place]?.delay !== message.delay) kept.push(message);
    else if (message.hidden) kept[place] = message;
  }
  return kept;
};

/** The messages of the sets shown together, in order of time. Everybody can hide only messages of their own. */
export const filteredChat = createSelector([shownMessages], (messages): ShownMessage[] => {
  const key = (from: string, id: string | null | undefined) => `${bareJid(from)} ${id}`;
  const hidden = new Set(messages.flatMap(({ type, from, targetMessageId }) => (type === 'hide' ? key(from, targetMessageId) : [])));
  const shown = messages
    .filter(({ type }) => type !== 'hide')
    .map((message) => (hidden.has(key(message.from, message.id)) ? hide(message) : message))
    .sort((a, b) => (a.delay < b.delay ? -1 : a.delay > b.delay ? 1 : 0));
  return withoutCopies(shown);
});
