import { Config } from '../core/deviceConfig';
import { nextLogin } from '../core/loginNumber';
import { runAt } from '../core/runAt';
import { noop } from '../core/utils';
import type { DeepLinkEvent } from '../data/links/service';
import type { AuthState } from '../data/storedSettings';
import { ServerRegistry } from '../net/servers';
import { AppState } from '../platform/appState';
import { CrashReporter } from '../platform/crash';
import type { OpenIdConfig } from '../platform/openid';
import { onNetwork } from '../platform/network';
import { inTurn } from '../platform/pages';
import { ServiceManager } from '../platform/service';
import { createListeners, subscription } from '../platform/subscription';
import { dispatch } from '../store/access';
import { clearStoredAuth, createLoginPayload, currentAuth, getStoredAuth, saveAuth } from './credentials';
import { loadedSession, loadSession } from './load';
import { LoginException, OIDCError } from './loginErrors';
import { OIDCAuthService, renewRefused } from './openid';
import { isSignedIn, session } from './session';

type SignInRequest = { type: 'native'; username: string; password: string } | { type: 'oidc'; config: OpenIdConfig; providerId: string };

type Values = {
  /** What the user signs in with, or why the last sign-in failed. */
  authenticationState: AuthState | Error | null;
  /** False while the session is disconnected. */
  authorizationState: { isAuthorized: boolean } | null;
  username: string | null;
  /** The log-in goes on as soon as the server can be reached. */
  waitsForNetwork: boolean;
  /** What the last user signed in with is still being read. */
  isRestoring: boolean;
  /** The app signs the last user in by itself. */
  logsInAgain: boolean;
  /** The server of the last log-in on this device. */
  lastServer?: string;
};

const IDLE = { waitsForNetwork: false, isRestoring: false, logsInAgain: false };
const NOBODY: Values = { authenticationState: null, authorizationState: null, username: null, ...IDLE };
const RETRY_MS = 15_000;
const LOOK_MS = 60_000;

/** The network is back, or the user: out of sight the time for an answer can run out while nothing is at work. */
const onChance = (listener: () => void) => {
  const sources = [onNetwork(listener), AppState.add((state) => state === 'active' && listener())];
  return subscription(() => sources.forEach((source) => source.remove()));
};

/** Until there is a chance; a server that was away itself tells nobody, so at the latest after a while. */
const chanceOrWhile = () =>
  new Promise<void>((resolve) => {
    const end = () => {
      clearTimeout(timer);
      chance.remove();
      resolve();
    };
    const timer = setTimeout(end, RETRY_MS);
    const chance = onChance(end);
  });

const endService = () => ServiceManager.stopService(noop);

const isUsable = (value: Values['authenticationState']): value is AuthState => !!value && !(value instanceof Error);

