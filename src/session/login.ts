import { Config } from '../core/deviceConfig';
import { nextLogin, sameLogin } from '../core/loginNumber';
import { uuid } from '../core/utils';
import { setLoginCredentials } from '../data/account/actions';
import { setCapabilities } from '../data/account/capabilities';
import { setResource } from '../data/positions/slices';
import { ServiceRegistry } from '../data/services';
import { deviceFailureText } from '../data/transfers/failure';
import { setRoute } from '../data/view/navigation';
import { ROUTES } from '../data/view/route';
import { i18n } from '../i18n';
import { ApiEndpoints } from '../net/endpoints';
import { noteLogin } from '../net/request';
import { buildEndpoint, ServerRegistry } from '../net/servers';
import { Alert } from '../platform/alert';
import { CrashReporter } from '../platform/crash';
import { state, type Thunk } from '../store/access';
import { connecting, connectingAuthComplete, FirstLogin, passwordMemoryAllowed } from './actions';
import { openAccount } from './credentials';
import { LoginException, OutdatedServerFailure } from './loginErrors';
import { session, type LoginCallbacks } from './session';
import { AuthApi, type LoginPayload, type LoginResult } from './sessionApi';
import { configureUploadService } from './uploadEndpoints';

const INCIDENTS_VERSION = '2.0';

/** False once somebody else signs in, the user has signed out, or another server was chosen. */
const wanted = () => {
  const current = sameLogin();
  const server = ServerRegistry.getServer()?.address;
  return () => session.sessionActive && current() && ServerRegistry.getServer()?.address === server;
};

/** Names this device to the server, by the same name at every log-in. */
export const getResource = (): Thunk<Promise<void>> => async (dispatch) => {
  const known = await Config.get('deviceId');
  const resource = known || `hh.${uuid()}`;
  dispatch(setResource(resource));
  if (!known) void Config.set('deviceId', resource);
};

let request = new AbortController();

/** One at a time: a late answer to an earlier log-in would bring that user's cookie into the new session. */
const askServer = async (...[credentials, device, reconnection]: Parameters<typeof AuthApi.login>) => {
  request.abort();
  const own = (request = new AbortController());
  try {
    return await AuthApi.login(credentials, device, reconnection, own.signal);
  } finally {
    own.abort();
  }
};

/** Until they have signed in again, no alarm reaches the user: they have to know, also with the phone in a pocket. */
export const tellOnce = async (title: string, text?: string) => {
  session.refusals += 1;
  if (session.refusals > 1) return;
  Alert.alert(title, text);
  if (!state().appInForeground) await ServiceRegistry.Notification.tellOutOfSight(title);
};

/** Signs in at the server. Completes with nothing when the answer is not wanted any more. */
export const auth =
  (credentials: LoginPayload): Thunk<Promise<LoginResult | undefined>> =>
  async (dispatch, getState) => {
    const isWanted = wanted();
    await session.serverLogout;
    if (!isWanted()) return undefined;
    const { initialLogin, myResource, appVersion, osVersion } = getState();
    const logOutPath = buildEndpoint(ApiEndpoints.LOG_OUT);
    let result: LoginResult;
    try {
      result = await askServer(credentials, { resource: myResource, appVersion, osVersion }, !initialLogin);
    } catch (error) {
      if (isWanted()) throw error;
      return undefined;
    }
    if (!isWanted()) {
      // Unless another log-in has begun to replace it, the server has to forget this session.
      if (request.signal.aborted) session.serverLogout = Promise.all([session.serverLogout, AuthApi.logout(logOutPath)]);
      return undefined;
    }
    if (result.capabilities.Incidents.Version !== INCIDENTS_VERSION) {
      const failure = new OutdatedServerFailure(i18n.t('mobile:errorOutdatedServer'), i18n.t('mobile:errorOutdatedServerDescription'));
      void tellOnce(failure.title, failure.resolution);
      throw failure;
    }
    const username = result.username ?? credentials.username;
    if (!username) throw new LoginException('SERVER_ERROR', 'The server did not tell who has signed in');

    dispatch(FirstLogin.set(result.isFirstLogin));
    dispatch(connectingAuthComplete());
    dispatch(setLoginCredentials());
    dispatch(passwordMemoryAllowed({ site: result.rememberPassword }));
    Object.assign(session, { username, xmppDomain: result.xmppDomain, xmppToken: result.tokens.xmpp, loginIsStale: false, refusals: 0 });
    noteLogin();
    configureUploadService(result.uploadEndpoint, result.tokens.auth, result.tokens.refresh);
    return result;
  };

/** A session that has been connected keeps its database. A failure is shown here, and ends the log-in at its first connect. */
const configureDatabase =
  (username: string): Thunk<Promise<void>> =>
  async (_, getState) => {
    if (!getState().initialLogin) return;
    try {
      const server = ServerRegistry.getServer();
      if (!server) throw new Error('No server is chosen');
      await openAccount(username, server.address);
    } catch (error) {
      CrashReporter.report(error);
      Alert.alert(deviceFailureText(error));
    }
  };

/**
 * Takes a user from the log-in view to the permission wizard. Completes with the account's name,
 * or with nothing when this log-in was overtaken by another one or by a log-out.
 */
export const login = (credentials: LoginPayload, callbacks: LoginCallbacks): Thunk<Promise<string | undefined>> => {
  nextLogin();
  Object.assign(session, {
    username: credentials.username ?? '',
    sessionActive: true,
    isElsewhere: false,
    loginIsStale: false,
    refusals: 0,
    loginCallbacks: callbacks,
  });
  const isWanted = wanted();

  return async (dispatch) => {
    try {
      dispatch(connecting());
      await session.serverLogout;
      await dispatch(getResource());
      const result = isWanted() ? await dispatch(auth(credentials)) : undefined;
      if (result) await dispatch(configureDatabase(session.username));
      if (!result || !isWanted()) {
        if (!session.sessionActive) dispatch(setRoute(ROUTES.login));
        return undefined;
      }
      dispatch(setRoute(ROUTES.permissions));
      dispatch(setCapabilities(result.capabilities));
      return session.username;
    } catch (error) {
      if (isWanted()) session.sessionActive = false;
      CrashReporter.report(error);
      throw error;
    }
  };
};
