/*
 * Shows a header and a centred line of text in place of a screen. Its way back leads to the groups
 * route, whatever was open before.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { QM_BLACK } from '../core/colors';
import { setRoute } from '../data/view/navigation';
import { ROUTES } from '../data/view/route';
import { dispatch } from '../store/access';
import { ScreenHeader } from './ScreenHeader';
import { absMiddle, font, fontColor, textBaseSize } from './styles';

/**
 * Needs nothing from the component, so one function serves every render; `void` drops what
 * `dispatch` returns.
 */
const goBack = () => void dispatch(setRoute(ROUTES.groups));

/** Stands in for a screen that is not there, and has a way back. */
export const NotAvailable = ({ title }: { title?: string }) => {
  const { t } = useTranslation();
  return (
    <View style={styles.screen}>
      <ScreenHeader label={title} onPressBack={goBack} />
      <View style={absMiddle}>
        <Text style={styles.text}>{t('common:labels:na')}</Text>
      </View>
    </View>
  );
};

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: QM_BLACK },
  text: { color: fontColor.PRIMARY, ...font.REGULAR, fontSize: textBaseSize },
});
