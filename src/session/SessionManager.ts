import { bringLogOut } from '../data/account/endSession';
import { configureListeners } from '../data/listeners';
import { XmppClient } from '../net/xmpp/client';
import { dispatch } from '../store/access';
import { connect } from './connect';
import { login } from './login';
import { logout } from './logout';
import { forceReconnect, onDisconnected } from './reconnect';

configureListeners();
XmppClient.listen({ disconnected: onDisconnected });
bringLogOut(() => void dispatch(logout()));

/** Carries a user's session with the current server, from the log-in view to the main screen and back. */
export const SessionManager = { login, connect, logout, forceReconnect };
