/*
 * Stands in for React Native's smaller system modules, such as flags, clocks, screen, app state,
 * direction and errors. Many answers are constants or functions that do nothing; others read the
 * device or the activity when they are called. News goes the other way, as events emitted when the
 * device turns or the activity changes. Work that the app leaves for later goes back in through
 * engine.enter.
 */
import memoize from 'lodash/memoize';
import type { App } from '../app';
import type { Method } from '../engine';
import type { Methods } from '../reactBridge';
import { packageFolder, read } from '../sources';

const nothing = () => {};
const silent = (...names: string[]): Methods => Object.fromEntries(names.map((name) => [name, nothing]));
const constants = (values: object): Methods => ({ getConstants: () => values });

/** As React Native is built for the phone. */
const featureFlags = memoize(() => {
  const source = read(`${packageFolder('react-native')}/ReactCommon/react/featureflags/ReactNativeFeatureFlagsDefaults.h`);
  // 'bool someFlag() override { return false; }' gives the name someFlag and the text 'false',
  // which JSON.parse turns into a truth value below. Flags of other types than bool and double are
  // not matched.
  const flags = [...source.matchAll(/(?:bool|double) (\w+)\(\) override \{\s*return ([\w.]+);/g)];
  const newArchitecture = [
    'enableBridgelessArchitecture',
    'enableFabricRenderer',
    'useTurboModules',
    'useNativeViewConfigsInBridgelessMode',
  ];
  // The new architecture comes after the defaults, since the later of two equal names wins.
  return Object.fromEntries([...flags.map(([, name, value]) => [name, JSON.parse(value)]), ...newArchitecture.map((name) => [name, true])]);
});

export const system = ({ device, activity, engine, tasks, emit, ended, log, fail }: App): Record<string, Methods> => {
  // The window's measures are multiplied by its scale: 400 by 800 at scale 2 gives 800 by 1600
  // pixels and a density of 320. Window and screen are one and the same here.
  const dimensions = () => {
    const { width, height, scale } = device.window;
    const pixels = { width: width * scale, height: height * scale, scale, fontScale: 1, densityDpi: 160 * scale };
    return { windowPhysicalPixels: pixels, screenPhysicalPixels: pixels };
  };
  const turning = device.turns.add(() => {
    emit('didUpdateDimensions', dimensions());
    // A square window counts as portrait.
    emit('namedOrientationDidChange', { name: device.window.width > device.window.height ? 'landscape-primary' : 'portrait-primary' });
  });
  ended.add(() => turning.remove());
  const state = () => (activity.isSeen() ? 'active' : 'background');
  activity.changes.add(() => {
    // Once the activity is gone, its changes are no longer told.
    if (activity.exists()) emit('appStateDidChange', { app_state: state() });
  });
  return {
    NativeReactNativeFeatureFlagsCxx: Object.fromEntries(Object.entries(featureFlags()).map(([name, value]) => [name, () => value])),
    NativeMicrotasksCxx: { queueMicrotask: (work: Method) => queueMicrotask(() => engine.enter(work)) },
    NativeIdleCallbacksCxx: {
      // Node's timer is an object, so it is made a number that the app can hold and clearTimeout
      // still understands. The work is told that it has 50 ms, however often it asks.
      requestIdleCallback: (work: Method) =>
        Number(setTimeout(() => engine.enter(() => work(engine.toApp({ didTimeout: false, timeRemaining: () => 50 }))))),
      cancelIdleCallback: (id: number) => clearTimeout(id),
    },
    NativePerformanceCxx: {
      now: () => performance.now(),
      timeOrigin: () => performance.timeOrigin,
      getSupportedPerformanceEntryTypes: () => [],
    },
    PlatformConstants: constants({
      reactNativeVersion: { major: 0, minor: 86, patch: 3, prerelease: null },
      Version: 35,
      Release: '15',
      Model: 'Stand-in',
      uiMode: 'normal',
    }),
    SourceCode: constants({ scriptURL: 'assets://index.android.bundle' }),
    DeviceInfo: { getConstants: () => ({ Dimensions: dimensions(), isEdgeToEdge: true }) },
    AppState: {
      ...constants({ initialAppState: state() }),
      // Read anew at each call, while initialAppState keeps what held when the modules were made.
      getCurrentAppState: (done: Method) => done({ app_state: state() }),
      ...silent('addListener', 'removeListeners'),
    },
    Appearance: { getColorScheme: () => 'dark', ...silent('addListener', 'removeListeners', 'setColorScheme') },
    I18nManager: {
      getConstants: () => ({ isRTL: device.isRightToLeft(), doLeftAndRightSwapInRTL: true }),
      allowRTL: (allows: boolean) => void (device.direction.allowsRtl = allows),
      forceRTL: (forces: boolean) => void (device.direction.forcesRtl = forces),
    },
    StatusBarManager: {
      ...constants({ HEIGHT: 24, DEFAULT_BACKGROUND_COLOR: 0 }),
      ...silent('setStyle', 'setHidden', 'setColor', 'setTranslucent'),
    },
    AccessibilityInfo: {
      isReduceMotionEnabled: (done: Method) => done(false),
      isTouchExplorationEnabled: (done: Method) => done(false),
    },
    ExceptionsManager: {
      // Every report is logged, but only a fatal one is noted as a fault. The error that fail
      // returns is not thrown, so the app's call returns as usual.
      reportException: ({ message, isFatal }: { message: string; isFatal: boolean }) => {
        log.push(message);
        if (isFatal) fail(`This ends the app: ${message}`);
      },
    },
    IntentAndroid: {
      openURL: async (data: string) => {
        // What goTo gives back is dropped, so the app hears true whatever comes of it.
        void activity.goTo({ action: 'android.intent.action.VIEW', data });
        return true;
      },
      canOpenURL: async () => true,
      openSettings: async () => {
        void activity.goTo({ action: 'android.settings.APPLICATION_DETAILS_SETTINGS' });
        return true;
      },
    },
    HeadlessJsTaskSupport: { notifyTaskFinished: (id: number) => tasks.finish(id) },
    UIManager: {},
    RNCSafeAreaContext: constants({ initialWindowMetrics: null }),
    KeyboardObserver: silent('addListener', 'removeListeners'),
    DeviceEventManager: silent('invokeDefaultBackPressHandler'),
    SoundManager: silent('playTouchSound'),
  };
};
