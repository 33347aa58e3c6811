import { sameLogin } from '../core/loginNumber';
import { noop } from '../core/utils';
import { noteRefusedLogin } from '../data/account/endSession';
import { unsyncState } from '../data/account/sessionActions';
import { batchUpdateResources, myFullJid, updateMyResource } from '../data/positions/resources';
import type { ResourceUpdate } from '../data/positions/slices';
import { PttAdapter } from '../data/pushToTalk/adapter';
import type { AuthState } from '../data/storedSettings';
import { i18n } from '../i18n';
import { ApiEndpoints } from '../net/endpoints';
import { fetchWithTimeout, get, onSignedOut } from '../net/request';
import { buildEndpoint } from '../net/servers';
import { xmppClose, XmppClient } from '../net/xmpp/client';
import { CrashReporter } from '../platform/crash';
import { Events } from '../platform/events';
import { onNetwork } from '../platform/network';
import { dispatch, state } from '../store/access';
import { disconnected, reconnectComplete, reconnecting } from './actions';
import { connect } from './connect';
import { createLoginPayload, currentAuth } from './credentials';
import { auth, tellOnce } from './login';
import { isRefusedLogin, needsFreshTokens, OIDCError, type LoginException } from './loginErrors';
import { cancelReconnect, session } from './session';

/** Whole seconds between the two, so that a server that comes back is not asked by everybody at once. */
const seconds = (least: number, most: number) => 1000 * (least + Math.floor(Math.random() * (most - least + 1)));

const reconnectAfter = (ms: number) => {
  cancelReconnect();
  session.reconnectTimer = setTimeout(() => {
    session.reconnectTimer = undefined;
    void reconnect();
  }, ms);
};

/** Since the attempt that is under way began. */
let networkFound = false;

// When a phone finds its network again, nothing is to be waited for: others do so at other moments.
onNetwork(() => {
  networkFound = true;
  if (session.reconnectTimer !== undefined) reconnectAfter(0);
});

/** As many as a browser keeps to one server. */
const CONNECTIONS = 6;
const DEAD_AFTER = 3000;

/**
 * With a link die the connections that browsers and phones keep for the next requests: try after try, the log-in would wait on another of
 * them. A question that gets no answer takes its connection with it. From a cache it would need none.
 */
const endDeadConnections = () => {
  const ask = () => fetchWithTimeout(buildEndpoint(ApiEndpoints.PRE_LOGIN), get({ cache: 'no-store' }), DEAD_AFTER).catch(noop);
  for (let i = 0; i < CONNECTIONS; i++) void ask();
};

/** Nobody knows any more who is online. */
const setAllResourcesUnavailable = () => {
  const gone = (id: string): ResourceUpdate => ({
    id,
    resource: { full_jid: id, presence: 'unavailable', timestamp: new Date().toISOString() },
  });
  const { resources } = state();
  dispatch(updateMyResource(gone(myFullJid(state()))));
  dispatch(batchUpdateResources(Object.keys(resources).flatMap((id) => (resources[id].presence === 'online' ? [gone(id)] : []))));
};

/** The socket has closed, whoever closed it. `since` is when the last thing may have come, by the server's clock. */
export const onDisconnected = (since: number) => {
  CrashReporter.breadcrumb('Disconnected');
  session.closings += 1;
  dispatch(disconnected());
  Events.emit('connected', false);
  const timestamp = new Date(since).toISOString();
  // An attempt that ends too early leaves it to the next one to mark what is new since the last session.
  if (session.newsMarked) {
    session.seenUntil = timestamp;
    session.invitesSeen = state().invites;
    dispatch(unsyncState(timestamp));
  } else dispatch({ type: 'UNSYNC_STATE', data: { timestamp } });
  session.newsMarked = false;
  if (!session.sessionActive || session.isElsewhere) return;
  setAllResourcesUnavailable();
  endDeadConnections();
  reconnectAfter(seconds(5, 8));
};

/** Signs in and connects with these credentials. An attempt that has come to nothing while its socket is open closes it: that brings the next one. */
const resume = async (saved: AuthState) => {
  if (!(await dispatch(auth(createLoginPayload(saved))))) return;
  const current = sameLogin();
  const { closings } = session;
  const connected = await dispatch(connect());
  if (connected) {
    session.justReconnected = true;
    PttAdapter.reconnect();
    dispatch(reconnectComplete());
  } else if (connected === false && current() && session.closings === closings) xmppClose();
};

/** Where the server no longer takes the provider's tokens, the session goes on with renewed ones, or ends with them. */
const resumeWithFreshTokens = async (saved: AuthState, current: () => boolean, refusal: unknown) => {
  if (!current() || !needsFreshTokens(refusal)) throw refusal;
  const { reauthenticate, signOut } = session.loginCallbacks!;
  const renewed = await reauthenticate(saved).catch(async (error) => {
    if (!current() || !(error instanceof OIDCError)) throw error;
    // Before the sign-out: after it, nothing runs out of sight any more.
    await tellOnce(error.message);
    if (current() && error.errorType === 'invalid_grant') await signOut(true);
    throw error;
  });
  if (current()) await resume(renewed);
};

const LONGEST_PAUSE = 10 * 60_000;

/** The password has been changed elsewhere, or the account is locked: a server may lock out who goes on asking. */
const pauseAfterRefusal = ({ code, message }: LoginException) => {
  // Whoever is signed out for it has been told before.
  void tellOnce(code === 'INCORRECT_CREDENTIALS' ? i18n.t('mobile:invalidPass') : message).finally(noteRefusedLogin);
  return Math.min(LONGEST_PAUSE, seconds(20, 25) * 2 ** session.refusals);
};

/** Brings a lost session back; tries again and again until it stands, or until the user signs out. */
export const reconnect = async () => {
  if (!session.sessionActive || session.isElsewhere) return;
  const current = sameLogin();
  networkFound = false;
  dispatch(reconnecting());
  try {
    const saved = await currentAuth();
    if (!saved) throw new Error('Nothing is saved to sign in with');
    if (current()) await resume(saved).catch((error) => resumeWithFreshTokens(saved, current, error));
  } catch (error) {
    if (!current()) return;
    // One that began on the former network says nothing about this one.
    if (networkFound) return reconnectAfter(0);
    if (isRefusedLogin(error)) return reconnectAfter(pauseAfterRefusal(error));
    reconnectAfter(session.justReconnected ? 10_000 : seconds(20, 25));
    session.justReconnected = false;
  }
};

/** Closes the connection, so that a new one is made with what is saved by now. */
export const forceReconnect = () => void xmppClose();

const [FIRST_RENEWAL, LAST_RENEWAL] = [30_000, 10 * 60_000];
let renewal = { at: -Infinity, pause: 0 };

// Where it does not help, something else is wrong, and each log-in loads the whole organisation: so each waits twice as long as the last.
onSignedOut(() => {
  const now = performance.now();
  const since = now - renewal.at;
  if (!XmppClient.isConnected() || since < renewal.pause) return;
  renewal = { at: now, pause: since > 2 * LAST_RENEWAL ? FIRST_RENEWAL : Math.min(2 * renewal.pause, LAST_RENEWAL) };
  forceReconnect();
});
