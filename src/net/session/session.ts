import { state } from '../../app/store/access';
import type { AuthState } from './credentials';

export const ConnectState = { Disconnected: 0, Connecting: 1, Connected: 2 } as const;

/** What the session asks of whoever keeps the credentials. */
export type LoginCallbacks = {
  onDisconnect: () => void;
  /** Gives renewed credentials, which only a provider's tokens allow. */
  reauthenticate: (state: AuthState) => Promise<AuthState>;
  /** With `clear`, the name and the saved credentials are forgotten too. */
  signOut: (clear?: boolean) => Promise<void>;
};

/** What the log-in, the connect, the reconnect and the log-out share. */
export const session = {
  /** A signed-in session is wanted: a socket that closes is opened again. */
  sessionActive: false,
  loggingOut: false,
  /** The XMPP client's callbacks are registered. */
  listenersConfigured: false,
  justReconnected: true,
  reconnectTimer: undefined as ReturnType<typeof setTimeout> | undefined,
  connectState: ConnectState.Disconnected as (typeof ConnectState)[keyof typeof ConnectState],
  username: '',
  xmppDomain: '',
  xmppToken: '',
  loginCallbacks: undefined as LoginCallbacks | undefined,
  /** The server's part of the last log-out. A new log-in waits for it, or it would lose its new cookie. */
  serverLogout: undefined as Promise<unknown> | undefined,
};

/** From the first connect to the log-out, also while the connection is lost. */
export const isSignedIn = () => !state().initialLogin;
