import { flushSaves } from '../core/delayedSaves';
import { bringLogOut } from '../data/account/endSession';
import { closeSubscriptions, openSubscriptions } from '../data/positions/subscriptions';
import { forgetOpened } from '../data/files/folders';
import { allQueued } from '../data/transfers/queueUpload';
import { ServiceRegistry } from '../data/services';
import { startWork } from '../data/work';
import { XmppClient } from '../net/xmpp/client';
import { AppState } from '../platform/appState';
import { settle } from '../platform/settle';
import { dispatch } from '../store/access';
import { connect } from './connect';
import './elsewhere';
import { login } from './login';
import { COPYING, logout } from './logout';
import { forceReconnect, onDisconnected } from './reconnect';

startWork();
XmppClient.listen({ disconnected: onDisconnected });
bringLogOut(() => void dispatch(logout()));
AppState.add((state) => {
  if (state === 'background') {
    closeSubscriptions();
    // The system may end the app without another word, and a browser the page.
    flushSaves();
  }
  if (state !== 'active') return;
  openSubscriptions();
  ServiceRegistry.Notification.clearContentNotification();
});
// The app may have come into sight before this was there.
if (AppState.current() === 'active') ServiceRegistry.Notification.clearContentNotification();

/** The files that the account has opened on this device go with it. */
const forget = () => forgetOpened(settle(allQueued(), COPYING));

/** Carries a user's session with the current server, from the log-in view to the main screen and back. */
export const SessionManager = { login, connect, logout, forget, forceReconnect };
