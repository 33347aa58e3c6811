// What stands in for screens and windows that have not been built yet. Each goes when its folder registers the real one.
import { ROUTES } from '../data/view/route';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { registerScreen } from '../ui/screens';
import type { Theme } from '../core/themes';
import { registerModal } from '../ui/modalRegistry';
import { SelectModal } from '../ui/SelectModal';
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

const windows = {
  Stream: 'stream',
} as const;

for (const [name, label] of Object.entries(windows)) {
  const Window = (properties: { visible: boolean; theme: Theme; onRequestClose: () => void }) => {
    const { t } = useTranslation();
    const prompt = `${t(`mobile:quickSettings:${label}`)}: ${t('common:labels:na')}`;
    return <SelectModal confirm prompt={prompt} {...properties} />;
  };
  registerModal(name as keyof typeof windows, async () => Window);
}

const styles = StyleSheet.create({
  name: { color: fontColor.PRIMARY, fontFamily: font.REGULAR, fontSize: textBaseSize },
});
