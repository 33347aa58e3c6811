import { useEffect, useImperativeHandle, useMemo, useRef, useState, type Ref } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { sortBy } from '../../core/utils';
import { TableFooter } from '../TableFooter';
import { TALK_TOP } from '../talkButton';
import { RosterItem, type RowProps } from './RosterItem';
import type { RosterRow } from './rows';

const STILL_MS = 2000;

/** People come and go while one taps: as long as a hand is on the list, its rows keep their places. */
const useSteadyOrder = (data: readonly RosterRow[]) => {
  const [places, setPlaces] = useState<Map<string, number>>();
  const release = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(release.current), []);

  const rows = useMemo(
    () => (places && data.every(({ jid }) => places.has(jid)) ? sortBy(data, ({ jid }) => places.get(jid)) : data),
    [data, places],
  );
  const hold = () => {
    clearTimeout(release.current);
    release.current = setTimeout(setPlaces, STILL_MS, undefined);
    setPlaces((current) => current ?? new Map(rows.map(({ jid }, index) => [jid, index])));
    // It only listens: the touch is for the row.
    return false;
  };
  return { rows, hold };
};

const containsText = (rows: readonly RosterRow[], search = '') => {
  const text = search.toLowerCase();
  return text ? rows.filter(({ username, alias }) => [username, alias].some((name) => name?.toLowerCase().includes(text))) : rows;
};

export type RosterHandle = { getData: () => readonly RosterRow[] };

type Properties = RowProps & {
  ref?: Ref<RosterHandle>;
  data: readonly RosterRow[];
  searchText?: string;
  filterFn?: (rows: readonly RosterRow[], searchText?: string) => readonly RosterRow[];
  /** For lists in which one is chosen. */
  selected?: string;
  isChoice?: boolean;
  /** Says below the list what it shows. */
  message: (rows: readonly RosterRow[]) => string;
};

const keyOf = ({ jid }: RosterRow) => jid;

/** A list of people of any length. */
export const Roster = ({ ref, data, searchText, filterFn = containsText, selected, isChoice, message, ...row }: Properties) => {
  const { rows, hold } = useSteadyOrder(data);
  const shown = useMemo(() => filterFn(rows, searchText), [filterFn, rows, searchText]);
  useImperativeHandle(ref, () => ({ getData: () => shown }), [shown]);

  return (
    <View style={styles.fill} onStartShouldSetResponderCapture={hold}>
      <FlatList
        data={shown}
        keyExtractor={keyOf}
        renderItem={({ item }) => <RosterItem item={item} chosen={isChoice ? item.jid === selected : undefined} {...row} />}
        initialNumToRender={20}
        maxToRenderPerBatch={10}
        onScroll={hold}
        scrollEventThrottle={200}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.content}
      />
      <TableFooter label={message(shown)} />
    </View>
  );
};

const styles = StyleSheet.create({
  fill: { flex: 1 },
  // The last row can be scrolled out from under the footer and the talk button.
  content: { paddingBottom: TALK_TOP.tab },
});
