import { useMemo, useState, type ReactElement } from 'react';
import { FlatList, StyleSheet, View, type FlatListProps } from 'react-native';
import { QM_BLACK } from '../core/colors';
import { Shield } from './Layer';
import { NoResults } from './NoResults';
import { SearchBox } from './SearchBox';
import { TableFooter } from './TableFooter';

type Properties<Row> = Omit<FlatListProps<Row>, 'data'> & {
  data?: readonly Row[];
  filterFn: (row: Row, search: string) => unknown;
  FilterHeader?: ReactElement | null;
  FilterFooter?: ReactElement | null;
  /** Says something about the rows shown, such as their number. */
  tableFooterMessage?: (rows: readonly Row[]) => string | undefined;
};

/** A long list with a search box above it. */
export const FlatListWithFilter = <Row,>({ data, filterFn, FilterHeader, FilterFooter, tableFooterMessage, ...list }: Properties<Row>) => {
  const [search, setSearch] = useState('');
  // Callers write the filter in place, so a new function does not mean another filter.
  // eslint-disable-next-line react-hooks/exhaustive-deps
  const rows = useMemo(() => (search ? data?.filter((row) => filterFn(row, search)) : data) ?? [], [data, search]);

  return (
    <View style={styles.fill}>
      {FilterHeader}
      {/* What lies above is no list: whoever leaves several folders presses the way up again at once. */}
      <View style={styles.fill}>
        <View style={styles.head}>
          <SearchBox value={search} onChange={setSearch} />
          {FilterFooter}
        </View>
        <FlatList keyboardShouldPersistTaps="handled" ListEmptyComponent={search ? NoResults : undefined} {...list} data={rows} />
        <TableFooter label={tableFooterMessage?.(rows)} />
        <Shield />
      </View>
    </View>
  );
};

const styles = StyleSheet.create({ fill: { flexShrink: 1, flexGrow: 1 }, head: { backgroundColor: QM_BLACK } });
