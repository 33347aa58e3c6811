import { useEffectEvent, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { i18n } from '../i18n';
import { rowBelow, rowsWithin, type ListMove, type ListPlace, type RefreshListProps } from './refreshListTypes';

export type { ListMove, ListPlace, RefreshListHandle, RefreshListProps } from './refreshListTypes';

/** A finger has to pull this far. */
const PULL = 60;
/** A wheel that is still turning when the list arrives at its top does not ask for more. */
const PAUSE_MS = 200;

/** Keeps what is in view where it is, or the end in view, whatever comes and goes around it. */
const createKeeper = (list: HTMLElement, followWithin: () => number) => {
  const rows = list.firstElementChild!.children;
  let follows = true;
  let held: { row: Element; top: number } | undefined;
  /** As of the last look. Between that and the next one the list may be scrolled, and rows may come that were not reckoned with. */
  const seen: ListMove = { offset: 0, height: 0, contentHeight: 0 };

  const top = () => list.getBoundingClientRect().top;
  const hold = () => {
    const first = rowBelow(rows, top());
    held = first === undefined ? undefined : { row: rows[first], top: rows[first].getBoundingClientRect().top - top() };
  };
  const look = () => {
    Object.assign(seen, { offset: list.scrollTop, height: list.clientHeight, contentHeight: list.scrollHeight });
    hold();
  };
  return {
    seen,
    scrolled: () => {
      const moved = list.scrollTop - seen.offset;
      seen.offset += moved;
      // When there is less to scroll the browser moves the list by itself, and rows may have come since: nobody has left its end.
      const end = Math.min(seen.contentHeight, list.scrollHeight) - Math.max(seen.height, list.clientHeight);
      // Nor has anybody who is still on the way there.
      follows = end - seen.offset <= followWithin() || (follows && moved > 0);
      if (list.scrollHeight === seen.contentHeight) hold();
      else if (held) held.top -= moved;
    },
    resized: () => {
      if (follows) list.scrollTop = list.scrollHeight;
      else if (held?.row.isConnected) list.scrollTop += held.row.getBoundingClientRect().top - top() - held.top;
      look();
    },
    scrollToEnd: (animated: boolean) => {
      follows = true;
      const way = list.scrollHeight - list.clientHeight - list.scrollTop;
      // A long way would show thousands of rows flying past.
      list.scrollTo({ top: list.scrollHeight, behavior: animated && way < 2 * list.clientHeight ? 'smooth' : 'instant' });
    },
    scrollToPlace: ({ row, hidden }: ListPlace) => {
      if (!rows[row]) return;
      follows = false;
      list.scrollTop += rows[row].getBoundingClientRect().top - top() + hidden;
      look();
    },
    rowsInView: () => rowsWithin(rows, top(), list.clientHeight),
    place: (): ListPlace | undefined => {
      const row = rowBelow(rows, top());
      return row === undefined ? undefined : { row, hidden: top() - rows[row].getBoundingClientRect().top };
    },
  };
};

/** Calls for more when a wheel or a finger goes on where the list has ended. */
const listenToPulls = (list: HTMLElement, pulled: () => void) => {
  let start: number | undefined;
  let lastScroll = 0;
  const handlers = {
    scroll: () => {
      lastScroll = performance.now();
    },
    wheel: ({ deltaY }: WheelEvent) => {
      if (deltaY < 0 && list.scrollTop <= 0 && performance.now() - lastScroll > PAUSE_MS) pulled();
    },
    touchstart: ({ touches }: TouchEvent) => {
      start = list.scrollTop <= 0 && touches.length === 1 ? touches[0].clientY : undefined;
    },
    touchmove: ({ touches }: TouchEvent) => {
      if (start === undefined || touches[0].clientY - start < PULL) return;
      start = undefined;
      pulled();
    },
  };
  const events = Object.entries(handlers) as [string, EventListener][];
  events.forEach(([name, handler]) => list.addEventListener(name, handler, { passive: true }));
  return () => events.forEach(([name, handler]) => list.removeEventListener(name, handler));
};

/** A list that opens at its end and follows it, and stays where it is while rows come above. Pulled down at its top, it asks for more. */
export const RefreshList = (properties: RefreshListProps) => {
  const { ref, onRefresh, refreshing, refreshOffset = 0, onMove, followWithin = -1, start, style, contentStyle, children } = properties;
  const element = useRef<View>(null);
  const keeper = useRef<ReturnType<typeof createKeeper>>(null);

  const nearEnd = useEffectEvent(() => followWithin);
  const open = useEffectEvent((list: HTMLElement) => {
    const created = createKeeper(list, () => nearEnd());
    if (start) created.scrollToPlace(start);
    else created.resized();
    return created;
  });
  const tell = useEffectEvent((move: ListMove) => onMove(move));
  const refresh = useEffectEvent(() => !refreshing && onRefresh());

  useLayoutEffect(() => {
    const list = element.current as unknown as HTMLElement;
    const created = open(list);
    keeper.current = created;
    const resized = () => {
      created.resized();
      tell(created.seen);
    };
    const sizes = new ResizeObserver(resized);
    sizes.observe(list);
    sizes.observe(list.firstElementChild!);
    // Rows may come at one end while others, just as high, go at the other.
    const rows = new MutationObserver(resized);
    rows.observe(list.firstElementChild!, { childList: true });
    const scrolled = () => {
      created.scrolled();
      tell(created.seen);
    };
    list.addEventListener('scroll', scrolled, { passive: true });
    const ignorePulls = listenToPulls(list, () => refresh());
    return () => {
      sizes.disconnect();
      rows.disconnect();
      list.removeEventListener('scroll', scrolled);
      ignorePulls();
    };
  }, []);
  useImperativeHandle(
    ref,
    () => ({
      scrollToEnd: (animated) => keeper.current?.scrollToEnd(animated),
      scrollToPlace: (place) => keeper.current?.scrollToPlace(place),
      place: () => keeper.current?.place(),
      rowsInView: () => keeper.current?.rowsInView() ?? [0, 0],
    }),
    [],
  );

  return (
    <View style={[styles.frame, style]}>
      <View ref={element} style={styles.list}>
        <View style={contentStyle}>{children}</View>
      </View>
      {refreshing && (
        <ActivityIndicator
          size="large"
          accessibilityLabel={i18n.t('common:actions:loading')}
          style={[styles.sign, { top: refreshOffset }]}
        />
      )}
    </View>
  );
};

const styles = StyleSheet.create({
  frame: { flex: 1, overflow: 'hidden' },
  // The browser's own way to keep the place would work against ours; and a pull must not load the page anew.
  list: {
    flex: 1,
    overflowX: 'hidden',
    overflowY: 'auto',
    overflowAnchor: 'none',
    overscrollBehaviorY: 'contain',
    scrollbarWidth: 'none',
  } as object,
  sign: { position: 'absolute', alignSelf: 'center' },
});
