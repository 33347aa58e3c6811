/*
 * Shows the panel in which the drawing settings of one set are changed. Panel keeps the open tab
 * and hands it to Controller, which puts it into the context together with the state and the
 * actions. ScreensViewer reads it there and shows either the list of categories or the screen of
 * one of them. A tap on a row sets the tab, and going back from a category clears it.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { MODAL_BACKGROUND } from '../../../core/colors';
import { Shield } from '../../../ui/Layer';
import { ScreenHeader } from '../../../ui/ScreenHeader';
import { cover, font, HANDLE_HEIGHT } from '../../../ui/styles';
import { useRowsClearOfTalk } from '../../../ui/talkButton';
import { Touch } from '../../../ui/Touch';
import { CategoryScreen, TITLES } from './CategoryScreen';
import { usePresentation, type Category } from './context';
import { Controller } from './Controller';
import { Option } from './Option';

/**
 * The order of the rows on the home screen. A category left out here could not be opened, though a
 * restore would still reset it.
 */
const TABS: Category[] = ['user', 'external', 'annotation', 'file'];

/**
 * The handler may be missing because the context's default is an empty object; below a Controller
 * it is given.
 */
const DefaultOption = ({ label, onPress }: { label: string; onPress?: () => void }) => (
  <Touch onPress={onPress} style={styles.action}>
    <Text style={styles.label}>{label}</Text>
  </Touch>
);

type ScreenProps = { onSetScreen: (tab?: Category) => void; onClose: () => void };

/**
 * Stands here while no tab is set. Back closes the whole panel from here, but from a category it
 * only leads to this list.
 */
const Home = ({ onSetScreen, onClose }: ScreenProps) => {
  const { t } = useTranslation();
  const { actions } = usePresentation();
  return (
    <View style={styles.screen}>
      <ScreenHeader label={t('presentation:presentation')} onPressBack={onClose} />
      <ScrollView contentContainerStyle={useRowsClearOfTalk()}>
        {TABS.map((tab) => (
          <Option key={tab} label={t(TITLES[tab])} onPress={() => onSetScreen(tab)} />
        ))}
        <View style={styles.actions}>
          <DefaultOption label={t('presentation:saveMyDefault')} onPress={actions?.onSetDefaults} />
          <DefaultOption label={t('presentation:restoreMyDefaults')} onPress={actions?.onRestoreDefaults} />
          <DefaultOption label={t('presentation:restoreSystemDefaults')} onPress={actions?.onRestoreSystemDefaults} />
        </View>
      </ScrollView>
      <Shield />
    </View>
  );
};

/** Where it draws nothing, the map below can be touched. */
const ScreensViewer = ({ onSetScreen, onClose }: ScreenProps) => {
  // The key on the category screen makes React mount a new one for each category, so nothing it
  // keeps locally carries over to the next.
  const { tab, state } = usePresentation();
  return (
    <View style={cover} pointerEvents="box-none">
      {tab && state ? (
        <CategoryScreen key={tab} category={tab} config={state[tab]} onPressBack={() => onSetScreen(undefined)} />
      ) : (
        <Home onSetScreen={onSetScreen} onClose={onClose} />
      )}
    </View>
  );
};

type Properties = {
  visible: boolean;
  /** The set whose map it is. */
  context: string;
  /** The map's scale: metres per pixel. */
  mpp?: number;
  onClose: () => void;
};

/**
 * Mounted only while the panel is visible. Each opening therefore begins on the home screen with
 * settings read anew from the store, and closing ends the Controller and its queue.
 */
const Panel = ({ context, mpp, onClose }: Omit<Properties, 'visible'>) => {
  // Undefined stands for the home screen.
  const [tab, setTab] = useState<Category>();
  return (
    <Controller context={context} mpp={mpp} tab={tab}>
      <ScreensViewer onSetScreen={setTab} onClose={onClose} />
    </Controller>
  );
};

/** How the map draws people, places, drawings and files. It lies over the map. */
export const Presentation = ({ visible, ...panel }: Properties) => (visible ? <Panel {...panel} /> : null);

const styles = StyleSheet.create({
  screen: { ...cover, paddingTop: HANDLE_HEIGHT, backgroundColor: MODAL_BACKGROUND },
  actions: { padding: 10 },
  action: { justifyContent: 'center', minHeight: 48, paddingHorizontal: 5 },
  label: { color: '#04cfff', ...font.BOLD, fontSize: 16, textDecorationLine: 'underline' },
});
