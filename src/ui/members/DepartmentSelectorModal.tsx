import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { QM_GREEN } from '../../core/colors';
import type { DepartmentRights } from '../../data/sets/departments';
import { CommonIcons } from '../../icons/common';
import { IconButton } from '../IconButton';
import { DepartmentSelector, type Departments } from './DepartmentSelector';
import type { DepartmentFilter } from './departmentTree';
import { PickerFrame, PickerHeader } from './PickerFrame';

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
  const [selection, setSelection] = useState<Departments | undefined>(() => (selected?.length ? new Set([selected].flat()) : undefined));
  const [name, setName] = useState('');
  const [searching, setSearching] = useState(false);

  const confirm = () => {
    if (properties.multiselect) return properties.onSelect(selection);
    const [jid] = selection ?? [];
    if (jid) properties.onSelect(jid, name);
  };
  const pick = (department: { jid: string; name: string }) => {
    setSelection(new Set([department.jid]));
    setName(department.name);
  };
  return (
    <>
      <PickerHeader
        title={t('common:labels:selectDepartment')}
        searching={searching}
        onSearch={() => setSearching(!searching)}
        onClose={onRequestClose}
      />
      <DepartmentSelector
        multiselect={multiselect}
        selected={selection}
        search={searching}
        permissions={permissions}
        filterFn={filterFn}
        onSelect={pick}
        onMultiselect={setSelection}
      />
      <View style={styles.footer}>
        {loading ? (
          <ActivityIndicator color={QM_GREEN} style={styles.confirm} />
        ) : (
          <IconButton
            svgFunction={CommonIcons.confirmIcon(selection ? QM_GREEN : '#ccc')}
            btnStyle={[styles.confirm, !selection && styles.idle]}
            onPress={confirm}
            accessibilityLabel={t('common:actions:confirm')}
          />
        )}
      </View>
    </>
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

const styles = StyleSheet.create({
  footer: { flexDirection: 'row', justifyContent: 'flex-end', padding: 8 },
  confirm: { minWidth: 50, minHeight: 44, borderWidth: 1, borderColor: 'rgba(255, 255, 255, 0.33)' },
  idle: { opacity: 0.66 },
});
