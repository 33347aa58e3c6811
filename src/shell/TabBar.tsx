/*
 * Draws the row of tabs, the handle below it and the question asked before marks are cleared. A
 * press on a tab prefetches its screen as the finger goes down and sets the route when it is let
 * go. A long press goes through pressLong, which may set `prompt`; that one value opens the modal,
 * gives its text and picks the entry of `clear` that runs on submit.
 */
import { useEffect, useState, type RefObject } from 'react';
import { useTranslation } from 'react-i18next';
import { Animated, Pressable, StyleSheet, View } from 'react-native';
import { QM_BLACK, QM_GREEN } from '../core/colors';
import { clearAllNotifications } from '../data/account/sessionActions';
import { clearNewFiles } from '../data/files/slices';
import { setRoute } from '../data/view/navigation';
import { isAt, ROUTES } from '../data/view/route';
import { CommonIcons } from '../icons/common';
import { nativeDriver } from '../platform/animation';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import { Hooks } from '../ui/Hooks';
import { SelectModal } from '../ui/SelectModal';
import { SvgUri } from '../ui/SvgUri';
import type { MapScreen, ScreenProps } from '../ui/screens';
import { fullWidth, HANDLE_HEIGHT, TAB_BAR_HEIGHT } from '../ui/styles';
import { TabBarButton } from './TabBarButton';
import { prefetch, TABS } from './tabs';

const PROMPTS = { files: 'mobile:clearFileNotification', all: 'mobile:clearAllNotification' };
type Prompt = keyof typeof PROMPTS;

/**
 * Asks whether the first active group has a key in newFiles; the value under it does not matter.
 */
const hasNewFiles = () => state().activeGroups[0] in state().newFiles;

/** Each clears its marks, and tells whether there were any. */
const clear: Record<Prompt, () => boolean> = {
  // Looked up before the dispatch, since afterwards the marks would be gone and the answer false.
  files: () => {
    const marked = hasNewFiles();
    if (marked) dispatch(clearNewFiles(state().activeGroups[0]));
    return marked;
  },
  // Does not look for marks first, so submitting this question closes it each time.
  all: () => {
    dispatch(clearAllNotifications());
    return true;
  },
};

/** Pulls the control centre down on the map, where a drag moves the map. */
const Handle = ({ onPress }: { onPress?: () => void }) => {
  const { t } = useTranslation();
  // The comparison below is with false itself, so an undefined earlier value does not count as
  // coming from another tab.
  const onMap = useSelect(({ route }) => route === ROUTES.maps);
  // The handle shows when somebody comes to the map from another tab.
  const shown = Hooks.usePrevious(onMap) === false && onMap;
  // Made once by the initializer and kept; a new value at each render would lose the running fade.
  const [opacity] = useState(() => new Animated.Value(0));
  // Fades within 100 ms, and only to 0.35, so that the map can be seen through the handle.
  useEffect(() => {
    Animated.timing(opacity, { toValue: shown ? 0.35 : 0, duration: 100, useNativeDriver: nativeDriver }).start();
  }, [opacity, shown]);

  // Something fully transparent would still take touches and be read aloud, so both are turned off
  // while the handle is not shown.
  return (
    <Animated.View style={[styles.handle, { opacity }]} pointerEvents={shown ? 'auto' : 'none'} aria-hidden={!shown}>
      <Pressable role="button" aria-label={t('controlCenter:title')} disabled={!shown} onPress={onPress} style={styles.grip}>
        <SvgUri width={20} height={20} svgXmlData={CommonIcons.chevronDown(QM_GREEN)} />
      </Pressable>
    </Animated.View>
  );
};

type Properties = ScreenProps & { map: RefObject<MapScreen | null> };

export const TabBar = ({ map, panHandlers, onToggleControlCenter }: Properties) => {
  const { t } = useTranslation();
  const theme = useSelect((current) => current.theme);
  // hideCommand takes effect only on the settings pages; elsewhere the bar stays.
  const hidden = useSelect(({ hideCommand, route }) => hideCommand && isAt(route, ROUTES.settings));
  const [prompt, setPrompt] = useState<Prompt>();

  // For the files tab it asks only if there are new files, otherwise the long press does nothing.
  // For the map tab it acts only while the map is the current route, and hands the press to the
  // map screen if one is mounted. The groups tab asks each time.
  const pressLong = (route: string) => {
    if (route === ROUTES.files && hasNewFiles()) setPrompt('files');
    else if (route === ROUTES.maps && state().route === ROUTES.maps) map.current?.onLongPress();
    else if (route === ROUTES.groups) setPrompt('all');
  };
  const close = () => setPrompt(undefined);

  // The modal stands outside the condition, so it remains mounted when the bar is hidden.
  return (
    <>
      {!hidden && (
        <View style={styles.wrapper} pointerEvents="box-none" {...panHandlers}>
          <View style={styles.bar} role="tablist">
            {TABS.map((tab) => (
              <TabBarButton
                key={tab.route}
                tab={tab}
                onPressIn={() => prefetch(tab.route)}
                onPress={() => dispatch(setRoute(tab.route))}
                onLongPress={() => pressLong(tab.route)}
              />
            ))}
          </View>
          <Handle onPress={onToggleControlCenter} />
        </View>
      )}
      <SelectModal
        visible={!!prompt}
        prompt={prompt && t(PROMPTS[prompt])}
        theme={theme}
        onSubmit={() => prompt && clear[prompt]() && close()}
        onRequestClose={close}
      />
    </>
  );
};

/**
 * The wrapper lies over the screen, with the handle hanging below the bar. With box-none it takes
 * no touches itself, so those beside the handle reach what is underneath.
 */
const styles = StyleSheet.create({
  wrapper: { ...fullWidth, top: 0, zIndex: 3 },
  bar: { flexDirection: 'row', height: TAB_BAR_HEIGHT, backgroundColor: '#000', overflow: 'hidden' },
  handle: { alignSelf: 'center', borderBottomStartRadius: 14, borderBottomEndRadius: 14, backgroundColor: QM_BLACK },
  grip: { alignItems: 'center', justifyContent: 'center', width: 120, height: HANDLE_HEIGHT },
});
