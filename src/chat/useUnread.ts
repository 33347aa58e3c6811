import { useEffect, useEffectEvent, useRef, useState, type RefObject } from 'react';
import { clearNewMessages } from '../data/chat/slices';
import { unreadHere } from '../data/news/conversations';
import { lateMessages } from '../data/news/late';
import type { Reading } from '../data/news/messages';
import { dispatch, state } from '../store/access';
import { createSelector } from '../store/createSelector';
import { useSelect } from '../store/hooks';
import { useIsCovered } from '../ui/talkButton';
import type { MessageListHandle } from './MessageList';

/** Marks stay for a moment after the opening, so that one sees what was new. */
const KEPT_MS = 1000;

/** They are others with each message, also while they stay marked. */
const unreadConversations = createSelector([unreadHere, (current) => current.chat], (jids, chat) => jids.map((jid) => chat[jid]));

/**
 * Takes the marks of new messages away, and tells of those that come out of sight. `late` stands further up and has not been in view yet:
 * its conversation stays marked until then. `look` is for whoever moves the list.
 */
export const useUnread = (
  list: RefObject<Pick<MessageListHandle, 'isAtEnd' | 'isInView'> | null>,
  reading: Reading,
  onNews: () => void,
) => {
  const news = useSelect(unreadConversations);
  // Whoever has the phone in a pocket, or a file open, reads nothing here.
  const isCovered = useIsCovered();
  const isSeen = useSelect((current) => current.appInForeground) && !isCovered;
  const isOpen = useRef(false);
  const found = useRef(new Set<string>());
  const [late, setLate] = useState<string>();

  const look = () => {
    const jids = unreadHere(state());
    if (jids.length === 0 || !isOpen.current || !isSeen) return;
    const hidden = lateMessages(state(), reading).filter(({ id }) => {
      if (list.current?.isInView(id)) found.current.add(id);
      return !found.current.has(id);
    });
    setLate(hidden[0]?.id);
    const seen = jids.filter((jid) => !hidden.some((message) => message.jid === jid));
    if (seen.length > 0) dispatch(clearNewMessages(seen));
  };
  const changed = useEffectEvent(() => {
    look();
    if (!(list.current?.isAtEnd() ?? true)) onNews();
  });
  useEffect(() => {
    if (isSeen && news.length > 0) changed();
  }, [isSeen, news]);

  const settle = useEffectEvent(() => {
    isOpen.current = true;
    look();
  });
  useEffect(() => {
    const timer = setTimeout(() => settle(), KEPT_MS);
    return () => clearTimeout(timer);
  }, []);
  // Somebody may have cleared all marks.
  return { late: news.length > 0 ? late : undefined, look };
};
