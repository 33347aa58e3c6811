import type { InviteMap } from '../data/sets/types';
import type { AuthState } from '../data/storedSettings';
import { state } from '../store/access';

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
  /** The app has a screen. */
  isShown: true,
  /** Takes a log-in without one from the questions about permissions to its session. */
  goOnUnseen: undefined as (() => Promise<void>) | undefined,
  /** A signed-in session is wanted: a socket that closes is opened again. */
  sessionActive: false,
  /** How often a socket has closed: what was begun before the last time is over. */
  closings: 0,
  /** A connect has failed since the last log-in, perhaps because the server has ended that log-in. */
  loginIsStale: false,
  /** What came while the connection was lost has been marked as new. */
  newsMarked: false,
  /** While the connection is lost: what came until then has been seen, by the server's clock. */
  seenUntil: '',
  /** The invitations that there were when it was lost. */
  invitesSeen: {} as InviteMap,
  justReconnected: true,
  /** How often the server has refused what is saved since it last let the user in. */
  refusals: 0,
  /** Another page of this browser has the session, until somebody wants it here. */
  isElsewhere: false,
  /** The next attempt to bring the session back, while one is planned. */
  reconnectTimer: undefined as ReturnType<typeof setTimeout> | undefined,
  username: '',
  xmppDomain: '',
  xmppToken: '',
  loginCallbacks: undefined as LoginCallbacks | undefined,
  /** The last log-out. A new log-in waits for it, or it would lose its new cookie. */
  serverLogout: undefined as Promise<unknown> | undefined,
};

export const cancelReconnect = () => {
  clearTimeout(session.reconnectTimer);
  session.reconnectTimer = undefined;
};

/** From the first connect to the log-out, also while the connection is lost. */
export const isSignedIn = () => !state().initialLogin;
