import debounce from 'lodash/debounce';
import noop from 'lodash/noop';
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState, type RefObject } from 'react';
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
/** A message that has just come stands somewhere else once the list has followed its end. */
const RESTS_MS = 200;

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
  const look = useRef(noop);
  const [late, setLate] = useState<string>();

  /** Gives the late messages that nobody has seen yet. Their conversations stay marked. */
  const clear = () => {
    const jids = unreadHere(state());
    if (jids.length === 0 || !isOpen.current || !isSeen) return [];
    const hidden = lateMessages(state(), reading).filter(({ id }) => !found.current.has(id));
    const seen = jids.filter((jid) => !hidden.some((message) => message.jid === jid));
    if (seen.length > 0) dispatch(clearNewMessages(seen));
    return hidden;
  };
  const rest = useEffectEvent(() => {
    for (const { id } of clear()) if (list.current?.isInView(id)) found.current.add(id);
    setLate(clear()[0]?.id);
  });
  useLayoutEffect(() => {
    const rested = debounce(() => rest(), RESTS_MS);
    look.current = rested;
    return () => void rested.flush();
  }, []);

  const changed = useEffectEvent(() => {
    clear();
    look.current();
    if (!(list.current?.isAtEnd() ?? true)) onNews();
  });
  useEffect(() => {
    if (isSeen && news.length > 0) changed();
  }, [isSeen, news]);

  const settle = useEffectEvent(() => {
    isOpen.current = true;
    clear();
    look.current();
  });
  useEffect(() => {
    const timer = setTimeout(() => settle(), KEPT_MS);
    return () => clearTimeout(timer);
  }, []);
  // Somebody may have cleared all marks.
  return { late: news.length > 0 ? late : undefined, look: () => look.current() };
};
