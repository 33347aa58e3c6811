import { useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import type { RosterKind } from '../../data/sets/rosterRules';
import { Inputs } from '../Inputs';
import { centeredRow } from '../styles';
import type { Departments } from './DepartmentSelector';
import { FilterModal } from './FilterModal';
import { ALL_FILTERS, type FilterKey } from './filters';
import { useCandidates, useSearchOnceKnown, type Source } from './useCandidates';

type Properties = {
  /** The list is to show only rows with this text. */
  onFilterText: (text: string) => void;
  onFilterOptions: (keys: FilterKey[]) => void;
  rosterType: RosterKind;
  /** Given where people are added: then the bar also decides where they come from. */
  source?: Source;
  /** What stands beside the text box. */
  children?: ReactNode;
};

/** The bar above a list of members: a text box, and a window with what the text is looked for in. */
export const ListInteractions = ({ onFilterText, onFilterOptions, rosterType, source, children }: Properties) => {
  const { t } = useTranslation();
  const [text, setText] = useState('');
  const [filters, setFilters] = useState(ALL_FILTERS);
  const [isOpen, setOpen] = useState(false);
  const { departments, find, choose } = useCandidates(source, onFilterText);
  useSearchOnceKnown(source, () => {
    if (!text || departments.size === 1) return;
    onFilterText('');
    find(text, filters);
  });

  const change = (next: string) => {
    setText(next);
    find(next, filters);
  };
  const close = (keys: FilterKey[], chosen: Departments) => {
    onFilterOptions(keys);
    setFilters(keys);
    setOpen(false);
    if (source) choose(chosen);
  };
  return (
    <View style={styles.bar}>
      <Inputs.Filter
        value={text}
        onChange={change}
        onFilterPress={() => setOpen(true)}
        placeholder={t('common:actions:searchUser')}
        style={styles.box}
      />
      {children}
      {isOpen && (
        <FilterModal rosterType={rosterType} depts={source?.depts} departments={departments} filters={filters} onRequestClose={close} />
      )}
    </View>
  );
};

const styles = StyleSheet.create({ bar: { ...centeredRow, gap: 10 }, box: { flex: 1, minHeight: 45 } });
