/*
 * Lets the user pick one department or several in a window, and hands the pick to the owner only
 * when it is confirmed. The outer component supplies the frame, while Content holds the pick and
 * passes it to the picker. In both modes the pick is a set of jids, so the same picker can draw
 * either; a single pick is also remembered by name, because its onSelect takes both.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { DepartmentRights } from '../../data/sets/departments';
import { DepartmentPicker } from './DepartmentPicker';
import type { Departments } from './DepartmentSelector';
import type { DepartmentFilter } from './departmentTree';
import { PickerFrame } from './PickerFrame';

type Common = {
  selected?: readonly string[] | string;
  permissions?: DepartmentRights;
  filterFn?: DepartmentFilter;
  onRequestClose: () => void;
  /** What was confirmed is being worked on. */
  loading?: boolean;
};
type Properties = Common &
  (
    | { multiselect: true; onSelect: (selection?: Departments) => void }
    | { multiselect?: false; onSelect: (jid: string, name: string) => void }
  );

const Content = (properties: Properties) => {
  const { selected, permissions, filterFn, multiselect, loading, onRequestClose } = properties;
  const { t } = useTranslation();
  // One jid and a list of jids both become a set: 'a' and ['a'] each give a set with just 'a'. An
  // empty list gives undefined, which the picker is told of through isEmpty. This is read at
  // mounting only, so a later change of selected does not alter the pick.
  const [selection, setSelection] = useState<Departments | undefined>(() => (selected?.length ? new Set([selected].flat()) : undefined));
  const [name, setName] = useState('');

  const confirm = () => {
    // The test is made on properties itself, so that TypeScript narrows the union and knows which
    // form of onSelect is called. With several, undefined is passed on if nothing was picked.
    if (properties.multiselect) return properties.onSelect(selection);
    // Takes the first jid of the set. Without a selection the empty list yields undefined, and
    // nothing is reported.
    const [jid] = selection ?? [];
    if (jid) properties.onSelect(jid, name);
  };
  const pick = (department: { jid: string; name: string }) => {
    // A new set replaces the old one, so a second pick drops the first.
    setSelection(new Set([department.jid]));
    setName(department.name);
  };
  return (
    <DepartmentPicker
      multiselect={multiselect}
      selected={selection}
      permissions={permissions}
      filterFn={filterFn}
      onSelect={pick}
      onMultiselect={setSelection}
      onRequestClose={onRequestClose}
      confirmLabel={t('common:actions:confirm')}
      onConfirm={confirm}
      isEmpty={!selection}
      loading={loading}
    />
  );
};

/** Asks for one department, or for several. Its owner hides it. */
export const DepartmentSelectorModal = ({ visible, ...content }: Properties & { visible: boolean }) => {
  const { t } = useTranslation();
  return (
    <PickerFrame visible={visible} title={t('common:labels:selectDepartment')} onRequestClose={content.onRequestClose}>
      <Content {...content} />
    </PickerFrame>
  );
};
