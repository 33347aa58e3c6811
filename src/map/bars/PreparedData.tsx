/*
 * Lays out an object as scrolling blocks of information: preparedRows splits it into descriptions,
 * which come first if there are some, and other rows. Without data a single text says so.
 */
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { QM_WHITE } from '../../core/colors';
import { scrollsByKeys } from '../../platform/focus';
import { InformationBlock } from '../../ui/InformationBlock';
import { font, textBaseSize } from '../../ui/styles';
import { preparedRows } from './preparedRows';

/** Everything that is known of something. */
export const PreparedData = ({ data, label }: { data?: object; label?: string }) => {
  const { t } = useTranslation();
  // Worked out again just when data is another object; one that is changed in place would go on
  // showing its old rows.
  const prepared = useMemo(() => data && preparedRows(data), [data]);
  if (!prepared) return <Text style={styles.nothing}>{t('common:labels:noData', { number: label })}</Text>;
  const { rows, descriptions } = prepared;
  // The second block is headed by the label; without one it gets a general heading, but just when
  // descriptions stand above it.
  const isDescribed = descriptions.length > 0;
  return (
    <ScrollView {...scrollsByKeys}>
      {isDescribed && <InformationBlock data={descriptions} header={t('common:labels:description')} />}
      <InformationBlock data={rows} header={label || (isDescribed ? t('wb:additionalInformation') : undefined)} />
    </ScrollView>
  );
};

const styles = StyleSheet.create({
  nothing: { padding: 30, color: QM_WHITE, ...font.REGULAR, fontSize: textBaseSize, textAlign: 'center' },
});
