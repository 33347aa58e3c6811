import { useCallback, useDeferredValue, useEffect, useImperativeHandle, useMemo, useRef, useState, type Ref } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { isFound } from '../../core/utils';
import { scrollsByKeys } from '../../platform/focus';
import { TableFooter, useTableFooter } from '../TableFooter';
import { TALK_TOP, useRoomBelow, useTalkSide } from '../talkButton';
import { RosterItem, type RowProps } from './RosterItem';
import type { RosterRow } from './rows';

const STILL_MS = 2000;

type Rows = readonly RosterRow[];

/** People come and go while one taps: as long as a hand is on the list, its rows keep their places. */
const useSteadyOrder = (data: Rows) => {
  const [held, setHeld] = useState<Rows>();
  const release = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(release.current), []);

  const rows = useMemo(() => {
    if (!held || held.length !== data.length) return data;
    const now = new Map(data.map((row) => [row.jid, row]));
    return held.every(({ jid }) => now.has(jid)) ? held.map(({ jid }) => now.get(jid)!) : data;
  }, [data, held]);
  const hold = useCallback(() => {
    clearTimeout(release.current);
    release.current = setTimeout(setHeld, STILL_MS, undefined);
    setHeld((current) => current ?? rows);
    // It only listens: the touch is for the row.
    return false;
  }, [rows]);
  return { rows, hold };
};

const containsText = (rows: Rows, search = '') => (search ? rows.filter(({ username, alias }) => isFound(search, username, alias)) : rows);

export type RosterHandle = { getData: () => Rows };

type Properties = RowProps & {
  ref?: Ref<RosterHandle>;
  data: Rows;
  searchText?: string;
  filterFn?: (rows: Rows, searchText?: string) => Rows;
  /** For lists in which one is chosen. */
  selected?: string;
  isChoice?: boolean;
  /** Says below the list what it shows. */
  message: (rows: Rows) => string;
};

// As browsers do by themselves: who comes in above moves nothing that is seen, but shows at the top of the list.
const KEEP_PLACE = { minIndexForVisible: 0, autoscrollToTopThreshold: 1 };

const keyOf = ({ jid }: RosterRow) => jid;

/** A list of people of any length. */
export const Roster = (properties: Properties) => {
  const {
    ref,
    data,
    searchText,
    filterFn = containsText,
    selected,
    isChoice,
    renderBadge,
    message,
    renderControls,
    onPress,
    onLongPress,
  } = properties;
  const paddingEnd = useTalkSide();
  const paddingBottom = Math.max(useRoomBelow(TALK_TOP.window), useTableFooter());
  const { rows, hold } = useSteadyOrder(data);
  // Typing goes first: the list follows when there is time.
  const search = useDeferredValue(searchText);
  const shown = useMemo(() => filterFn(rows, search), [filterFn, rows, search]);
  useImperativeHandle(ref, () => ({ getData: () => shown }), [shown]);

  const renderItem = useCallback(
    ({ item }: { item: RosterRow }) => (
      <RosterItem
        item={item}
        chosen={isChoice ? item.jid === selected : undefined}
        renderBadge={renderBadge}
        renderControls={renderControls}
        onPress={onPress}
        onLongPress={onLongPress}
      />
    ),
    [isChoice, selected, renderBadge, renderControls, onPress, onLongPress],
  );
  return (
    <View style={styles.fill} onStartShouldSetResponderCapture={hold}>
      <FlatList
        data={shown}
        keyExtractor={keyOf}
        renderItem={renderItem}
        initialNumToRender={20}
        maxToRenderPerBatch={10}
        windowSize={5}
        maintainVisibleContentPosition={KEEP_PLACE}
        onScroll={hold}
        scrollEventThrottle={200}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={{ paddingBottom, paddingEnd }}
        {...scrollsByKeys}
      />
      <TableFooter label={message(shown)} />
    </View>
  );
};

const styles = StyleSheet.create({
  fill: { flex: 1 },
});
