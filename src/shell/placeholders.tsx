// What stands in for screens that have not been built yet. Each goes when its folder registers the real one.
import { ROUTES } from '../data/view/route';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { registerScreen } from '../ui/screens';
import { absMiddle, font, fontColor, textBaseSize } from '../ui/styles';
import { TABS } from './tabs';

const named = (label: string) => {
  const Placeholder = () => {
    const { t } = useTranslation();
    return (
      <View style={absMiddle}>
        <Text style={styles.name}>{`${t(label)}: ${t('common:labels:na')}`}</Text>
      </View>
    );
  };
  return Placeholder;
};

for (const { route, label } of TABS) registerScreen(route, async () => named(label));
registerScreen(ROUTES.roster, async () => named('common:labels:roster'));
registerScreen(ROUTES.teamList, async () => named('common:labels:teamList'));

const styles = StyleSheet.create({
  name: { color: fontColor.PRIMARY, fontFamily: font.REGULAR, fontSize: textBaseSize },
});
