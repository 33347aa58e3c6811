import type { OpenIdConfig, OpenIdTokens } from '../platform/openid';
import type { Permissions } from '../platform/permissionTypes';
import type { NotificationConfig } from './alerts/notificationConfig';
import type { CameraSettings } from './camera/settings';
import type { WhiteboardView } from './drawings/slices';
import type { ContainerState, NodeId } from './files/types';
import type { LocationRecord } from './positions/records';
import type { TrackingMode } from './positions/slices';
import type { PushToTalk } from './pushToTalk/slice';

type NativeState = { type?: 'native'; username: string; password: string };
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
    whiteboardViews: Record<string, WhiteboardView>;
    notifications: NotificationConfig;
    geotagSettings: string;
    cameraSettings: CameraSettings;
    fileNameCount: number;
    pttSettings: Partial<PushToTalk>;
    screenAwake: { always: boolean; onCharge: boolean };
    trackingMode: TrackingMode;
    /** Where I was last. */
    location: LocationRecord;
  }
}
