import { useMemo, useState } from 'react';
import { SectionList, StyleSheet, View, type SectionListData, type SectionListProps } from 'react-native';
import { isFound } from '../core/utils';
import { SearchBox } from './SearchBox';

type Section<Row> = { data: readonly Row[]; [field: string]: any };

type Properties<Row> = Omit<SectionListProps<Row, Section<Row>>, 'sections'> & {
  sections?: readonly Section<Row>[];
  /** The field that holds a section's title; without it nothing is filtered. */
  titleKey?: string;
  filterFn: (row: Row, search: string) => unknown;
};

/** A section whose title matches stays whole, unless some of its rows match too. */
const filterSections = <Row,>(sections: readonly Section<Row>[], titleKey: string, search: string, filterFn: Properties<Row>['filterFn']) =>
  sections.flatMap((section) => {
    const data = section.data.filter((row) => filterFn(row, search));
    if (data.length) return { ...section, data };
    return isFound(search, String(section[titleKey] ?? '')) ? section : [];
  });

/** A list in sections with a search box above it. */
export const SectionListWithFilter = <Row,>({ sections, titleKey, filterFn, ...list }: Properties<Row>) => {
  const [search, setSearch] = useState('');
  const shown = useMemo(() => {
    if (!sections || !titleKey) return sections ?? [];
    return filterSections(sections, titleKey, search, filterFn);
  }, [sections, titleKey, search, filterFn]);

  return (
    <View style={styles.fill}>
      <SearchBox value={search} onChange={setSearch} />
      <SectionList keyboardShouldPersistTaps="handled" {...list} sections={shown as SectionListData<Row, Section<Row>>[]} />
    </View>
  );
};

const styles = StyleSheet.create({ fill: { flexShrink: 1, flexGrow: 1 } });
