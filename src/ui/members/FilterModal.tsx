/*
 * Lets the user choose in which fields a text is looked for and, if departments are given, where
 * people may come from. One window shows either the rows of options or the department tree.
 * FilterModal holds the draft of both choices: the rows change it at once, while the tree works on
 * its own copy until that is saved. The owner hears of the draft only through onRequestClose.
 * Since the draft starts from the given values at mounting, the component has to be mounted anew
 * for each opening.
 */
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { QM_LIGHT_GREEN, QM_WHITE } from '../../core/colors';
import { deptPermissions } from '../../data/rights/selectors';
import type { DepartmentRights } from '../../data/sets/departments';
import type { RosterKind } from '../../data/sets/rosterRules';
import { CommonIcons } from '../../icons/common';
import { useSelect } from '../../store/hooks';
import { Buttons } from '../Buttons';
import { IconButton } from '../IconButton';
import { markOf } from '../SelectOption';
import { centeredRow, font, textBaseSize } from '../styles';
import { SvgUri } from '../SvgUri';
import { Touch } from '../Touch';
import { DepartmentPicker } from './DepartmentPicker';
import type { Departments, DepartmentSelectorHandle } from './DepartmentSelector';
import { ALL_FILTERS, type FilterKey } from './filters';
import { PickerFrame, PickerHeader } from './PickerFrame';

/**
 * The Record type demands an entry for each FilterKey, so a new key without a label does not
 * compile.
 */
const LABELS: Record<FilterKey, string> = {
  Username: 'common:labels:username',
  Alias: 'common:labels:alias',
  Fname: 'common:labels:firstName',
  Lname: 'common:labels:lastName',
};
const GREY = '#888';
/**
 * Stands outside the component, so that the picker is given the same object at each render.
 */
const RIGHTS: DepartmentRights = { visibility: true, member_drafting: true, member_inviting: true };

/**
 * onSave hands over the new choice; onRequestClose leaves without one.
 */
type PickerProps = { selected: Departments; onSave: (selection: Departments) => void; onRequestClose: () => void };

/** The departments whose people can be added. */
const Sources = ({ selected, onSave, onRequestClose }: PickerProps) => {
  const { t } = useTranslation();
  // Lets the two buttons below act on the tree. It is null until the tree is mounted, hence the
  // optional calls.
  const tree = useRef<DepartmentSelectorHandle>(null);
  // A copy to work on: marks stay here until they are saved, and leaving the tree drops them, so
  // the earlier choice stands.
  const [selection, setSelection] = useState(selected);
  // The buttons that select or clear everything act on the tree, so they appear only after it has
  // reported that it is loaded.
  const [isLoaded, setLoaded] = useState(false);
  return (
    <DepartmentPicker
      ref={tree}
      multiselect
      selected={selection}
      permissions={RIGHTS}
      onMultiselect={setSelection}
      onLoaded={() => setLoaded(true)}
      onRequestClose={onRequestClose}
      confirmLabel={t('common:actions:save')}
      onConfirm={() => onSave(selection)}
      isEmpty={selection.size === 0}
      needsChoice
    >
      {isLoaded && (
        <>
          <Buttons.Text title={t('common:actions:selectAll')} onPress={() => tree.current?.onSelectAll()} />
          <Buttons.Text title={t('common:actions:clear')} onPress={() => tree.current?.onClearSelected()} />
        </>
      )}
    </DepartmentPicker>
  );
};

type Content = {
  rosterType: RosterKind;
  /** Department → name. Without it there is no choice of departments. */
  depts?: Record<string, string>;
  departments: Departments;
  filters: FilterKey[];
  /**
   * Called with the draft however the window is closed, whether or not anything was changed.
   */
  onRequestClose: (filters: FilterKey[], departments: Departments) => void;
};

/**
 * Tells whether the department can be changed here. Either the right to invite or the right to add
 * is enough: for 'incident' these are auth.invite_user_to_incident and auth.add_user_to_incident.
 * Each other kind of roster is checked as a group. If there is no linkedMember list, the answer is
 * false.
 */
const useMayLeaveDept = (rosterType: RosterKind) => {
  const kind = rosterType === 'incident' ? 'incident' : 'group';
  return useSelect((state) =>
    ['invite', 'add'].some((action) => deptPermissions(state).linkedMember?.includes(`auth.${action}_user_to_${kind}`)),
  );
};

type RowsProps = Omit<Content, 'onRequestClose'> & {
  /**
   * Receives the whole new list of keys, not just the one that was tapped.
   */
  onFilters: (filters: FilterKey[]) => void;
  onDepartment: () => void;
  onConfirm: () => void;
};

