/*
 * Starts the app and draws the current page together with what may lie over it. Until useStart
 * turns ready, Content shows the loading screen instead of the route; after that, fetchRest loads
 * the remainder. SlidingWindow hands Content the state that moves the control centre. The rest
 * takes its cue from the store: isUrgent holds back dialogs, notices and toasts, and modalWaits
 * decides whether an open modal and an alert share the height.
 */
import { useDeferredValue, useEffect, useState, useSyncExternalStore, type ReactElement, type ReactNode } from 'react';
import { shallowEqual } from 'react-redux';
import { Animated, KeyboardAvoidingView, StatusBar, StyleSheet, useWindowDimensions, View } from 'react-native';
import { alertsNow, isUrgent, modalWaits, stripsNow, type Alert } from '../data/alerts/urgency';
import { deepLinks } from '../data/links/service';
import { noop } from '../core/utils';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { setAppForeGround } from '../data/view/slices';
import { slowWork } from '../data/view/slowWork';
import { AppState, type AppStateText } from '../platform/appState';
import { CrashReporter } from '../platform/crash';
import { directionProps } from '../platform/direction';
import { whenIdle } from '../platform/idle';
import { SafeArea } from '../platform/safeArea';
import { onIncomingUrl } from '../platform/urls';
import { loadSession } from '../session/load';
import { LoadingScreen } from '../shell/LoadingScreen';
import { Dialogs, useHasDialog } from '../ui/Dialogs';
import { KeyboardModal } from '../ui/KeyboardModal';
import { hiddenWhen } from '../ui/Layer';
import { fetchPartsWhenIdle } from '../ui/onDemand';
import { BelowModals, ModalHost } from '../ui/ModalWindow';
import { Notices } from '../ui/Notices';
import { SpokenTitle } from '../ui/SpokenTitle';
import { Spinner } from '../ui/Spinner';
import { cover, fullWidth, spinner } from '../ui/styles';
import { useTalkButton } from '../ui/talkButton';
import { handleLinkData, handleLinkingURL } from './links';
import { Overlay } from './Overlay';
import { Route } from './Route';
import { SlidingWindow, type SlidingPanel } from './SlidingWindow';
import { startUp } from './startUp';
import { ToastProvider } from './ToastProvider';

/** The part of the panel that stays out of sight when it is pulled down whole. */
const PANEL_GAP = 40;

/**
 * Any state besides these two leaves the flag as it was.
 */
const onAppStateChanged = (appState: AppStateText) => {
  if (appState === 'active') dispatch(setAppForeGround(true));
  else if (appState === 'background') dispatch(setAppForeGround(false));
};

/** What the first page does not need. */
const fetchRest = async () => {
  await whenIdle();
  // The log-in asks for it again.
  await loadSession().catch(noop);
  // Reached even when loadSession fails, because noop takes its rejection.
  await fetchPartsWhenIdle();
};

/** False until the saved values are back and the link that started the app has been followed. */
const useStart = () => {
  const [ready, setReady] = useState(false);

  useEffect(() => {
    dispatch(setAppForeGround(true));
    // Must stand before startUp is called, which passes the launch links to deepLinks; their event
    // comes back here. The finally clause ends the loading screen even if following the link
    // throws. On later links setReady(true) changes nothing.
    const links = deepLinks.observable.subscribe((event) => {
      try {
        handleLinkData(event);
      } finally {
        setReady(true);
      }
    });
    const appState = AppState.add(onAppStateChanged);
    const incoming = onIncomingUrl(handleLinkingURL);
    // True means that a link is being followed, so ready is left to the subscription above and the
    // page waits for it. False or a failure shows the page at once.
    startUp().then(
      (followsLink) => followsLink || setReady(true),
      (error) => {
        CrashReporter.report(error);
        setReady(true);
      },
    );
    return () => {
      links.unsubscribe();
      appState.remove();
      incoming.remove();
    };
  }, []);
  return ready;
};

/** Hosts every screen, the control centre and what lies over all of them, for as long as the app lives. */
export const Quelm = () => {
  const ready = useStart();
  useEffect(() => {
    if (ready) void fetchRest();
  }, [ready]);
  const theme = useSelect((state) => state.theme);

  return (
    <SafeArea role="main" style={[styles.fill, { backgroundColor: theme.bg_color }]} {...directionProps()}>
      <BelowDialogs>
        <View style={styles.fill}>
          <PushToTalk />
          <Alerts />
          <StatusBar backgroundColor={theme.bg_color} barStyle="light-content" />
          <SpokenTitle text="Quelmira" level={1} />
          <View style={styles.fill}>
            <BelowModals>
              <SlidingWindow triggerDistance={20} style={styles.window}>
                {(panel) => <Content ready={ready} panel={panel} />}
              </SlidingWindow>
            </BelowModals>
            <ModalHost />
          </View>
          <Toast />
          <Overlay name="FileSystemActionController" />
          <Modal />
          <Lifecycle />
          <Elsewhere />
        </View>
      </BelowDialogs>
    </SafeArea>
  );
};

/**
 * A closing panel counts as open until its slide has ended, and only then do page and control
 * centre swap which of them is hidden. Both are left out until ready; the status bar is not.
 */
