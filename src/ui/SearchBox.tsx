/*
 * Passes the text and its changes straight through to Search, adding a translated placeholder and
 * a border at the bottom alone; the owner keeps the text and does the filtering.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet } from 'react-native';
import { QM_BLACK } from '../core/colors';
import { Search } from './Inputs';

/** The field above a list that it filters. */
export const SearchBox = ({ value, onChange }: { value: string; onChange: (text: string) => void }) => {
  const { t } = useTranslation();
  return <Search value={value} onChange={onChange} placeholder={t('common:labels:search')} style={styles.box} />;
};

const styles = StyleSheet.create({
  box: { paddingVertical: 8, borderWidth: 0, borderBottomWidth: StyleSheet.hairlineWidth, backgroundColor: QM_BLACK },
});