const Rows = ({ rosterType, depts, departments, filters, onFilters, onDepartment, onConfirm }: RowsProps) => {
  const { t } = useTranslation();
  const mayLeaveDept = useMayLeaveDept(rosterType);
  // Without a marked field the confirm button turns grey and is disabled.
  const isEmpty = filters.length === 0;
  // The first department of the set, or undefined if the set is empty. It matters only when there
  // is at most one.
  const [dept] = departments;
  // Read before it is known to be needed, because a hook has to run at each render.
  const ownName = useSelect((state) => state.depts[dept]?.name);
  // Two or more departments show the common label. A single one shows its name from depts or, if
  // it is not listed there, the name in the store. With none, both lookups find nothing and the
  // value stays blank.
  const value = departments.size > 1 ? t('common:labels:multiDepts') : (depts?.[dept] ?? ownName);
  // Builds a new list, so that React sees a change. A key that is marked again goes to the end:
  // tapping Alias in [Alias, Fname] gives [Fname], and tapping it once more gives [Fname, Alias].
  const toggle = (key: FilterKey) => onFilters(filters.includes(key) ? filters.filter((other) => other !== key) : [...filters, key]);
  return (
    <>
      <PickerHeader title={t('common:actions:filter')}>
        <IconButton
          svgFunction={CommonIcons.confirmIcon(isEmpty ? GREY : QM_LIGHT_GREEN)}
          svgWidth={22}
          svgHeight={22}
          btnStyle={styles.save}
          disabled={isEmpty}
          onPress={onConfirm}
          accessibilityLabel={t('common:actions:confirm')}
        />
      </PickerHeader>
      <ScrollView>
        {depts && (
          <Touch disabled={!mayLeaveDept} aria-disabled={!mayLeaveDept} onPress={onDepartment} style={styles.row}>
            <Text style={styles.label}>{t('common:labels:department')}</Text>
            <Text numberOfLines={1} style={[styles.value, mayLeaveDept && styles.active]}>
              {value}
            </Text>
          </Touch>
        )}
        {ALL_FILTERS.map((key) => (
          <Touch key={key} role="checkbox" aria-checked={filters.includes(key)} onPress={() => toggle(key)} style={styles.row}>
            <Text style={styles.label}>{t(LABELS[key])}</Text>
            <SvgUri width={20} height={20} svgXmlData={markOf(false, filters.includes(key))} />
          </Touch>
        ))}
      </ScrollView>
    </>
  );
};

/** In which fields, and where people are added in which departments, a text is looked for. Drawn while it is open; the back key confirms, too. */
export const FilterModal = ({ onRequestClose, ...given }: Content) => {
  const { t } = useTranslation();
  // Starting values only: later changes of the given ones do not reach an open window.
  const [filters, setFilters] = useState(given.filters);
  const [departments, setDepartments] = useState(given.departments);
  const [choosingDept, setChoosingDept] = useState(false);
  // Reports the departments saved last. If the window closes while the tree is open, marks not yet
  // saved there are not part of it.
  const close = () => onRequestClose(filters, departments);
  // Brings the tree's choice into the draft and goes back to the rows; the owner is not told yet.
  const save = (selection: Departments) => {
    setDepartments(selection);
    setChoosingDept(false);
  };
  // Both views share one frame, so changing between them does not close the window. The tree is
  // mounted anew at each visit and so starts from the current draft. For the rows, the draft comes
  // after the spread of the given values and replaces them; in the other order the marks would not
  // change on a tap.
  return (
    <PickerFrame visible title={t('common:actions:filter')} onRequestClose={close}>
      {choosingDept ? (
        <Sources selected={departments} onSave={save} onRequestClose={() => setChoosingDept(false)} />
      ) : (
        <Rows
          {...given}
          departments={departments}
          filters={filters}
          onFilters={setFilters}
          onDepartment={() => setChoosingDept(true)}
          onConfirm={close}
        />
      )}
    </PickerFrame>
  );
};

/**
 * The label takes the free width; a long value may shrink, and is then cut to one line.
 */
const styles = StyleSheet.create({
  row: { ...centeredRow, gap: 10, minHeight: 55, paddingHorizontal: 15, borderBottomWidth: StyleSheet.hairlineWidth, borderColor: '#555' },
  label: { flex: 1, color: QM_WHITE, ...font.REGULAR, fontSize: textBaseSize },
  value: { flexShrink: 1, color: QM_WHITE, ...font.REGULAR, fontSize: textBaseSize },
  active: { color: QM_LIGHT_GREEN, ...font.BOLD },
  save: { minWidth: 50 },
});
