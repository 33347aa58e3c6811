import type { FlatList, NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import type { GroupTabFilters } from '../data/sets/types';
import { HEIGHT } from './GroupListItem';
import type { ListEntry } from './list';
import { TALK_TOP } from '../ui/talkButton';

/** Below the last row, so that it can be scrolled out from under the talk button, but not out of a low list. */
export const roomBelow = (height: number) => Math.max(0, Math.min(TALK_TOP.tab, height - HEIGHT));

/** Keeps the active row where the user sees it while rows above it come and go. */
export const createActiveRow = () => {
  let list: FlatList<ListEntry> | null = null;
  let entries: readonly ListEntry[] = [];
  let [offset, height] = [0, 0];
  let tracked: { jid: string; index: number } | undefined;
  let filters: GroupTabFilters | undefined;

  const indexOf = (jid: string) => entries.findIndex(({ set }) => set.jid === jid);
  const within = (wanted: number) => Math.max(0, Math.min(wanted, entries.length * HEIGHT + roomBelow(height) - height));
  const scrollTo = (wanted: number) => {
    const target = within(wanted);
    offset = target;
    // The list has to take its new rows first. A shorter one moves by itself, and tells its own offset before that.
    requestAnimationFrame(() => list?.scrollToOffset({ offset: target, animated: false }));
  };

  return {
    setList: (current: typeof list) => {
      list = current;
    },
    onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
      offset = nativeEvent.contentOffset.y;
    },
    /** Takes the height of the list, and gives the row with which it begins when it opens. */
    measure: (area: number, active: string) => {
      height = area;
      const index = indexOf(active);
      // A list that opened beyond its last page would be blank at first.
      const start = index * HEIGHT < area ? 0 : Math.floor(within(index * HEIGHT) / HEIGHT);
      // Not every platform tells the place at which a list opens.
      if (!list) offset = start * HEIGHT;
      return start;
    },
    /** The row that the user has touched stays under the finger. */
    track: (jid: string) => {
      tracked = { jid, index: indexOf(jid) };
    },
    update: (next: readonly ListEntry[], active: string, current: GroupTabFilters) => {
      const before = filters;
      filters = current;
      entries = next;
      const index = indexOf(active);
      const text = current.filterOnJid ? '' : current.groupFilterText;
      const isWhole = !current.filterOnJid && !text;
      const wasWhole = !before?.filterOnJid && !before?.groupFilterText;
      if (text && text !== before?.groupFilterText) scrollTo(0);
      else if (index >= 0 && isWhole && !wasWhole) scrollTo(index * HEIGHT);
      else if (index >= 0 && tracked?.jid === active && tracked.index !== index) scrollTo(offset + (index - tracked.index) * HEIGHT);
      if (index >= 0) tracked = { jid: active, index };
    },
  };
};
