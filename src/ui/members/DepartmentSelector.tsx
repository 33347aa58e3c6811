/*
 * Loads the departments, filters them by text and filterFn, and flattens what is left into rows
 * for a FlatList. Which rows appear depends on two sets: one of departments opened in the whole
 * tree, one of those folded in search results. The selection is a third set, changed by checkboxes
 * when multiselect is set and by radio buttons otherwise, and each change is reported to the
 * caller. Until the tree is there, Progress stands in its place and offers the retry.
 */
import { useImperativeHandle, useMemo, useState, type Ref } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, StyleSheet, View } from 'react-native';
import type { DepartmentRights } from '../../data/sets/departments';
import { Inputs } from '../Inputs';
import { Progress } from '../Progress';
import { centeredRow } from '../styles';
import { Touch } from '../Touch';
import { Checkbox, DepartmentName, DepartmentTreeRow, RadioButton } from './DepartmentTreeRow';
import { allIn, deepFilter, holdsAll, pathsTo, toggle, toggleBranch, type DepartmentFilter, type ShownDepartment } from './departmentTree';
import { useDeptsTree } from './useDeptsTree';

export type Departments = ReadonlySet<string>;
export type DepartmentSelectorHandle = { onSelectAll: () => void; onClearSelected: () => void };

/**
 * Both stand outside the component so that they are the same objects at each render; a default
 * written into the component would be a new one every time.
 */
const NONE: Departments = new Set();
const VISIBLE: DepartmentRights = { visibility: true };

type Row = { item: ShownDepartment; level: number; open: boolean };

/**
 * Goes depth first, and skips the children of what is closed. If A is open with a child B, and C
 * follows A, the rows are A at level 0, B at level 1 and C at level 0; with A closed they are A
 * and C.
 */
const rowsOf = (nodes: ShownDepartment[], isOpen: (node: ShownDepartment) => boolean, level = 0): Row[] =>
  nodes.flatMap((item) => {
    const open = isOpen(item);
    return [{ item, level, open }, ...(open ? rowsOf(item.children, isOpen, level + 1) : [])];
  });

type Properties = {
  ref?: Ref<DepartmentSelectorHandle>;
  multiselect?: boolean;
  selected?: Departments;
  /** Shows the search field. */
  search?: boolean;
  permissions?: DepartmentRights;
  filterFn?: DepartmentFilter;
  onSelect?: (department: { jid: string; name: string }) => void;
  onMultiselect?: (selection: Departments) => void;
  /** There is something to choose from. */
  onLoaded?: () => void;
};

/** The tree of departments, to pick one or several. */
export const DepartmentSelector = (properties: Properties) => {
  const { ref, multiselect, selected, search, permissions = VISIBLE, filterFn, onSelect, onMultiselect, onLoaded } = properties;
  const { t } = useTranslation();
  // The selected property counts for the first render alone. Later changes to it do not reach the
  // selection, which from then on belongs to this component.
  const [selection, setSelection] = useState(selected ?? NONE);
  const [text, setText] = useState('');
  const [opened, setOpened] = useState(NONE);
  // What is closed by hand in the results of a search says nothing about the whole tree.
  const [folded, setFolded] = useState(NONE);
  const { tree, failure, retry } = useDeptsTree(permissions, (departments) => {
    setOpened(new Set(pathsTo(departments, selection)));
    onLoaded?.();
  });

  const shown = useMemo(() => deepFilter(tree ?? [], text, filterFn), [tree, text, filterFn]);
  const rows = useMemo(() => {
    // The two sets mean opposite things: a toggled department is open unless it is in folded, any
    // other is closed unless it is in opened.
    const isOpen = ({ jid, toggled }: ShownDepartment) => (toggled ? !folded.has(jid) : opened.has(jid));
    return rowsOf(shown, isOpen);
  }, [shown, opened, folded]);

  const change = (next: Departments) => {
    setSelection(next);
    onMultiselect?.(next);
  };
  // Selecting all takes the departments from the whole tree, not just those a search has left in
  // view. Before the tree has come it selects nothing.
  useImperativeHandle(ref, () => ({ onSelectAll: () => change(new Set(allIn(tree ?? []))), onClearSelected: () => change(NONE) }));

  // A new text brings other results, so they start unfolded.
  const searchFor = (next: string) => {
    setText(next);
    setFolded(NONE);
  };
  // With a text in the search a press changes folded, without one opened; the whole tree therefore
  // looks as before once the text is cleared.
  const open = (jid: string) => (text ? setFolded(toggle(folded, jid)) : setOpened(toggle(opened, jid)));
  // Replaces the whole selection by this one department, and tells onSelect rather than
  // onMultiselect.
  const pick = ({ jid, name }: ShownDepartment) => {
    setSelection(new Set([jid]));
    onSelect?.({ jid, name });
  };

  // The first box stands for the whole branch, the second for the department alone. The first is
  // half marked as soon as something below is selected, and cannot be pressed if none of the
  // direct children is visible.
  const marks = (item: ShownDepartment) => (
    <>
      <Checkbox
        label={`${t('common:actions:selectAll')}, ${item.name}`}
        selected={holdsAll(item, selection)}
        halfSelected={allIn(item.children).some((jid) => selection.has(jid))}
        disabled={!item.children.some(({ visible }) => visible)}
        onSelect={() => change(toggleBranch(item, selection))}
      />
      <Checkbox
        label={item.name}
        selected={selection.has(item.jid)}
        disabled={!item.visible}
        onSelect={() => change(toggle(selection, item.jid))}
      >
        <DepartmentName item={item} />
      </Checkbox>
    </>
  );
  // A department that is not visible keeps its row, since there may be others below it that can be
  // chosen, but shows its name without anything to press.
  const choice = (item: ShownDepartment) =>
    item.visible ? (
      <Touch role="radio" aria-checked={selection.has(item.jid)} aria-label={item.name} onPress={() => pick(item)} style={styles.choice}>
        <DepartmentName item={item} />
        <RadioButton selected={selection.has(item.jid)} />
      </Touch>
    ) : (
      <DepartmentName item={item} />
    );

  return (
    <View style={styles.fill}>
      {search && <Inputs.Default label={t('common:labels:search')} value={text} onChange={searchFor} style={styles.search} />}
      {tree ? (
        <FlatList
          data={rows}
          keyExtractor={({ item }) => item.jid}
          renderItem={({ item: { item, level, open: isOpen } }) => (
            <DepartmentTreeRow item={item} level={level} open={isOpen} onTogglePress={open}>
              {multiselect ? marks(item) : choice(item)}
            </DepartmentTreeRow>
          )}
          keyboardShouldPersistTaps="handled"
        />
      ) : (
        <Progress failed={!!failure} broken={failure === 'refused'} onRetry={retry} />
      )}
    </View>
  );
};

const styles = StyleSheet.create({
  fill: { flex: 1 },
  search: { marginBottom: 8 },
  choice: { ...centeredRow, flex: 1, gap: 8, minHeight: 50 },
});
