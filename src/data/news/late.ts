import { createSelector } from '../../store/createSelector';
import type { State } from '../../store/access';
import { filteredChat } from '../chat/selectors';
import { unreadHere } from './conversations';
import type { Reading } from './messages';

type Late = { id: string; jid: string };
const NONE: Late[] = [];

/** Message → its conversation, of those that have come here and that nobody has seen. */
const unread = createSelector([unreadHere, (state) => state.chat, (state) => state.containerState], (jids, chat, seen) => {
  const conversations: Record<string, string> = {};
  for (const jid of jids) {
    const read = seen[jid]?.chatNotifications ?? '';
    for (const { id, arrived = '' } of Object.values(chat[jid] ?? {})) if (arrived > read) conversations[id] = jid;
  }
  return conversations;
});

/**
 * What was written without a connection stands where it belongs by its time: above messages that had been read when it came, where nobody
 * looks for news. The server's numbers tell what came first.
 */
export const lateMessages = createSelector(
  [unread, (state: State, reading: Reading) => filteredChat(state, reading)],
  (conversations, messages) => {
    if (Object.keys(conversations).length === 0) return NONE;
    const late: Late[] = [];
    let firstBelow = Infinity;
    for (const { id } of [...messages].reverse()) {
      const jid = conversations[id];
      if (!jid) firstBelow = Math.min(firstBelow, Number(id) || Infinity);
      else if (Number(id) > firstBelow) late.unshift({ id, jid });
    }
    return late;
  },
);
