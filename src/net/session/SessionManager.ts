import { flushSaves } from '../../app/delayedSaves';
import { nextLogin } from '../../app/loginNumber';
import { setRoute } from '../../app/navigation';
import { clearState } from '../../app/settings';
import type { Thunk } from '../../app/store/access';
import { AuthApi, type LoginPayload } from '../rest/sessionApi';
import { loggedOut, setInitialLogin } from './actions';
import { createLoginPayload } from './credentials';
import { auth, getResource, login } from './login';
import { session, type LoginCallbacks } from './session';
import { endUploadTokens } from './uploadEndpoints';

/** Leaves the account here at once; the server hears of it as soon as it can. */
const logout = (): Thunk<Promise<void>> => async (dispatch) => {
  flushSaves();
  nextLogin();
  Object.assign(session, { sessionActive: false, loggingOut: true });
  endUploadTokens();
  dispatch(loggedOut());
  dispatch(setInitialLogin(true));
  session.serverLogout = AuthApi.logout();
  dispatch(setRoute('/login'));
  dispatch(clearState());
};

const configureListeners = (): Thunk<Promise<void>> => async () => {};

/** Carries a user's session with the current server, from the log-in view to the main screen and back. */
export const SessionManager = {
  login: (credentials: LoginPayload, callbacks: LoginCallbacks) => login(credentials, callbacks, configureListeners),
  logout,
  auth,
  getResource,
  createLoginPayload,
};
