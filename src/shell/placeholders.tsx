// What stands in for screens and windows that have not been built yet. Each goes when its folder registers the real one.
import { readRoute, ROUTES } from '../data/view/route';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { setRoute } from '../data/view/navigation';
import { registerScreen } from '../ui/screens';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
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

const SettingsLabel = named('common:labels:settings');

/** Who signs in for the first time is sent here to complete the profile, and goes on at once. */
const Settings = () => {
  const next = useSelect(({ route }) => readRoute(route).query.returnTo);
  useEffect(() => {
    if (next) dispatch(setRoute(next));
  }, [next]);
  return <SettingsLabel />;
};

registerScreen(ROUTES.settings, async () => Settings);
for (const { route, label } of TABS) registerScreen(route, async () => named(label));
registerScreen(ROUTES.roster, async () => named('common:labels:roster'));
registerScreen(ROUTES.teamList, async () => named('common:labels:teamList'));
registerScreen(ROUTES.imageWhiteboard, async () => named('common:nouns:whiteboard'));

const windows = {
  Stream: 'stream',
  StatusModal: 'status',
  EditNotesModal: 'notes',
  SetTrackingModal: 'tracking',
  EditAliasModal: 'alias',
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
