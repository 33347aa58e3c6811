/*
 * Turns the metadata of a request into a list of SelectOption rows, flat or in sections, with or
 * without a search box. Plain strings become option objects first, and a row counts as chosen when
 * its value equals that of the request. Each list keeps a map of switches for as long as it is
 * mounted, from which a row that is mounted again reads how it stood. The filtered list also keeps
 * the set of picked values, which it updates after telling the owner.
 */
import { useMemo, useState } from 'react';
import { FlatList, SectionList, StyleSheet, Text } from 'react-native';
import { QM_GRAYSCALE_2 } from '../core/colors';
import { isFound } from '../core/utils';
import type { ModalMetadata, ModalOption, ModalSection } from '../data/view/modalMetadata';
import { FlatListWithFilter } from './FlatListWithFilter';
import { SectionListWithFilter } from './SectionListWithFilter';
import { SelectOption, type Switches } from './SelectOption';
import { font } from './styles';

const BATCH = 20;

type Properties = { metadata: ModalMetadata; onSelect?: (option: ModalOption) => void };

/**
 * A string serves as both text and value: 'a' becomes { text: 'a', value: 'a' }. Null, undefined
 * and false are dropped, so callers can write conditional entries; an empty string stays a row.
 */
const toOptions = (options: ModalMetadata['options'] = []) =>
  (options as (ModalOption | string | null | undefined | false)[]).flatMap((option) =>
    typeof option === 'string' ? { text: option, value: option } : option || [],
  );

/**
 * The index keeps rows with equal values apart. A row that a search moves to another index gets a
 * new key and mounts afresh, which is why its state has to live outside it.
 */
const keyOf = ({ value, text }: ModalOption, index: number) => `${index}_${value || text}`;
const contains = ({ text }: ModalOption, search: string) => isFound(search, text);

/** Rows without a value count as chosen where the request has none either. */
const isChosen = ({ value }: ModalMetadata, option: ModalOption) => (value ?? undefined) === (option.value ?? undefined);

const SectionHeader = ({ section }: { section: { data: readonly ModalOption[]; title?: string } }) => (
  <Text role="heading" style={styles.header}>
    {section.title}
  </Text>
);

/**
 * With 'always', a tap on a row counts at once while the keyboard is open, instead of first
 * closing it.
 */
const shared = { keyExtractor: keyOf, style: { flexGrow: 0 }, keyboardShouldPersistTaps: 'always' } as const;
const flat = { ...shared, initialNumToRender: BATCH, maxToRenderPerBatch: BATCH };
const sectioned = { ...shared, renderSectionHeader: SectionHeader };

/** The options of a request, in sections where it has any. */
export const SelectOptions = ({ metadata, onSelect }: Properties) => {
  const { type, options, renderIcon } = metadata;
  const [switches] = useState<Switches>(() => new Map());
  // The switches are keyed by the option object itself. Strings get new objects on each
  // conversion, so without the memo a re-render would lose their entries.
  const rows = useMemo(() => (type === 'sectionedSelect' ? [] : toOptions(options)), [type, options]);

  const renderItem = ({ item }: { item: ModalOption }) => (
    <SelectOption option={item} selected={isChosen(metadata, item)} onSelect={onSelect} renderIcon={renderIcon} switches={switches} />
  );
  if (type === 'sectionedSelect') return <SectionList {...sectioned} sections={options as ModalSection[]} renderItem={renderItem} />;
  return <FlatList {...flat} data={rows} renderItem={renderItem} />;
};

/**
 * Sectioned options are taken as they are: they must be present and hold option objects, since
 * toOptions does not run on them.
 */
const pickedValues = ({ type, options }: ModalMetadata) => {
  const rows = type === 'sectionedSelect' ? (options as ModalSection[]).flatMap(({ data }) => data) : toOptions(options);
  return new Set(rows.filter(({ selected }) => selected).map(({ value }) => value));
};

/** The same with a search box. It remembers what has been picked, since a search takes rows away and brings them back. */
export const SelectOptionsWithFilter = ({ metadata, onSelect }: Properties) => {
  const { type, options } = metadata;
  // Read at the first render alone; metadata that changes later does not reset the picks.
  const [picked, setPicked] = useState(() => pickedValues(metadata));
  const [switches] = useState<Switches>(() => new Map());
  const rows = useMemo(() => (type === 'select' ? toOptions(options) : []), [type, options]);

  // The row hands over a copy of its option, so picks are remembered by value, not by object.
  // Deleting tells whether the value was there; if not, it is added. The set is copied because
  // React skips a state update that returns the same object.
  const pick = (option: ModalOption) => {
    onSelect?.(option);
    setPicked((current) => {
      const next = new Set(current);
      if (!next.delete(option.value)) next.add(option.value);
      return next;
    });
  };
  const renderItem = ({ item }: { item: ModalOption }) => (
    <SelectOption option={item} selected={isChosen(metadata, item) || picked.has(item.value)} onSelect={pick} switches={switches} />
  );

  if (type === 'select') return <FlatListWithFilter {...flat} data={rows} filterFn={contains} renderItem={renderItem} extraData={picked} />;
  if (type !== 'sectionedSelect') return null;
  const sections = options as ModalSection[];
  return <SectionListWithFilter {...sectioned} sections={sections} titleKey="title" filterFn={contains} renderItem={renderItem} />;
};

const styles = StyleSheet.create({
  header: {
    paddingHorizontal: 15,
    paddingVertical: 10,
    color: '#fff',
    backgroundColor: QM_GRAYSCALE_2,
    ...font.BOLD,
    fontSize: 20,
  },
});
