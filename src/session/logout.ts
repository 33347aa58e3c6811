import { flushSaves } from '../core/delayedSaves';
import { nextLogin } from '../core/loginNumber';
import { noop } from '../core/utils';
import { clearState } from '../data/account/actions';
import { unsyncState } from '../data/account/sessionActions';
import { setOffline } from '../data/account/serverApi';
import { EmergencyAlertActions } from '../data/alerts/emergencyAlert';
import { endFeatures } from '../data/connection';
import { Subscriptions } from '../data/positions/subscriptions';
import { stopLocationTracking } from '../data/positions/tracking';
import { PttAdapter } from '../data/pushToTalk/adapter';
import { ServiceRegistry } from '../data/services';
import { allQueued } from '../data/transfers/queueUpload';
import { setRoute } from '../data/view/navigation';
import { ROUTES } from '../data/view/route';
import { ApiEndpoints } from '../net/endpoints';
import { stopOfflineQueue } from '../net/queue';
import { forgetDenied } from '../net/request';
import { buildEndpoint } from '../net/servers';
import { xmppEnd } from '../net/xmpp/client';
import { getServerTime } from '../net/xmpp/time';
import { CrashReporter } from '../platform/crash';
import { ServiceManager } from '../platform/service';
import { settle } from '../platform/settle';
import { dispatch, state, type Thunk } from '../store/access';
import { loggedOut, setInitialLogin } from './actions';
import { ScreenAwakeManager } from './screenAwake';
import { cancelReconnect, session } from './session';
import { AuthApi } from './sessionApi';
import { endUploadTokens } from './uploadEndpoints';

/** A service that does not end must not keep the user signed in. */
const PATIENCE = 5000;
/** Long enough to copy a film. */
export const COPYING = 30_000;

const terminateServices = async () => {
  const { VideoStream, Upload, Download } = ServiceRegistry;
  const services = [
    Subscriptions.terminate,
    PttAdapter.terminate,
    VideoStream.terminate,
    Upload.terminate,
    Download.terminate,
    endFeatures,
  ];
  await Promise.all(services.map(async (terminate) => terminate()).map((ending) => ending.catch(CrashReporter.report)));
};

const leaveServer = async (resource: string) => {
  // The user may choose another server in the meantime.
  const path = buildEndpoint(ApiEndpoints.LOG_OUT);
  await setOffline(resource).catch(noop);
  await AuthApi.logout(path);
};

/** Ends the session here and at the server, and leaves nothing running. A new log-in waits for it. */
export const logout = (): Thunk<Promise<void>> => () => {
  const { myResource } = state();
  const seenUntil = !session.newsMarked && session.seenUntil;
  dispatch(unsyncState(seenUntil || new Date(getServerTime()).toISOString(), true));
  // Only a call for help to which nobody has responded is still one at the next log-in.
  const { emergencyAlert } = state();
  if (!emergencyAlert.alert) dispatch(EmergencyAlertActions.restore({ ...emergencyAlert, events: {} }));
  // The end of the socket would set other times.
  Object.assign(session, { newsMarked: false, seenUntil: '' });
  dispatch(loggedOut());
  flushSaves();
  nextLogin();
  forgetDenied();

  session.sessionActive = false;
  cancelReconnect();
  dispatch(setInitialLogin(true));
  xmppEnd();
  const services = terminateServices();
  ServiceManager.stopService(noop);
  stopLocationTracking();
  stopOfflineQueue();
  void ScreenAwakeManager.end();
  endUploadTokens();

  const leaving = async () => {
    await settle(services, PATIENCE).catch(CrashReporter.report);
    dispatch(setRoute(ROUTES.login));
    dispatch(clearState());
  };
  const left = leaving();
  const queued = settle(allQueued(), COPYING).catch(CrashReporter.report);
  session.serverLogout = Promise.all([session.serverLogout, left, queued, leaveServer(myResource)]);
  return left;
};
