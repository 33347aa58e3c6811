/*
 * Shows a heading and a reason in a box over a dimmed page, in the colours of the store's theme.
 * It keeps no state of its own: `visible` decides whether it is shown, and `onClose` merely
 * reports the press, so the dialog stays until the caller changes the prop.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useSelect } from '../store/hooks';
import { CloseButton } from '../ui/CloseButton';
import { ModalWindow } from '../ui/ModalWindow';
import { centeredRow, font } from '../ui/styles';

/**
 * `reason` is shown as it comes, without translation, so it must already be readable text.
 */
type Properties = { visible: boolean; reason: string; onClose: () => void };

/** Tells that the account is locked. Only its button closes it. */
export const AttemptsExceededModal = ({ visible, reason, onClose }: Properties) => {
  const { t } = useTranslation();
  const { iconColor, modalColor, borderColor, textColor } = useSelect((state) => state.theme);
  // Used twice, as the heading and as the window's accessibility label, so that both say the same.
  const title = t('common:err:loginAttemptsExceeded');
  return (
    <ModalWindow visible={visible} backdrop="rgba(0, 0, 0, 0.5)" style={styles.screen} accessibilityLabel={title}>
      <View style={[styles.box, { backgroundColor: modalColor, borderColor: borderColor.LIGHT }]}>
        <View style={styles.header}>
          <Text role="heading" style={[styles.title, { color: textColor.HEADING }]}>
            {title}
          </Text>
          <CloseButton color={iconColor} size={20} onPress={onClose} />
        </View>
        <Text style={[styles.reason, { color: textColor.PRIMARY }]}>{reason}</Text>
      </View>
    </ModalWindow>
  );
};

/**
 * The box keeps only 8 free at its end, which puts the close button near the edge. The reason adds
 * 12 of its own and so gets 20, as at the start. The title may shrink, which leaves room for the
 * button beside a long translation.
 */
const styles = StyleSheet.create({
  screen: { alignItems: 'center', justifyContent: 'center', padding: 24 },
  box: {
    width: '100%',
    maxWidth: 432,
    paddingStart: 20,
    paddingEnd: 8,
    paddingTop: 8,
    paddingBottom: 28,
    borderWidth: 1,
    borderRadius: 14,
  },
  header: { ...centeredRow, justifyContent: 'space-between' },
  title: { flexShrink: 1, ...font.BOLD, fontSize: 18 },
  reason: { paddingTop: 16, paddingEnd: 12, ...font.REGULAR, fontSize: 20, lineHeight: 28, textAlign: 'center' },
});
