/*
 * Shows one centred, translated line; the file listing and the file picker hand it to their lists
 * for when there are no rows, and its status role lets screen readers announce it.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { useSelect } from '../store/hooks';
import { font } from '../ui/styles';

/** A folder without files, or without those that are looked for. */
export const Empty = () => {
  const { t } = useTranslation();
  const color = useSelect(({ theme }) => theme.textColor.PRIMARY);
  return (
    <Text role="status" style={[styles.text, { color }]}>
      {t('mobile:noFilesFound')}
    </Text>
  );
};

const styles = StyleSheet.create({ text: { padding: 24, ...font.REGULAR, fontSize: 16, textAlign: 'center' } });
