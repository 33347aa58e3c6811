import type { OpenIdConfig, OpenIdTokens } from '../platform/openid';
import type { Permissions } from '../platform/permissionTypes';
import type { StoredSettings } from '../net/database';
import type { AppAction, State } from '../store/access';
import { setScreenAwake } from './account/screenAwake';
import { EmergencyAlertActions } from './alerts/emergencyAlert';
import { NotificationConfigActions } from './alerts/notificationConfig';
import { Camera } from './camera/settings';
import { restoreWhiteboardView } from './drawings/slices';
import { setContainersState } from './files/objectSlices';
import { setFileNameCount, setTrackedNodes, updateGeotagSettings } from './files/slices';
import type { ContainerState, NodeId } from './files/types';
import { seenByNow } from './news/seen';
import type { LocationRecord } from './positions/records';
import { setAudioConfig, setPttButtons } from './pushToTalk/devices';
import { setSettings, type PushToTalk } from './pushToTalk/slice';
import { setGroupFilters } from './sets/workspace';

type NativeState = {
  type?: 'native';
  username: string;
  password: string;
  /** A link has brought it. Until somebody has signed in with it, the app never does so by itself: its server may be a stranger's. */
  isUntried?: true;
};
export type OIDCState = { type: 'oidc'; providerId: string; config: OpenIdConfig; tokenResponse: OpenIdTokens };
/** What an account signs in with. It lies encrypted in the account's own database. */
export type AuthState = NativeState | OIDCState;

/** Whether somebody has been told why the app asks for a permission. */
type AskedFor = Partial<Record<(typeof Permissions)[keyof typeof Permissions], boolean>>;

declare module '../net/database' {
  /** Everything that the settings table of an account holds. A key that changes its meaning needs a step in `net/databaseSteps.ts`. */
  interface StoredSettings extends AskedFor {
    auth: AuthState;
    /** Of earlier versions; push-to-talk services still know some accounts by it. */
    password: string;
    containerState: ContainerState;
    /** Set → the files in it that nobody here has seen. */
    unread: Record<string, NodeId[]>;
    whiteboardViews: State['whiteboardViews'];
    notifications: State['notificationConfig'];
    emergencies: Omit<State['emergencyAlert'], 'enabled' | 'calling'>;
    geotagSettings: string;
    cameraSettings: State['camera'];
    fileNameCount: number;
    pttSettings: Partial<PushToTalk>;
    screenAwake: State['screenAwake'];
    trackingMode: State['trackingMode'];
    /** Where I was last. */
    location: LocationRecord;
  }
}

/**
 * How a slice is kept: under a key of the settings, or in a table of its own with a row for each field. `restore` brings back what was
 * kept, or the slice's start value.
 */
export type Kept<Value> = (
  { key: keyof StoredSettings; table?: undefined } | { key?: undefined; table: 'audioConfig' | 'filters' | 'pttButtons' }
) & {
  restore: (value: Value) => AppAction;
  /** What is kept of the slice, where it is not the slice as it stands. */
  part?: (value: Value, state: State) => unknown;
  /** The other slices on which that depends. */
  follows?: (keyof State)[];
  /** While this says no, the slice is not what somebody has chosen, and the account keeps what it had. */
  isChosen?: (value: Value) => boolean;
  /** For what the app notes by itself: saved after so many milliseconds without a change, and nobody is told when there is no room. */
  pause?: number;
};

/** Everything that an account keeps on this device. `encryptedStore.ts` saves it when it changes, and brings it back at a log-in. */
export const KEPT: { [Name in keyof State]?: Kept<State[Name]> } = {
  notificationConfig: { key: 'notifications', restore: NotificationConfigActions.update },
  geotagSettings: { key: 'geotagSettings', restore: (choice) => updateGeotagSettings(choice ?? 'hasLocationMapped') },
  camera: { key: 'cameraSettings', restore: Camera.hydrate },
  trackingMode: { key: 'trackingMode', restore: (mode) => ({ type: 'SET_TRACKING_MODE', mode }) },
  screenAwake: { key: 'screenAwake', restore: setScreenAwake },
  audioConfig: { table: 'audioConfig', restore: setAudioConfig },
  pttButtons: { table: 'pttButtons', restore: setPttButtons },
  pushToTalk: {
    key: 'pttSettings',
    restore: ({ enabled, softButton }) => setSettings({ enabled, softButton }),
    part: ({ enabled, softButton }) => ({ enabled, softButton }),
    // A service that goes sets both back.
    isChosen: ({ configuration }) => configuration !== null,
  },
  emergencyAlert: {
    key: 'emergencies',
    restore: EmergencyAlertActions.restore,
    // All at once: a call that is known without its alert would be lost.
    part: ({ enabled, calling, ...kept }) => kept,
    pause: 0,
  },
  groupFilters: { table: 'filters', restore: setGroupFilters, pause: 0 },
  fileNameCount: { key: 'fileNameCount', restore: setFileNameCount, pause: 0 },
  newFiles: { key: 'unread', restore: setTrackedNodes, pause: 1000 },
  containerState: {
    key: 'containerState',
    restore: setContainersState,
    part: (_, state) => seenByNow(state),
    follows: ['authentication', 'chat', 'newFiles', 'newGroups', 'newMessages', 'objects'],
    pause: 1000,
  },
  whiteboardViews: { key: 'whiteboardViews', restore: restoreWhiteboardView, pause: 1500 },
};