/** Signs users in and out, and keeps what they sign in with: in use here, and encrypted on the device. */
export const createAuth = () => {
  const changes = createListeners<void>();
  /** The server that the state is for. It is never used with another one. */
  let address: string | undefined;
  let turn = 0;
  let cancelRefresh = () => {};

  /** Only the newest counts: what was begun before it neither becomes the state nor is saved. */
  const begin = () => {
    nextLogin();
    cancelRefresh();
    if (context.waitsForNetwork || context.isRestoring || context.logsInAgain) change(IDLE);
    const mine = ++turn;
    return () => mine === turn;
  };
  type Current = ReturnType<typeof begin>;

  const change = (values: Partial<Values>) => {
    context = { ...context, ...values };
    changes.emit();
  };

  /** Uses and saves this state from now on. A provider's tokens are renewed before they end. */
  const adopt = async (state: AuthState, current: Current, others: Partial<Values> = {}) => {
    change({ ...others, authenticationState: state });
    cancelRefresh();
    if (state.type === 'oidc') cancelRefresh = OIDCAuthService.scheduleTokenRefresh(state, () => void renewHere(state, current));
    if (context.username && address) await saveAuth(context.username, address, state);
  };

  /** The page of this browser that has the session renews the tokens. Another one looks now and then whether it has got it back. */
  const renewHere = async (state: AuthState, current: Current) => {
    try {
      if (!session.isElsewhere) return void (await renew(state, current));
    } catch (error) {
      // The next log-in tells the user.
      if (error instanceof OIDCError) return;
      // A provider may end a log-in for which nothing has been renewed for long, so one that fails is asked again.
    }
    if (!current()) return;
    cancelRefresh();
    cancelRefresh = runAt(Date.now() + LOOK_MS, () => void renewHere(state, current));
  };

  const renew = (state: AuthState, current: Current): Promise<AuthState> =>
    inTurn(async () => {
      if (state.type !== 'oidc') throw new Error('Reauthentication not supported for native authentication');
      // A provider takes each refresh token once, and another page may have used the one that this page knows.
      const saved = await currentAuth();
      const renewed = await OIDCAuthService.reauthenticate(saved?.type === 'oidc' ? saved : state);
      if (current()) await adopt(renewed, current);
      return renewed;
    });

  const logIn = async (state: AuthState, current: Current) => {
    const server = ServerRegistry.getServer()?.address;
    const callbacks = {
      onDisconnect: () => change({ authorizationState: { isAuthorized: false } }),
      reauthenticate: (saved: AuthState) => renew(saved, current),
      signOut,
    };
    const { login } = await loadSession();
    if (!current()) return;
    const username = await dispatch(login(createLoginPayload(state), callbacks));
    if (!username) return;
    address = server;
    void Config.set('autoLogin', '1');
    void Config.set('username', username);
    void Config.set('lastServer', server ?? '');
    const tried = state.type === 'oidc' ? state : { ...state, isUntried: undefined };
    await adopt(tried, current, { username, authorizationState: { isAuthorized: true }, lastServer: server });
    if (!session.isShown) void session.goOnUnseen?.();
  };

  /** Logs in with a state that may have lain for a while. */
  const logInAgain = async (state: AuthState, current: Current) => {
    try {
      await logIn(state, current);
    } catch (error) {
      if (!current()) throw error;
      const renewed = await renewRefused(state, error, (refused) => renew(refused, current));
      if (current()) await logIn(renewed, current);
    }
  };

  /**
   * As long as only the network is missing it tries again: on a phone that is not signed in, nobody can be warned. Whoever has just typed
   * and sees the app is told instead. The service begins now, since out of sight nothing runs without it, and the system would refuse it.
   */
  const logInWhenPossible = async (attempt: () => Promise<void>, current: Current, isTyped = false) => {
    if (current()) void ServiceManager.startService();
    while (current()) {
      let hasChance = false;
      const chance = onChance(() => (hasChance = true));
      try {
        await attempt();
        return;
      } catch (error) {
        if (!current()) throw error;
        const isUnanswered = error instanceof LoginException && error.code === 'NETWORK_ERROR';
        if (!isUnanswered || (isTyped && !hasChance && AppState.current() === 'active')) throw error;
        change({ waitsForNetwork: true });
        // An attempt that began before says nothing about the next one.
        if (!hasChance) await chanceOrWhile();
      } finally {
        chance.remove();
        if (current()) change({ waitsForNetwork: false });
      }
    }
  };

  /** Nobody is to be signed in any more. */
  const giveUp = () => {
    begin();
    endService();
  };

  /** Nothing more is tried. What is no error has been shown already, and changes nothing. */
  const showFailure = (error: unknown, current: Current) => {
    if (!current()) return;
    endService();
    if (!(error instanceof Error)) return;
    void Config.set('autoLogin', '0');
    change({ authenticationState: error, authorizationState: null });
  };

  const signIn = async (request: SignInRequest) => {
    const current = begin();
    // The provider may still know who has signed in here last, and would let anybody in by that name.
    const asksAnew = !!context.lastServer && !(context.username && context.authenticationState);
    // What was wrong the last time says nothing about this one.
    if (context.authenticationState instanceof Error) change({ authenticationState: null });
    try {
      const state = request.type === 'oidc' ? await OIDCAuthService.signIn(request, asksAnew) : request;
      await logInWhenPossible(() => logIn(state, current), current, true);
    } catch (error) {
      showFailure(error, current);
    }
  };

  /** With `clear`, nothing that the account signed in with stays on the device. */
  const signOut = async (clear = false) => {
    const manager = loadedSession();
    if (manager) void dispatch(manager.logout()).catch(CrashReporter.report);
    giveUp();
    change(clear ? NOBODY : { authorizationState: null });
    void Config.set('autoLogin', '0');
    if (!clear) return;
    void Config.set('username', '');
    await Promise.all([manager?.forget().catch(CrashReporter.report), clearStoredAuth()]);
  };

  /** Leaves the account to somebody else; it can be signed in to again later. */
  const switchUser = async () => {
    giveUp();
    change(NOBODY);
    void Config.set('autoLogin', '0');
    void Config.set('username', '');
  };

  /** The newest log-in with a saved state. */
  let again: { current: Current; done: Promise<void> } | undefined;
  const startAgain = (state: AuthState, current: Current) => {
    again = { current, done: logInWhenPossible(() => logInAgain(state, current), current) };
    return again;
  };

  /** Logs the same user in again. One that the app has begun by itself goes on, unless it waits for the network. */
  const reauthorize = async () => {
    const state = context.authenticationState;
    if (!isUsable(state)) return;
    const { current, done } = context.logsInAgain && !context.waitsForNetwork && again ? again : startAgain(state, begin());
    await done.catch((error) => showFailure(error, current));
  };

  const updatePassword = async (password: string) => {
    const state = context.authenticationState;
    if (!isUsable(state)) throw new Error('No active authentication state');
    if (state.type === 'oidc') throw new Error('Password updates only supported for native authentication');
    await adopt({ ...state, password }, () => true);
  };

  let context = { ...NOBODY, signIn, signOut, switchUser, reauthorize, updatePassword };

  const readSaved = async (server: string | undefined, current: Current): Promise<Partial<Values>> => {
    const [username, autoLogin, lastServer] = await Promise.all(['username', 'autoLogin', 'lastServer'].map(Config.get));
    change({ lastServer });
    if (!username || !current()) return {};
    const saved = server ? await getStoredAuth(username, server) : null;
    const isTried = !!saved && (saved.type === 'oidc' || !saved.isUntried);
    return { username, authenticationState: saved, logsInAgain: isTried && autoLogin === '1' };
  };

  /** At the start and when another server is chosen: brings back what its last user signed in with, and signs in with it. */
  const restore = async (server?: string) => {
    if (isSignedIn()) return;
    // A link has brought it.
    if (server && server === address && isUsable(context.authenticationState)) return;
    const current = begin();
    address = server;
    change({ authenticationState: null, authorizationState: null, isRestoring: true });
    const saved = await readSaved(server, current).catch(CrashReporter.report);
    if (!current()) return;
    change({ ...saved, isRestoring: false });
    if (!context.logsInAgain || !isUsable(context.authenticationState)) return endService();
    // The log-in view offers the state, so a refusal needs no words unless somebody has pressed meanwhile.
    await startAgain(context.authenticationState, current).done.catch(() => current() && endService());
    if (current()) change({ logsInAgain: false });
  };

  const isLastLogin = async (host: string, username: string) => {
    const [lastUser, lastServer] = await Promise.all(['username', 'lastServer'].map(Config.get));
    return host === lastServer && username.toLowerCase() === lastUser.toLowerCase();
  };

  /** Prepares the log-in that a link asks for. Who is signed in stays so. */
  const followLink = async (event: DeepLinkEvent) => {
    if (event.type !== 'server_add' || !event.payload.username) return;
    const { host, username, password } = event.payload;
    // The app signs this user in by itself, and has to go on doing so.
    if (!password && (await isLastLogin(host, username))) return;
    if (isSignedIn()) return;
    giveUp();
    // Nobody has signed in with it yet, and its server may be a stranger's.
    void Config.set('autoLogin', '0');
    void Config.set('username', username);
    if (password) {
      address = host;
      change({ username, authenticationState: { type: 'native', username, password }, authorizationState: null });
      await saveAuth(username, host, { username, password, isUntried: true });
    } else {
      // Another user's password would sign in the wrong one.
      change(username === context.username ? {} : { username, authenticationState: null });
    }
  };

  return {
    get: () => context,
    subscribe: (listener: () => void) => changes.add(listener).remove,
    restore,
    followLink,
  };
};

export type AuthContext = ReturnType<ReturnType<typeof createAuth>['get']>;
