import { mapValues } from '../../core/utils';
import { getServerTime } from '../../net/xmpp/time';
import type { State } from '../../store/access';
import type { MessageRecord } from '../chat/message';
import type { Conversation, StoredMessage } from '../chat/slices';

/** Until when the conversations had been read: those with unread messages until they were looked at last, the others until `now`. */
export type Reading = { now: string; marked: Record<string, string | undefined> };

export const readingOf = ({ newMessages, containerState }: State): Reading => ({
  now: new Date(getServerTime()).toISOString(),
  marked: mapValues(newMessages, (_, jid) => containerState[jid]?.chatNotifications),
});

/** Whether a message has come since then. Of what was there at the start only the senders' times are known. */
export const isNewSince = ({ now, marked }: Reading, jid: string, { arrived, delay }: StoredMessage) => {
  const read = jid in marked ? marked[jid] : now;
  return arrived ? !read || arrived > read : !!read && delay > read;
};

/**
 * What has come into a conversation since `held` was all of it: the server's numbers only grow. Where nothing is held, the senders' times
 * tell what is newer than `since`.
 */
export const cameSince = <T extends MessageRecord>(held: Conversation = {}, messages: T[], since = '') => {
  const numbers = Object.keys(held).map(Number).filter(Number.isFinite);
  const last = Math.max(...numbers);
  return messages.filter(({ id, delay }) => (numbers.length > 0 ? Number(id) > last : !!since && delay > since));
};
