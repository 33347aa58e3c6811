/*
 * Draws one entry in the list of those with whom an object is shared, with controls to change its
 * role or to remove it. Both controls go through save, which remembers the role at the time of the
 * tap and sends the request. While a role is remembered a spinner takes the place of the controls.
 * The new state comes in through the share property and not from the answer to the request.
 * PendingRow is the placeholder for an entry that does not exist yet.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { QM_WHITE } from '../core/colors';
import { objectShareRole, objectUnshare } from '../data/files/requests';
import { SharingType } from '../data/files/sharing';
import { attempt } from '../data/transfers/failure';
import { objectTypeIcon } from '../icons/choice';
import { CommonIcons } from '../icons/common';
import { inOneLine } from '../platform/longText';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { IconButton } from '../ui/IconButton';
import { Spinner } from '../ui/Spinner';
import { centeredRow, font, textBaseSize, touchTarget } from '../ui/styles';
import { SvgUri } from '../ui/SvgUri';
import { Touch } from '../ui/Touch';
import type { Share } from './shares';

const ICON = 20;

/** Stands where a share is being added. */
export const PendingRow = () => (
  <View style={[styles.row, styles.pending]}>
    <Spinner color={QM_WHITE} />
  </View>
);

/** Somebody with whom an object is shared, and what that person or set may do with it. */
export const ShareRow = ({ share, objectJid }: { share: Share; objectJid: string }) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  const { role, name, incidentName, child, shared_with: target } = share;
  // It is saved once the server has told everybody: then the role is another, or the row gone.
  const [savedFrom, setSavedFrom] = useState<string>();
  // Setting state during rendering makes React render again at once, before the old state is
  // shown. It cannot loop, since the condition is false the next time. For example, a row saved
  // from READ_ONLY shows its controls again as soon as its role arrives as CAN_EDIT.
  if (savedFrom !== undefined && savedFrom !== role) setSavedFrom(undefined);
  const canEdit = role === SharingType.CAN_EDIT;
  const color = canEdit ? theme.controlIconColor : theme.iconColor;

  const save = async (change: () => Promise<unknown>) => {
    // Set before the request starts: the spinner replaces both controls, so a second tap cannot
    // send another change meanwhile.
    setSavedFrom(role);
    // Only a failure brings the controls back here. After a success they wait for the new role;
    // after a removal the row goes away with its spinner.
    if (!(await dispatch(attempt(change)))) setSavedFrom(undefined);
  };
  // Switches between the two roles. Any role other than CAN_EDIT counts as not editable, so the
  // tap asks for CAN_EDIT.
  const toggle = () => save(() => objectShareRole(objectJid, target, canEdit ? SharingType.READ_ONLY : SharingType.CAN_EDIT));
  return (
    <View style={[styles.row, child && styles.child]}>
      <SvgUri width={22} height={22} svgXmlData={objectTypeIcon(share)} />
      <View style={styles.names}>
        <Text numberOfLines={1} style={[styles.text, { color: theme.textColor.PRIMARY }]}>
          {inOneLine(name ?? '')}
        </Text>
        {incidentName && (
          <Text numberOfLines={1} style={[styles.text, { color: theme.textColor.HEADING }]}>
            {inOneLine(incidentName)}
          </Text>
        )}
      </View>
      {savedFrom === undefined ? (
        <>
          <Touch
            role="checkbox"
            aria-checked={canEdit}
            aria-label={`${t('common:labels:canEdit')}, ${name}`}
            onPress={toggle}
            style={styles.toggle}
          >
            <SvgUri width={ICON} height={ICON} svgXmlData={CommonIcons.pencil(color)} />
            <SvgUri width={ICON} height={ICON} svgXmlData={(canEdit ? CommonIcons.checkboxChecked : CommonIcons.checkbox)(color)} />
          </Touch>
          <IconButton
            svgFunction={CommonIcons.cancelIcon(theme.iconColor)}
            onPress={() => save(() => objectUnshare(objectJid, target))}
            accessibilityLabel={`${t('common:actions:remove')}, ${name}`}
          />
        </>
      ) : (
        <Spinner color={QM_WHITE} accessibilityLabel={t('common:actions:saving')} style={styles.saving} />
      )}
    </View>
  );
};

/**
 * Both kinds of row use the same style, so the list does not change its height when a placeholder
 * gives way to the real entry.
 */
const styles = StyleSheet.create({
  row: {
    ...centeredRow,
    gap: 10,
    height: 64,
    paddingHorizontal: 12,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: '#555',
  },
  pending: { justifyContent: 'center' },
  child: { paddingStart: 40 },
  names: { flex: 1 },
  text: { ...font.REGULAR, fontSize: textBaseSize },
  toggle: { ...touchTarget, flexDirection: 'row', gap: 6, paddingHorizontal: 6 },
  saving: { width: 100 },
});
