/*
 * Puts a header, the department tree and a footer with the confirm button around one choice of
 * departments. The choice itself stays in DepartmentSelector and reaches the caller through the
 * callbacks passed down to it; the caller answers with isEmpty and loading, which decide how the
 * button looks. The one state kept here is whether the search field is shown.
 */
import { useState, type ComponentProps, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { QM_GREEN } from '../../core/colors';
import { CommonIcons } from '../../icons/common';
import { IconButton } from '../IconButton';
import { Spinner } from '../Spinner';
import { centeredRow } from '../styles';
import { DepartmentSelector } from './DepartmentSelector';
import { PickerHeader } from './PickerFrame';

/**
 * Takes what DepartmentSelector takes, its ref included, so that buttons given as children can
 * select or clear everything. The search is left out because the header switches it.
 */
type Properties = Omit<ComponentProps<typeof DepartmentSelector>, 'search'> & {
  onRequestClose: () => void;
  confirmLabel: string;
  /**
   * An empty choice greys the button but can still be confirmed, unless needsChoice is set as
   * well. While loading, a spinner takes the button's place, so there is nothing to press a second
   * time.
   */
  onConfirm: () => void;
  /** Nothing has been chosen yet. */
  isEmpty: boolean;
  /** Then there is nothing to confirm either. */
  needsChoice?: boolean;
  /** What was confirmed is being worked on. */
  loading?: boolean;
  /** Further buttons. */
  children?: ReactNode;
};

/** What fills a window in which departments are chosen: its title with a search, the tree, and the buttons. */
export const DepartmentPicker = (properties: Properties) => {
  const { onRequestClose, confirmLabel, onConfirm, isEmpty, needsChoice, loading, children, ...tree } = properties;
  const { t } = useTranslation();
  const [searching, setSearching] = useState(false);
  return (
    <>
      <PickerHeader
        title={t('common:labels:selectDepartment')}
        searching={searching}
        onSearch={() => setSearching(!searching)}
        onClose={onRequestClose}
      />
      <DepartmentSelector {...tree} search={searching} />
      <View style={styles.footer}>
        {children}
        {loading ? (
          <Spinner size="small" color={QM_GREEN} style={styles.confirm} />
        ) : (
          <IconButton
            svgFunction={CommonIcons.confirmIcon(isEmpty ? '#ccc' : QM_GREEN)}
            btnStyle={[styles.confirm, isEmpty && styles.idle]}
            disabled={isEmpty && needsChoice}
            onPress={onConfirm}
            accessibilityLabel={confirmLabel}
          />
        )}
      </View>
    </>
  );
};

/**
 * The spinner and the button share the confirm style, which keeps the footer from jumping when one
 * replaces the other.
 */
const styles = StyleSheet.create({
  footer: { ...centeredRow, flexWrap: 'wrap', justifyContent: 'space-between', padding: 8 },
  confirm: { minWidth: 50, minHeight: 44, marginStart: 'auto', borderWidth: 1, borderColor: 'rgba(255, 255, 255, 0.33)' },
  idle: { opacity: 0.66 },
});
