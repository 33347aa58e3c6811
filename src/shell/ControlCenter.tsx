/*
 * Draws the panel that is pulled down: quick settings and toggles, the emergency button, the
 * notifications and a bar to close it. The parent owns whether it is open and closes it through
 * onClose, while the store decides whether it is drawn at all. Choosing a setting closes the panel
 * first and then shows a window in PulldownModal. That window is remembered together with the
 * route and the number of calls at its opening, and a later comparison with the present ones hides
 * it without any reset.
 */
import { useDeferredValue, useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, View, type GestureResponderHandlers } from 'react-native';
import { QM_GREEN } from '../core/colors';
import { activeWorkspace } from '../data/sets/workspaceSelectors';
import { CommonIcons } from '../icons/common';
import { useSelect } from '../store/hooks';
import { PulldownModal } from '../ui/PulldownModal';
import { SpokenTitle } from '../ui/SpokenTitle';
import { SvgUri } from '../ui/SvgUri';
import { Touch } from '../ui/Touch';
import { useBackKey } from '../ui/backKey';
import { useTalkLevel } from '../ui/talkButton';
import { ModalKind } from '../ui/modalKinds';
import { Emergency } from './Emergency';
import { HotControls } from './HotControls';
import { Notifications } from './Notifications';
import { QuickToggleControls } from './QuickToggleControls';

/**
 * The promise of onClose is awaited before a window is shown, so it has to settle once the panel
 * is closed.
 */
type Properties = { isOpen: boolean; isLandscape: boolean; panHandlers: GestureResponderHandlers; onClose: () => Promise<void> };

/** The panel that is pulled down over every screen. */
export const CombinedControlAndNotificationCenter = ({ isOpen, isLandscape, panHandlers, onClose }: Properties) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  const route = useSelect((state) => state.route);
  // Reduced to a boolean, so that the effect below runs when readiness changes and not when one
  // type of workspace follows another.
  const isReady = useSelect((state) => !!activeWorkspace(state)?.type && state.authentication.status !== 'logged out');
  const alert = useSelect(({ emergencyAlert }) => emergencyAlert.alert);
  const calls = useSelect(({ emergencyAlert }) => Object.keys(emergencyAlert.known).length);
  // Opened at 0 calls, a window stays while an alert is set, even if the count rises to 1. It is
  // hidden once the alert is cleared with the count still at 1.
  const [modal, setModal] = useState({ kind: ModalKind.None, route, calls });

  // Whoever is taken somewhere, by the response to an emergency too, wants to see it: neither the panel nor its windows stay.
  const isCurrent = modal.route === route && (!!alert || modal.calls === calls);
  // Reads the latest isOpen and onClose without making them dependencies: with isOpen among those,
  // opening the panel would run the effect and close it again at once.
  const leave = useEffectEvent(() => void (isOpen && onClose()));
  useEffect(() => leave(), [route, isReady, alert]);

  // It comes in the middle of a log-in, out of sight, so it is drawn in slices.
  const isDrawn = useDeferredValue(isReady);
  // It has its switch here, and the call for help is never covered.
  useTalkLevel(isOpen, true);
  // The hooks above have to run on every render, so the return comes after them. Readiness that
  // ends hides the panel at once; readiness that begins waits for the deferred value.
  if (!isReady || !isDrawn) return null;
  const show = (kind: ModalKind) => setModal({ kind, route, calls });
  // After the wait, show still holds the route and the count from the render in which the button
  // was pressed. If the route changes while the panel closes, the window therefore does not
  // appear.
  const open = async (kind: ModalKind) => {
    await onClose();
    show(kind);
  };
  return (
    <View style={styles.panel}>
      {isOpen && <BackKey onBack={onClose} />}
      <SpokenTitle text={t('controlCenter:title')} />
      <View style={[styles.content, isLandscape && styles.sideBySide]}>
        <ScrollView style={isLandscape ? styles.column : styles.top}>
          <HotControls onOpen={open} />
          <QuickToggleControls onClose={onClose} />
        </ScrollView>
        <View style={isLandscape ? styles.beside : styles.alerts}>
          <Emergency isShown={isOpen} onSent={onClose} />
          <Notifications />
        </View>
      </View>
      <CloseBar panHandlers={panHandlers} onClose={onClose} />
      <PulldownModal
        modal={modal.kind}
        visible={isCurrent && modal.kind !== ModalKind.None}
        theme={theme}
        onClose={() => show(ModalKind.None)}
      />
    </View>
  );
};

/**
 * A hook cannot be called under a condition, but a component can be mounted under one: this way
 * the back key is handled only while the panel is open.
 */
const BackKey = ({ onBack }: { onBack: () => void }) => {
  useBackKey(onBack);
  return null;
};

/**
 * The pan handlers lie on the whole bar, so a drag may also begin beside the button, which takes
 * only 70% of the width.
 */
const CloseBar = ({ panHandlers, onClose }: Pick<Properties, 'panHandlers' | 'onClose'>) => {
  const { t } = useTranslation();
  return (
    <View style={styles.closeBar} {...panHandlers}>
      <Touch aria-label={t('common:actions:close')} onPress={onClose} hitSlop={HIT_SLOPE} style={styles.close}>
        <SvgUri width={20} height={20} svgXmlData={CommonIcons.chevronUp()} />
        <View style={styles.dragBar} />
      </Touch>
    </View>
  );
};

const HIT_SLOPE = { top: 20, left: 25, right: 25, bottom: 20 };

/**
 * Holds the colour alone; each style that spreads it adds the width of the one edge it wants
 * drawn.
 */
const line = { borderColor: 'rgba(255,255,255,0.3)' };
const hairline = StyleSheet.hairlineWidth;

const styles = StyleSheet.create({
  panel: { flex: 1, backgroundColor: '#000', overflow: 'hidden' },
  content: { ...line, flex: 1, borderBottomWidth: hairline },
  sideBySide: { flexDirection: 'row' },
  top: { flexGrow: 0, flexShrink: 1 },
  column: { ...line, flex: 1, borderEndWidth: hairline },
  // On a small phone what lies above gives way, and is scrolled.
  alerts: { flexGrow: 1, flexShrink: 0 },
  // The talk button stands here, too.
  beside: { flex: 1.5 },
  closeBar: { alignItems: 'center', height: 50 },
  close: { alignItems: 'center', justifyContent: 'center', gap: 6, width: '70%', height: 50 },
  dragBar: { alignSelf: 'stretch', height: 4, borderRadius: 4, backgroundColor: QM_GREEN },
});
