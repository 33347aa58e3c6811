import { sameLogin } from '../core/loginNumber';
import { noop } from '../core/utils';
import type { AuthState } from '../data/storedSettings';
import { setRoute } from '../data/view/navigation';
import { ROUTES } from '../data/view/route';
import { CrashReporter } from '../platform/crash';
import { tellPages } from '../platform/pages';
import { ServiceManager } from '../platform/service';
import { dispatch, state, type Thunk } from '../store/access';
import { connecting, FirstLogin, loginFailure, openElsewhere } from './actions';
import { createLoginPayload, currentAuth } from './credentials';
import { auth } from './login';
import { LoginException } from './loginErrors';
import { renewRefused } from './openid';
import { cancelReconnect, session } from './session';
import { runSteps } from './steps';

/** Signs in with tokens that the provider has renewed. */
const renewed = async (saved: AuthState, refusal: unknown) => {
  const fresh = await renewRefused(saved, refusal, session.loginCallbacks!.reauthenticate);
  return dispatch(auth(createLoginPayload(fresh)));
};

/** The server may have ended the log-in while somebody answered the questions about permissions. */
const logInAnew = async () => {
  const { isFirstLogin } = state();
  const saved = await currentAuth();
  if (saved) await dispatch(auth(createLoginPayload(saved))).catch((error) => renewed(saved, error));
  if (isFirstLogin) dispatch(FirstLogin.set(true));
};

/** Ends a connect that nobody waits for any more: cancelled, logged out, or its socket has closed. */
class Abandoned extends Error {}

type Attempt = { isCurrent: () => boolean; isWanted: () => boolean };
let running: Attempt | undefined;

const begin = (): Attempt => {
  const isCurrent = sameLogin();
  const { closings } = session;
  return { isCurrent, isWanted: () => isCurrent() && session.closings === closings && state().authentication.status !== 'disconnected' };
};

const fillStore = (isWanted: () => boolean) => {
  const wait = async <T>(work: Promise<T>) => {
    const result = await work;
    if (!isWanted()) throw new Abandoned();
    return result;
  };
  return runSteps({ isFirst: state().initialLogin, isWanted, wait });
};

/**
 * Makes a working session of a log-in. Completes with true when it stands, with false when it can be tried again, and with nothing
 * while another attempt is under way. Fails with a `LoginException` when trying again is of no use.
 */
export const connect = (): Thunk<Promise<boolean | undefined>> => async () => {
  if (session.isElsewhere) {
    // A log-in that was under way has taken the notice away.
    dispatch(openElsewhere());
    return false;
  }
  if (running?.isWanted()) return undefined;
  tellPages('session');
  // What an earlier attempt has planned would log in again in the middle of this one, or end what it has brought about.
  cancelReconnect();
  dispatch(connecting());
  const mine = (running = begin());
  try {
    if (session.loginIsStale) await logInAnew();
    if (!mine.isWanted()) return false;
    await fillStore(mine.isWanted);
    return true;
  } catch (error) {
    if (mine.isCurrent()) session.loginIsStale = true;
    if (!mine.isWanted()) return false;
    CrashReporter.report(error);
    if (!(error instanceof LoginException) || error.code === 'NETWORK_ERROR') return false;
    session.sessionActive = false;
    ServiceManager.stopService(noop);
    dispatch(loginFailure(error));
    dispatch(setRoute(ROUTES.login));
    throw error;
  } finally {
    if (running === mine) running = undefined;
  }
};
