import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { font, fontColor, textBaseSize } from './styles';

/** An empty page could also mean that the list has not come yet. */
export const NoResults = () => {
  const { t } = useTranslation();
  return (
    <Text role="status" style={styles.text}>
      {t('memberManager:noResults')}
    </Text>
  );
};

const styles = StyleSheet.create({
  text: { padding: 24, color: fontColor.PRIMARY, ...font.REGULAR, fontSize: textBaseSize, textAlign: 'center' },
});
