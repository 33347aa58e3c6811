import { Upward } from '../../app/sets/upward';
import { dispatch } from '../../app/store/access';
import { XmppClient } from '../xmpp/client';
import { configureListeners } from '../xmpp/listeners';
import { connect } from './connect';
import { login } from './login';
import { logout } from './logout';
import { forceReconnect, onDisconnected } from './reconnect';

configureListeners();
XmppClient.onDisconnected(onDisconnected);
Upward.logOut = () => dispatch(logout());

/** Carries a user's session with the current server, from the log-in view to the main screen and back. */
export const SessionManager = { login, connect, logout, forceReconnect };
