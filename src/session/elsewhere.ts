import { Config } from '../core/deviceConfig';
import { noop } from '../core/utils';
import { closeStore } from '../data/encryptedStore';
import { hasConnection } from '../data/account/slices';
import { EmergencyAlertActions } from '../data/alerts/emergencyAlert';
import { setVigilanceState } from '../data/alerts/vigilance';
import { registerSessionWork } from '../data/connection';
import { stopLocationTracking } from '../data/positions/tracking';
import { ServiceRegistry } from '../data/services';
import { allQueued } from '../data/transfers/queueUpload';
import { startQueue, stopOfflineQueue } from '../net/queue';
import { xmppEnd } from '../net/xmpp/client';
import { leaveUnasked } from '../platform/browserPage';
import { endTimerChain, onPageNews, tellPages } from '../platform/pages';
import { UtilsModule } from '../platform/utils';
import { dispatch, state } from '../store/access';
import { connecting, openElsewhere } from './actions';
import { currentAuth } from './credentials';
import { reconnect } from './reconnect';
import { cancelReconnect, isSignedIn, session } from './session';

const LOOK_MS = 5000;
let nextLook: ReturnType<typeof setTimeout>;
let isAnswered = false;

/**
 * When the page that has the session is closed, no alarm reaches the user any more, unless they have signed out there. One that is only
 * loaded anew is back by the next look. Several pages may wait, each at its own pace: the first to continue tells the others.
 */
const continueWhenLeft = (wasLeft = false) => {
  clearTimeout(nextLook);
  isAnswered = false;
  tellPages('asked');
  const look = async () => {
    await endTimerChain();
    const [autoLogin, username] = await Promise.all(['autoLogin', 'username'].map(Config.get));
    const isLeft = !isAnswered && autoLogin === '1' && username === session.username;
    if (!session.isElsewhere) return;
    if (isLeft && wasLeft) continueHere();
    else continueWhenLeft(isLeft);
  };
  nextLook = setTimeout(look, LOOK_MS * (1 + Math.random()));
};
onPageNews('asked', () => {
  if (session.sessionActive && !session.isElsewhere) tellPages('answered');
});
onPageNews('answered', () => {
  isAnswered = true;
});

// The pages of one browser share the device's name and the cookie: two sessions would throw each other out without end. So the page that
// was opened or touched last has the session, and the others do nothing.
onPageNews('session', () => {
  isAnswered = true;
  if (!session.sessionActive || session.isElsewhere) return;
  session.isElsewhere = true;
  cancelReconnect();
  closeStore();
  stopOfflineQueue();
  stopLocationTracking();
  ServiceRegistry.Upload.terminate();
  void ServiceRegistry.VideoStream.disconnect();
  xmppEnd();
  dispatch(openElsewhere());
  continueWhenLeft();
  // A film takes a while to copy, and the other page has looked by then what there is to send.
  void allQueued().then(() => tellPages('queued'));
});
onPageNews('queued', () => {
  if (hasConnection(state())) startQueue();
});

// Whoever answers in one page must not hear the other for ever. But until the new one has alarmed by itself, nobody else does.
registerSessionWork({ connected: () => tellPages('alarmed') });
onPageNews('alarmed', () => {
  if (!session.isElsewhere) return;
  dispatch(EmergencyAlertActions.alertResponse());
  dispatch(setVigilanceState(null));
});

// Whoever waits here would come back as somebody who wanted to be forgotten, and whoever has just continued could never sign in again.
onPageNews('forgotten', async () => {
  const isMine = session.isElsewhere || !(await currentAuth().catch(noop));
  if (session.sessionActive && isMine) void leaveUnasked(UtilsModule.recreateUI);
});

/** Takes the session back. A first log-in goes on by itself. */
export const continueHere = () => {
  session.isElsewhere = false;
  // Without a connection both would try to come back, and the other one might be first.
  tellPages('session');
  if (isSignedIn()) void reconnect();
  else dispatch(connecting());
};
