import type { TFunction } from 'i18next';
import isEqual from 'lodash/isEqual';
import { startTransition, useEffectEvent, useImperativeHandle, useLayoutEffect, useMemo, useRef, useState, type Ref } from 'react';
import { StyleSheet } from 'react-native';
import { filteredChat } from '../data/chat/selectors';
import type { Reading } from '../data/news/messages';
import type { ReadingPlace } from '../data/view/slices';
import { RefreshList, type ListMove, type RefreshListHandle } from '../platform/RefreshList';
import { useSelect } from '../store/hooks';
import { TAB_BAR_HEIGHT } from '../ui/styles';
import { NoMessages } from './NoMessages';
import { createRows } from './rows';
import { boundsOf, grow, MOST_ROWS, rangeAround, thin, type ShownRange } from './shownRows';
import { TextMessage, type RowHost } from './TextMessage';

/** So near its end the list counts as read to the end. */
const NEAR = 70;
/** No message has this name. */
const END = 'end';
/** Rows are drawn this many screens before they come into view. */
const AHEAD = 4;
/** On a very high screen there would never be enough on both sides: each would take from the other without end. */
const FURTHEST = 8000;

export type MessageListHandle = {
  scrollToEnd: (animated?: boolean) => void;
  scrollTo: (id: string) => void;
  /** Where one reads; nothing at the end. */
  place: () => ReadingPlace | undefined;
  isAtEnd: () => boolean;
  isInView: (id: string) => boolean;
  /** Not when it is being scrolled: a busy phone takes the finger for a resting one at first. */
  whenStill: (work: () => void) => void;
};

type Properties = {
  ref: Ref<MessageListHandle>;
  filter: readonly string[];
  host: RowHost;
  t: TFunction;
  /** Where it opens; at its end when absent. */
  start?: ReadingPlace;
  /** As it was when the chat opened. */
  reading: Reading;
  refreshing: boolean;
  onRefresh: () => void;
  /** It was scrolled, or something came. */
  onMove: (isAtEnd: boolean) => void;
  /** Below the last message. */
  room: number;
};

/** The conversation, read from its end. Of thousands of messages only those around the reader have rows. */
export const MessageList = ({ ref, filter, host, t, start, reading, refreshing, onRefresh, onMove, room }: Properties) => {
  const messages = useSelect((state) => filteredChat(state, reading));
  const list = useRef<RefreshListHandle>(null);
  const [opening] = useState(() => {
    const range = start && rangeAround(messages, start.id);
    if (!range) return { range: {} };
    const row = messages.findLastIndex(({ id }) => id === start.id) - boundsOf(messages, range).start;
    return { range, place: { row, hidden: start.hidden } };
  });
  const [range, setRange] = useState<ShownRange>(opening.range);
  const now = useRef({ isAtEnd: !opening.place, changes: false, goesTo: undefined as string | undefined });

  const { start: from, end } = boundsOf(messages, range);
  const shown = useMemo(() => messages.slice(from, end), [messages, from, end]);
  const [selectRows] = useState(createRows);
  const rows = useSelect((state) => selectRows(state, shown));
  const hasEnd = end === messages.length;

  const goTo = (id: string) => {
    const row = shown.findIndex((message) => message.id === id);
    // The banner that led there still covers the top.
    if (row >= 0) list.current?.scrollToPlace({ row, hidden: -TAB_BAR_HEIGHT });
    return row >= 0;
  };
  const arrive = useEffectEvent(() => {
    const { goesTo } = now.current;
    Object.assign(now.current, { changes: false, goesTo: undefined });
    if (goesTo === END) list.current?.scrollToEnd(false);
    else if (goesTo) goTo(goesTo);
  });
  useLayoutEffect(() => arrive(), [range]);

  const move = ({ offset, height, contentHeight }: ListMove) => {
    const rest = contentHeight - height - offset;
    now.current.isAtEnd = hasEnd && rest <= NEAR;
    onMove(now.current.isAtEnd);
    if (now.current.changes) return;
    const place = end - from > MOST_ROWS ? list.current?.place() : undefined;
    const ahead = Math.min(AHEAD * height, FURTHEST);
    // As it opens it has the last rows alone: with each message that comes the first of them would go, under whoever reads there.
    const side = (from > 0 && (!range.first || offset < ahead) && 'up') || (!hasEnd && rest < ahead && 'down');
    const next = place ? thin(messages, shown[place.row].id) : side && grow(messages, range, side);
    if (!next) return;
    now.current.changes = true;
    // Typing and scrolling go before rows that nobody sees yet.
    startTransition(() => setRange(next));
  };

  useImperativeHandle(ref, () => ({
    scrollToEnd: (animated = true) => {
      if (hasEnd) return list.current?.scrollToEnd(animated);
      now.current.goesTo = END;
      setRange({});
    },
    scrollTo: (id) => {
      if (goTo(id)) return;
      now.current.goesTo = id;
      setRange(rangeAround(messages, id) ?? {});
    },
    place: () => {
      const place = now.current.isAtEnd ? undefined : list.current?.place();
      return place && { id: shown[place.row].id, hidden: place.hidden };
    },
    isAtEnd: () => now.current.isAtEnd,
    isInView: (id) => {
      const [first, last] = list.current?.rowsInView() ?? [0, 0];
      return shown.slice(first, last + 1).some((message) => message.id === id);
    },
    whenStill: (work) => {
      const before = list.current?.place();
      requestAnimationFrame(() => requestAnimationFrame(() => isEqual(list.current?.place(), before) && work()));
    },
  }));

  return (
    <>
      <RefreshList
        ref={list}
        start={opening.place}
        followWithin={hasEnd ? NEAR : undefined}
        refreshing={refreshing}
        refreshOffset={45}
        onRefresh={onRefresh}
        onMove={move}
        style={styles.list}
        contentStyle={[styles.content, { paddingBottom: room }]}
      >
        {rows.map((row) => (
          <TextMessage key={row.message.id} row={row} filter={filter} host={host} t={t} />
        ))}
      </RefreshList>
      {messages.length === 0 && <NoMessages />}
    </>
  );
};

const styles = StyleSheet.create({ list: { flex: 1 }, content: { flexGrow: 1, justifyContent: 'flex-end' } });
