import { closeStore } from '../data/encryptedStore';
import { stopLocationTracking } from '../data/positions/tracking';
import { stopOfflineQueue } from '../net/queue';
import { xmppEnd } from '../net/xmpp/client';
import { onSessionTaken } from '../platform/pages';
import { dispatch } from '../store/access';
import { connecting, openElsewhere } from './actions';
import { reconnect } from './reconnect';
import { cancelReconnect, isSignedIn, session } from './session';

// The pages of one browser share the device's name and the cookie: two sessions would throw each other out without end. So the page that
// was opened or touched last has the session, and the others do nothing.
onSessionTaken(() => {
  if (!session.sessionActive || session.isElsewhere) return;
  session.isElsewhere = true;
  cancelReconnect();
  closeStore();
  stopOfflineQueue();
  stopLocationTracking();
  xmppEnd();
  dispatch(openElsewhere());
});

/** Takes the session back. A first log-in goes on by itself. */
export const continueHere = () => {
  session.isElsewhere = false;
  if (isSignedIn()) void reconnect();
  else dispatch(connecting());
};
