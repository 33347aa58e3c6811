import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { SectionList, StyleSheet, Text, View } from 'react-native';
import { ERROR, QM_GRAYSCALE_2, QM_LIGHT_GREEN } from '../core/colors';
import { CommonIcons } from '../icons/common';
import { scrollsByKeys } from '../platform/focus';
import type { State } from '../store/access';
import { useSelect } from '../store/hooks';
import { ModalWindow } from '../ui/ModalWindow';
import { PushButton } from '../ui/PushButton';
import { ScreenHeader } from '../ui/ScreenHeader';
import { SvgUri } from '../ui/SvgUri';
import { centeredRow, font, textBaseSize } from '../ui/styles';

/**
 * What a row needs, already joined, so that the row itself does not look up roles in the store.
 */
type Role = { key: string; title: string; allowed: boolean };

const useRoles = (): Role[] => {
  const definitions = useSelect((state) => state.roleDefinitions.department);
  const mine = useSelect(({ roles, defaultDept }: State) => roles.department?.[defaultDept]);
  // The rows are new objects on each run, so they are kept until the definitions or my roles
  // change. Membership is tested with the key of the definition, not with its name.
  return useMemo(
    () =>
      Object.entries(definitions ?? {}).map(([role, { name, pretty_name = name }]) => ({
        key: name,
        title: pretty_name,
        allowed: !!mine?.includes(role),
      })),
    [definitions, mine],
  );
};

/**
 * The icon alone would tell a screen reader nothing, so the row is one accessible element whose
 * label speaks the title followed by yes or no.
 */
const RoleRow = ({ item: { title, allowed } }: { item: Role }) => {
  const theme = useSelect((state) => state.theme);
  const { t } = useTranslation();
  return (
    <View accessible aria-label={`${title}: ${allowed ? t('common:actions:yes') : t('common:actions:no')}`} style={styles.row}>
      <SvgUri width={16} height={16} svgXmlData={allowed ? CommonIcons.confirmIcon(QM_LIGHT_GREEN) : CommonIcons.cancelIcon(ERROR)} />
      <Text style={[styles.title, { color: theme.textColor.PRIMARY }]}>{title}</Text>
    </View>
  );
};

/** Which of my department's roles I hold. */
export const MyPermissionsModal = ({ visible, onRequestClose }: { visible: boolean; onRequestClose: () => void }) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  // Falls back to the department's id when it has no alias or is not in the store, so the section
  // always takes its heading from one of the two.
  const dept = useSelect(({ depts, defaultDept }) => depts[defaultDept]?.alias || defaultDept);
  const roles = useRoles();
  const label = t('common:labels:permissions');

  return (
    <ModalWindow visible={visible} onRequestClose={onRequestClose} accessibilityLabel={label}>
      <ScreenHeader label={label} />
      <SectionList
        sections={[{ title: dept, data: roles }]}
        stickySectionHeadersEnabled
        renderSectionHeader={({ section }) => (
          <Text role="heading" style={styles.dept}>
            {section.title}
          </Text>
        )}
        renderItem={RoleRow}
        style={styles.list}
        {...scrollsByKeys}
      />
      <PushButton theme={theme} text={t('common:labels:close')} onPress={onRequestClose} style={styles.close} />
    </ModalWindow>
  );
};

/**
 * The heading needs its own background because it sticks to the top while rows scroll beneath it.
 */
const styles = StyleSheet.create({
  list: { flex: 1 },
  dept: { padding: 15, color: QM_LIGHT_GREEN, backgroundColor: QM_GRAYSCALE_2, ...font.BOLD, fontSize: 18 },
  row: { ...centeredRow, gap: 15, minHeight: 44, paddingHorizontal: 15, paddingVertical: 8 },
  title: { flex: 1, ...font.REGULAR, fontSize: textBaseSize },
  close: { margin: 10 },
});
