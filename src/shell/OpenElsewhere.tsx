/*
 * Covers the page with a dark layer that offers one button, which calls continueHere. It takes no
 * props and keeps no state, so whoever renders it decides when it goes.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet } from 'react-native';
import { continueHere } from '../session/elsewhere';
import { Buttons } from '../ui/Buttons';
import { Layer } from '../ui/Layer';
import { font } from '../ui/styles';
import { UrgentText } from '../ui/Urgent';

/** This page has given up the session to another one, and takes it back at a touch. */
export const OpenElsewhere = () => {
  const { t } = useTranslation();
  const text = t('mobile:openElsewhere');
  return (
    <Layer style={styles.layer} accessibilityLabel={text}>
      <UrgentText style={styles.text}>{text}</UrgentText>
      <Buttons.Default title={t('mobile:continueHere')} onPress={continueHere} />
    </Layer>
  );
};

/**
 * The E6 at the end of the background is its opacity, 230 of 255 or about 90 percent.
 */
const styles = StyleSheet.create({
  layer: { zIndex: 1002, alignItems: 'center', justifyContent: 'center', gap: 15, padding: 30, backgroundColor: '#000000E6' },
  text: { color: '#fff', ...font.BOLD, fontSize: 20, textAlign: 'center' },
});
