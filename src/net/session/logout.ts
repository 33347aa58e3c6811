/*
 * Ends a session in two parts: here, by stopping the socket, timers, services and queues and then
 * clearing the state, and at the server, by reporting the user offline and logging out. Whatever
 * needs the old state runs before it is cleared. The caller waits for the local part alone, while
 * session.serverLogout covers both.
 */
import { flushSaves } from '../../app/delayedSaves';
import { nextLogin } from '../../app/loginNumber';
import { setRoute } from '../../app/navigation';
import { ServiceRegistry } from '../../app/services/registry';
import { clearState, unsyncState } from '../../app/settings';
import type { Thunk } from '../../app/store/access';
import { noop } from '../../app/utils';
import { CrashReporter } from '../../platform/crash';
import { ServiceManager } from '../../platform/service';
import { settle } from '../../platform/settle';
import { PttAdapter } from '../../shell/pushToTalk';
import { stopLocationTracking } from '../location/tracking';
import { stopOfflineQueue } from '../queue/queue';
import { ApiEndpoints } from '../rest/endpoints';
import { setOffline } from '../rest/serverApi';
import { buildEndpoint } from '../rest/servers';
import { AuthApi } from '../rest/sessionApi';
import { Subscriptions } from '../subscriptions';
import { xmppEnd } from '../xmpp/client';
import { loggedOut, setInitialLogin } from './actions';
import { session } from './session';
import { endUploadTokens } from './uploadEndpoints';

/** A service that does not end must not keep the user signed in. */
const PATIENCE = 5000;

const terminateServices = async () => {
  const { VideoStream, Upload, Download } = ServiceRegistry;
  const services = [Subscriptions.terminate, PttAdapter.terminate, VideoStream.terminate, Upload.terminate, Download.terminate];
  // The async wrapper turns a terminate that throws at once into a rejected promise. Each failure
  // is caught and reported by itself, so one service cannot cut short the wait for the others.
  await Promise.all(services.map(async (terminate) => terminate()).map((ending) => ending.catch(CrashReporter.report)));
};

const leaveServer = async (resource: string) => {
  // The user may choose another server in the meantime.
  const path = buildEndpoint(ApiEndpoints.LOG_OUT);
  // A failure here is swallowed, so that the log-out request is sent all the same.
  await setOffline(resource).catch(noop);
  await AuthApi.logout(path);
};

/** Ends the session here and at the server, and leaves nothing running. A new log-in waits for it. */
export const logout = (): Thunk<Promise<void>> => (dispatch, getState) => {
  // Taken first, since the server still has to be told about this resource after the state is
  // gone.
  const { myResource } = getState();
  flushSaves();
  dispatch(unsyncState(new Date().toISOString(), true));
  // The end of the socket would set other times.
  session.newsMarked = false;
  nextLogin();
  dispatch(loggedOut());

  // Comes before xmppEnd, so that whatever runs when the socket ends finds the session inactive
  // and no reconnect pending.
  session.sessionActive = false;
  clearTimeout(session.reconnectTimer);
  dispatch(setInitialLogin(true));
  xmppEnd();
  const services = terminateServices();
  ServiceManager.stopService(noop);
  stopLocationTracking();
  stopOfflineQueue();
  endUploadTokens();

  const leaving = async () => {
    // A failure of this wait is reported and goes no further: the log-in view and the cleared
    // state follow in any case.
    await settle(services, PATIENCE).catch(CrashReporter.report);
    dispatch(setRoute('/login'));
    dispatch(clearState());
  };
  const left = leaving();
  // Includes the previous promise, so a second log-out does not hide a first that is still under
  // way. The call to leaveServer builds its address at once, before the log-in view can appear.
  session.serverLogout = Promise.all([session.serverLogout, left, leaveServer(myResource)]);
  return left;
};
