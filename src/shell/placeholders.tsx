// What stands in for screens and windows that have not been built yet. Each goes when its folder registers the real one.
import type { ComponentType } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { SELECTED_BG } from '../app/colors';
import { setRoute } from '../app/navigation';
import { myGroups } from '../app/selectors';
import { toggleActiveGroup } from '../app/sets/actions';
import { dispatch } from '../app/store/access';
import { useSelect } from '../app/store/hooks';
import type { Theme } from '../app/themes';
import groupSort from '../groups/sort';
import { Buttons } from '../ui/Buttons';
import { registerModal } from '../ui/modals';
import { SelectModal } from '../ui/SelectModal';
import { absMiddle, font, fontColor, TAB_BAR_HEIGHT, textBaseSize } from '../ui/styles';
import { Touch } from '../ui/Touch';
import { TABS } from './tabs';

const labels: Record<string, string> = {
  ...Object.fromEntries(TABS.map(({ route, label }) => [route, label])),
  '/command/roster': 'common:labels:roster',
  '/command/TeamList': 'common:labels:teamList',
  '/command/settings': 'common:labels:settings',
  '/command/imageWhiteBoard': 'common:nouns:whiteboard',
};

const named = (label: string) => {
  const Placeholder = () => {
    const { t } = useTranslation();
    return (
      <View style={absMiddle}>
        <Text style={styles.name}>{t(label)}</Text>
      </View>
    );
  };
  return Placeholder;
};

/** My groups, and the way out. */
const Groups = () => {
  const { t } = useTranslation();
  const sets = useSelect(myGroups);
  const me = useSelect((state) => state.me);
  const active = useSelect(({ activeGroups }) => activeGroups[0]);
  const rows = [{ jid: me, name: t('common:labels:myWorkspace') }, ...groupSort(sets)];
  return (
    <ScrollView contentContainerStyle={styles.groups}>
      <Buttons.Default title={t('common:actions:logOut')} onPress={() => dispatch(setRoute('/logout'))} />
      {rows.map(({ jid, name }) => (
        <Touch
          key={jid}
          aria-pressed={jid === active}
          onPress={() => dispatch(toggleActiveGroup(jid))}
          style={[styles.row, jid === active && styles.active]}
        >
          <Text style={styles.name}>{name}</Text>
        </Touch>
      ))}
    </ScrollView>
  );
};

export const placeholders: Record<string, ComponentType | undefined> = {
  ...Object.fromEntries(Object.entries(labels).map(([route, label]) => [route, named(label)])),
  '/command/groups': Groups,
};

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
    return <SelectModal confirm prompt={t(`mobile:quickSettings:${label}`)} {...properties} />;
  };
  registerModal(name as keyof typeof windows, Window);
}

const styles = StyleSheet.create({
  name: { color: fontColor.PRIMARY, fontFamily: font.REGULAR, fontSize: textBaseSize },
  groups: { padding: 10, paddingTop: TAB_BAR_HEIGHT + 10, paddingBottom: 240 },
  row: { justifyContent: 'center', minHeight: 52, paddingHorizontal: 15, borderRadius: 10 },
  active: { backgroundColor: SELECTED_BG },
});
