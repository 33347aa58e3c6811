import { useEffect, useEffectEvent, useRef } from 'react';
import { clearNewMessages } from '../data/chat/slices';
import { unreadHere } from '../data/news/conversations';
import { dispatch, state } from '../store/access';
import { createSelector } from '../store/createSelector';
import { useSelect } from '../store/hooks';

/** Marks stay for a moment after the opening, so that one sees what was new. */
const KEPT_MS = 1000;

/** They are others with each message, also while they stay marked. */
const unreadConversations = createSelector([unreadHere, (current) => current.chat], (jids, chat) => jids.map((jid) => chat[jid]));

/** Takes the marks of new messages away, and tells of those that come out of sight. The result is for whoever reaches the end. */
export const useUnread = (isRead: () => boolean, onNews: () => void) => {
  const news = useSelect(unreadConversations);
  const isOpen = useRef(false);
  const clear = () => {
    const jids = unreadHere(state());
    if (isOpen.current && jids.length > 0) dispatch(clearNewMessages(jids));
  };
  const changed = useEffectEvent(() => {
    clear();
    if (!isRead()) onNews();
  });
  useEffect(() => {
    if (news.length > 0) changed();
  }, [news]);

  const settle = useEffectEvent(() => {
    isOpen.current = true;
    clear();
  });
  useEffect(() => {
    const timer = setTimeout(() => settle(), KEPT_MS);
    return () => clearTimeout(timer);
  }, []);
  return clear;
};
