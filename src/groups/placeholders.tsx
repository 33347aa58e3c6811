// What stands in for screens and windows that have not been built yet. Each goes when its folder registers the real one.
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { QM_BLACK } from '../app/colors';
import { setRoute } from '../app/navigation';
import { ROUTES } from '../app/route';
import { registerScreen } from '../app/screens';
import { dispatch } from '../app/store/access';
import type { Theme } from '../app/themes';
import { registerModal } from '../ui/modals';
import { ScreenHeader } from '../ui/ScreenHeader';
import { SelectModal } from '../ui/SelectModal';
import { absMiddle, font, fontColor, textBaseSize } from '../ui/styles';
import { CREATE_GROUP, EDIT_ROSTER } from './routes';

const goBack = () => void dispatch(setRoute(ROUTES.groups));

const titled = (title: string) => {
  const Placeholder = () => {
    const { t } = useTranslation();
    return (
      <View style={styles.screen}>
        <ScreenHeader label={t(title)} onPressBack={goBack} />
        <View style={absMiddle}>
          <Text style={styles.text}>{t('common:labels:na')}</Text>
        </View>
      </View>
    );
  };
  return Placeholder;
};

registerScreen(CREATE_GROUP, titled('mobile:createNew'));
registerScreen(EDIT_ROSTER, titled('common:labels:roster'));

const CoordinateModal = (properties: { visible: boolean; theme: Theme; onRequestClose: () => void }) => {
  const { t } = useTranslation();
  const { visible, theme, onRequestClose } = properties;
  const prompt = `${t('wb:setHomeLocation')}: ${t('common:labels:na')}`;
  return <SelectModal confirm visible={visible} theme={theme} prompt={prompt} onRequestClose={onRequestClose} />;
};
registerModal('CoordinateModal', CoordinateModal);

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: QM_BLACK },
  text: { color: fontColor.PRIMARY, fontFamily: font.REGULAR, fontSize: textBaseSize },
});
