/*
 * Wraps a native ScrollView and keeps its last reported offset, height and content height in one
 * ref, which scroll, layout and content-size events update before that same object goes to onMove.
 * The ref also records whether the list sticks to its end: while it does, a layout or content-size
 * change scrolls there again. Rows are measured by their position on the screen, relative to the
 * list's top.
 */
import { useEffectEvent, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { RefreshControl, ScrollView } from 'react-native';
import { rowBelow, rowsWithin, type ListPlace, type RefreshListProps } from './refreshListTypes';

export type { ListMove, ListPlace, RefreshListHandle, RefreshListProps } from './refreshListTypes';

/** What the types of the scrolling view leave out. */
type Parts = { getInnerViewRef: () => Element | null; getNativeScrollRef: () => Element | null };

/** A list that opens at its end and follows it, and stays where it is while rows come above. Pulled down at its top, it asks for more. */
export const RefreshList = (properties: RefreshListProps) => {
  const { ref, onRefresh, refreshing, refreshOffset, onMove, followWithin = -1, start, style, contentStyle, children } = properties;
  const list = useRef<ScrollView>(null);
  const now = useRef({ offset: 0, height: 0, contentHeight: 0, follows: !start });

  const parts = () => list.current as unknown as Parts | null;
  const rows = () => parts()?.getInnerViewRef()?.children ?? [];
  const top = () => parts()?.getNativeScrollRef()?.getBoundingClientRect().top ?? 0;
  const follow = (animated: boolean) => {
    now.current.follows = true;
    list.current?.scrollToEnd({ animated });
  };
  // While following, the jump to the end is requested before onMove hears of the new size; the
  // offset it gets is still that of the last scroll event.
  const change = (seen: Partial<typeof now.current>) => {
    Object.assign(now.current, seen);
    if (now.current.follows) follow(false);
    onMove(now.current);
  };

  const scrollToPlace = ({ row, hidden }: ListPlace) => {
    // Cleared even when the row is missing, or the next size change would pull the list back to
    // its end.
    now.current.follows = false;
    const place = rows()[row]?.getBoundingClientRect().top;
    // With offset 400, a row at 250, the list's top at 100 and 20 hidden, this scrolls to 400 +
    // 250 - 100 + 20 = 570.
    if (place !== undefined) list.current?.scrollTo({ y: now.current.offset + place - top() + hidden, animated: false });
  };
  const open = useEffectEvent(() => (start ? scrollToPlace(start) : follow(false)));

  useLayoutEffect(() => open(), []);
  useImperativeHandle(ref, () => ({
    scrollToEnd: follow,
    scrollToPlace,
    rowsInView: () => rowsWithin(rows(), top(), now.current.height),
    place: () => {
      const row = rowBelow(rows(), top());
      return row === undefined ? undefined : { row, hidden: top() - rows()[row].getBoundingClientRect().top };
    },
  }));

  return (
    <ScrollView
      ref={list}
      style={style}
      contentContainerStyle={contentStyle}
      showsVerticalScrollIndicator={false}
      overScrollMode="never"
      keyboardShouldPersistTaps="handled"
      removeClippedSubviews
      maintainVisibleContentPosition={{ minIndexForVisible: 0 }}
      refreshControl={<RefreshControl refreshing={refreshing} onRefresh={onRefresh} progressViewOffset={refreshOffset} />}
      scrollEventThrottle={16}
      onScroll={({ nativeEvent: { contentOffset, layoutMeasurement, contentSize } }) => {
        const move = { offset: contentOffset.y, height: layoutMeasurement.height, contentHeight: contentSize.height };
        // At the exact end 0 is left, which is more than the default of -1, so without
        // followWithin being near never starts the following.
        const isNear = move.contentHeight - move.height - move.offset <= followWithin;
        // Whoever is still on the way to the end follows it, too.
        const follows = isNear || (now.current.follows && move.offset > now.current.offset);
        // Must come after the comparison above, which needs the previous offset.
        Object.assign(now.current, move, { follows });
        onMove(now.current);
      }}
      onLayout={({ nativeEvent }) => change({ height: nativeEvent.layout.height })}
      onContentSizeChange={(_, contentHeight) => change({ contentHeight })}
    >
      {children}
    </ScrollView>
  );
};
