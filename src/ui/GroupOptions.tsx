/*
 * Draws the groups from the `myGroups` selector as rows to press, sorted by name without regard to
 * case. The caller supplies the mark at the end of a row and receives the pressed group, and no
 * choice is remembered here.
 */
import sortBy from 'lodash/sortBy';
import type { ReactNode } from 'react';
import { FlatList, StyleSheet, Text, type GestureResponderEvent } from 'react-native';
import { getDisplayName } from '../core/jid';
import { myGroups } from '../data/sets/selectors';
import type { SetRecord } from '../data/sets/types';
import { useSelect } from '../store/hooks';
import { Touch } from './Touch';
import { centeredRow, font } from './styles';

type Properties = {
  /** "myGroups" is the only list. */
  source?: string;
  /**
   * Gets just the jid, whereas `handlePress` gets the whole group.
   */
  selectedIcon?: (jid: string) => ReactNode;
  handlePress: (group: SetRecord, event: GestureResponderEvent) => void;
};

/**
 * Without lower case, "Zulu" would stand before "alpha". A group without a name sorts as empty
 * text, ahead of the others.
 */
const nameOf = ({ name = '' }: SetRecord) => name.toLowerCase();

/** My groups by name; whoever shows the list decides on its marks. */
export const GroupOptions = ({ source, selectedIcon, handlePress }: Properties) => {
  const theme = useSelect((state) => state.theme);
  const groups = useSelect(myGroups);
  // `sortBy` returns a new array, so the one from the store is not reordered. Any other `source`
  // gives an empty list.
  const rows = source === 'myGroups' ? sortBy(groups, nameOf) : [];
  return (
    <FlatList
      data={rows}
      keyExtractor={({ jid }) => jid}
      renderItem={({ item }) => (
        <Touch onPress={(event) => handlePress(item, event)} style={styles.row}>
          <Text numberOfLines={1} style={[styles.name, { color: theme.textColor.PRIMARY }]}>
            {getDisplayName(item)}
          </Text>
          {selectedIcon?.(item.jid)}
        </Touch>
      )}
      keyboardShouldPersistTaps="always"
      style={{ backgroundColor: theme.modalColor }}
    />
  );
};

/**
 * The name takes all the free width, which pushes the mark to the end of the row.
 */
const styles = StyleSheet.create({
  row: { ...centeredRow, minHeight: 50, paddingHorizontal: 15, borderBottomWidth: StyleSheet.hairlineWidth, borderColor: '#555' },
  name: { flex: 1, ...font.REGULAR, fontSize: 20 },
});
