import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { getFileName } from '../data/files/fileNames';
import { useSelect } from '../store/hooks';
import { font } from '../ui/styles';
import type { Row } from './folder';

/** Whether a file is found by what somebody types above a list. */
export const matches = (file: Row, search: string) => getFileName(file).toLowerCase().includes(search.toLowerCase());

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

const styles = StyleSheet.create({ text: { padding: 24, fontFamily: font.REGULAR, fontSize: 16, textAlign: 'center' } });
