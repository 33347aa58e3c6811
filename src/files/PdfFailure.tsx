import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { absMiddle, cover, font } from '../ui/styles';
import { UrgentView } from '../ui/Urgent';

/** Says that a file, or a page of it, cannot be shown, and why as far as that is known. */
export const PdfFailure = ({ reason }: { reason?: string }) => {
  const { t } = useTranslation();
  return (
    <UrgentView style={styles.middle}>
      <Text style={styles.text}>{t('pdf:error:display')}</Text>
      {reason && <Text style={styles.text}>{reason}</Text>}
    </UrgentView>
  );
};

const styles = StyleSheet.create({
  middle: { ...cover, ...absMiddle, gap: 8, padding: 24, pointerEvents: 'none' },
  text: { color: '#ff6b6b', ...font.BOLD, fontSize: 18, textAlign: 'center' },
});