const Content = ({ ready, panel }: { ready: boolean; panel: SlidingPanel }) => {
  // The panel lies at top -height, and translateY brings it down by up to height. In an area 800
  // high it is 760 tall: closed it spans -800 to -40, pulled down 0 to 760, so the last 40 stay
  // uncovered. Before the first layout height is 0, and Math.max keeps the panel from getting -40.
  const { panHandlers, translateY, height, isLandscape, isOpen, onClose, onToggle } = panel;
  const hidesStatusBar = useSelect((state) => state.hideStatusBar);

  return (
    <>
      {!hidesStatusBar && <Overlay name="StatusBar" panHandlers={panHandlers} onToggle={onToggle} />}
      <View style={styles.fill}>
        {!ready && <LoadingScreen />}
        {ready && (
          <View style={styles.fill} {...hiddenWhen(isOpen)}>
            <Route panHandlers={panHandlers} onToggleControlCenter={onToggle} />
          </View>
        )}
        {ready && (
          <Animated.View
            style={[fullWidth, { top: -height, height: Math.max(height - PANEL_GAP, 0), transform: [{ translateY }] }]}
            {...hiddenWhen(!isOpen)}
          >
            <Overlay name="ControlCenter" isOpen={isOpen} isLandscape={isLandscape} panHandlers={panHandlers} onClose={onClose} />
          </Animated.View>
        )}
      </View>
      <Waiting ready={ready} />
    </>
  );
};

const Waiting = ({ ready }: { ready: boolean }) => {
  const isSlow = useSyncExternalStore(slowWork.watch, slowWork.isThere);
  const loading = useSelect((state) => state.loadingSpinner) || isSlow;
  const { height } = useWindowDimensions();
  return loading || !ready ? <Spinner {...spinner({ height })} /> : null;
};

const PushToTalk = () => useTalkButton() && <Overlay name="FloatButton" />;

/**
 * Yields a boolean, so new metadata for a modal that is already open does not draw the callers
 * again.
 */
const useModal = () => useSelect(({ modalMetadata }) => !!modalMetadata);

/**
 * Built once, so a host that renders again passes the same elements and React can skip them. The
 * keys serve Strips, which returns them as a bare list.
 */
const ALERTS: Record<Alert, ReactElement> = {
  signOfLife: <Overlay key="signOfLife" name="LoneWorkerAlert" vigilanceState="pending" />,
  overdueSign: <Overlay key="overdueSign" name="LoneWorkerAlert" vigilanceState="no-response" />,
  callForHelp: <Overlay key="callForHelp" name="EmergencyAlert" />,
};

/** They take their height from everything else, menus too. Without a connection no sign of life gets through, so nothing may wait for it. */
const Strips = () => useSelect(stripsNow, shallowEqual).map((name) => ALERTS[name]);
const Alerts = () => {
  // An open modal cuts the alert down to the upper part, unless the modal waits: then it is not
  // displayed, and the alert keeps its full area.
  const modal = useModal();
  const waits = useSelect(modalWaits);
  return useSelect(alertsNow, shallowEqual).map((name) => (
    <View key={name} style={[styles.alert, modal && !waits && styles.alertAboveModal]} pointerEvents="box-none">
      {ALERTS[name]}
    </View>
  ));
};

/** Questions and notices wait for what is urgent, and are there again afterwards. */
const BelowDialogs = ({ children }: { children: ReactNode }) => {
  // While something is urgent Dialogs is not mounted, so the page must not be hidden on its
  // account, or neither could be used. The strips are measured because Notices lies outside their
  // column and has to be told where they end.
  const urgent = useSelect(isUrgent);
  const isAsked = useHasDialog();
  const [stripHeight, setStripHeight] = useState(0);
  return (
    <>
      <KeyboardAvoidingView style={styles.fill} behavior="padding" {...hiddenWhen(isAsked && !urgent)}>
        <View onLayout={({ nativeEvent }) => setStripHeight(nativeEvent.layout.height)}>
          <Strips />
        </View>
        {children}
      </KeyboardAvoidingView>
      {!urgent && <Dialogs />}
      {!urgent && <Notices below={stripHeight} />}
    </>
  );
};

const Toast = () => {
  const msg = useSelect((state) => state.toastMsg);
  const urgent = useSelect(isUrgent);
  // The key gives a new text its own ToastProvider, whose fade starts from nothing. An urgent
  // alert unmounts it without clearing toastMsg, so the notice starts over afterwards.
  return msg && !urgent ? <ToastProvider key={msg} msg={msg} /> : null;
};

/** It lies over everything, and so leaves room for an alert. Where there is none it waits, with all that was typed. */
const Modal = () => {
  const open = useModal();
  const urgent = useSelect(isUrgent);
  const waits = useSelect(modalWaits);
  if (!open) return null;
  return (
    <View style={[styles.modal, urgent && styles.modalBelowAlert, waits && styles.waiting]}>
      <KeyboardModal />
    </View>
  );
};

const Elsewhere = () => {
  const isElsewhere = useSelect(({ authentication }) => authentication.status === 'open elsewhere');
  // Whoever calls for help is heard here too.
  const isCalled = useSelect((state) => alertsNow(state).includes('callForHelp'));
  return !isCalled && isElsewhere && <Overlay name="OpenElsewhere" />;
};

const Lifecycle = () => {
  const pendingActions = useSelect((state) => state.lifecycle.pendingActions);
  // It comes in the middle of a log-in, so it is drawn in slices; an answered one goes at once.
  const drawn = useDeferredValue(pendingActions);
  // Going from [] to [a], drawn is still [], so the empty list is passed first and [a] follows
  // with the deferred render. Going from [a, b] to [b], drawn still has entries, so [b] is passed
  // at once.
  return <Overlay name="LifecyclePendingActions" pendingActions={drawn.length ? pendingActions : drawn} />;
};

/**
 * The percentages belong together: in an area 1000 high alertAboveModal ends at 400, where
 * modalBelowAlert begins. Alerts and Modal share one parent, so both refer to the same height.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  window: { flex: 1, overflow: 'hidden' },
  alert: { ...cover, zIndex: 999 },
  alertAboveModal: { bottom: '60%' },
  modal: { ...cover, zIndex: 1000 },
  modalBelowAlert: { top: '40%' },
  waiting: { display: 'none' },
});
