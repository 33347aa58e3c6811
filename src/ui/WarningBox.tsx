/*
 * Draws a bordered box with a translated heading, the given text and any children below it.
 * `UrgentView` around them has the content announced as an alert.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { QM_ERROR, QM_WHITE } from '../core/colors';
import { cover, font, textBaseSize } from './styles';
import { UrgentView } from './Urgent';

/** Says in red why signing in is not possible. */
export const WarningBox = ({ text, children }: { text: string; children?: ReactNode }) => {
  const { t } = useTranslation();
  // The tint comes first so that the texts are painted over it. It is a layer of its own because
  // opacity on the box would fade the texts too.
  return (
    <UrgentView style={styles.box}>
      <View style={styles.tint} />
      <Text style={[warningText, styles.title]}>{t('common:msg:warning')}</Text>
      <Text style={warningText}>{text}</Text>
      {children}
    </UrgentView>
  );
};

export const warningText = { color: QM_WHITE, ...font.REGULAR, fontSize: textBaseSize };

const styles = StyleSheet.create({
  box: { padding: 14, gap: 4, borderWidth: 1, borderRadius: 14, borderColor: QM_ERROR, overflow: 'hidden' },
  // The pure colour glares at night.
  tint: { ...cover, backgroundColor: QM_ERROR, opacity: 0.25 },
  title: { ...font.BOLD },
});
