import { sameLogin } from '../../app/loginNumber';
import { state as store } from '../../app/store/access';
import { DOMParser, type Document } from '../../app/xml';
import { ServerRegistry } from '../rest/servers';
import { closeSubscriptions, openSubscriptions } from '../subscriptions';
import { all, attribute } from './elements';
import { handleFrame } from './frames';
import { deliverPushes } from './pushes';
import { stanzas } from './stanzas';
import { getServerTime } from './time';

/** How far the socket has come; what each state waits for stands in `handshake`. */
type XmppConnectionState =
  | 'init'
  | 'waiting_auth_challenge'
  | 'waiting_auth_response'
  | 'waiting_bind'
  | 'waiting_bind_result'
  | 'waiting_start_session_result'
  | 'connected';

/** One socket from its creation to its close. */
type Connection = {
  username: string;
  token: string;
  domain: string;
  resource: string;
  socket: WebSocket;
  state: XmppConnectionState;
  /** Whether anything has come since the last ping. */
  heard: boolean;
  lastHeard: number;
  sameLogin: () => boolean;
  complete: () => void;
  fail: () => void;
};

const STEP = 10_000;
const PING = 60_000;
const PRESENCE_REFRESH = 300_000;

let connection: Connection | undefined;
let onDisconnected: (since: number) => void = () => {};
let timeRequested = NaN;
let step: ReturnType<typeof setTimeout> | undefined;
let ping: ReturnType<typeof setInterval> | undefined;
let presenceRefresh: ReturnType<typeof setInterval> | undefined;

const send = (stanza: string) => {
  if (connection?.socket.readyState !== WebSocket.OPEN) return false;
  connection.socket.send(stanza);
  return true;
};
const sendWhenConnected = (stanza: string) => XmppClient.isConnected() && send(stanza);

const stopTimers = () => {
  clearTimeout(step);
  clearInterval(ping);
  clearInterval(presenceRefresh);
};

const end = () => {
  const ended = connection;
  connection = undefined;
  stopTimers();
  closeSubscriptions();
  ended?.fail();
};

const disconnected = (since = Date.now()) => {
  deliverPushes();
  end();
  onDisconnected(getServerTime(since));
};

/** A dead link reports the close of its socket minutes later, so nobody waits for it. */
const giveUp = (since?: number) => {
  xmppClose();
  disconnected(since);
};

const awaitStep = () => {
  clearTimeout(step);
  step = setTimeout(() => giveUp(), STEP);
};

/** Every server answers a ping, so a link on which nothing at all has come since the last one is dead. */
const checkLink = () => {
  if (!connection?.heard) return giveUp(connection?.lastHeard);
  connection.heard = false;
  send(stanzas.ping());
};

const advance = (state: XmppConnectionState, stanza: string) => {
  connection!.state = state;
  send(stanza);
};

const hasOne = (frame: Document, name: string) => all(frame, name).length === 1;
const isResult = (frame: Document) => hasOne(frame, 'iq') && attribute(all(frame, 'iq')[0], 'type') === 'result';

/** A frame without what is awaited changes nothing, unless it refuses the log-in. */
const handshake: Partial<Record<XmppConnectionState, (frame: Document, current: Connection) => void>> = {
  waiting_auth_challenge: (frame, { username, token }) => {
    const mechanisms = all(frame, 'mechanism').map(({ textContent }) => textContent);
    if (mechanisms.includes('PLAIN')) advance('waiting_auth_response', stanzas.auth(username, token));
  },
  waiting_auth_response: (frame, { domain }) => {
    if (hasOne(frame, 'success')) advance('waiting_bind', stanzas.open(domain));
    else xmppClose();
  },
  waiting_bind: (frame, { resource }) => {
    if (hasOne(frame, 'bind')) advance('waiting_bind_result', stanzas.bind(resource));
  },
  waiting_bind_result: (frame, { domain }) => {
    if (isResult(frame)) advance('waiting_start_session_result', stanzas.session(domain));
  },
  waiting_start_session_result: (frame, { complete }) => {
    if (isResult(frame)) advance('connected', stanzas.available());
    stopTimers();
    ping = setInterval(checkLink, PING);
    presenceRefresh = setInterval(() => sendWhenConnected(stanzas.refreshPresence()), PRESENCE_REFRESH);
    complete();
  },
};

const receive = (current: Connection, text: unknown) => {
  current.heard = true;
  current.lastHeard = Date.now();
  const frame = new DOMParser().parseFromString(String(text));
  if (frame.documentElement?.tagName === 'close') xmppClose();
  else if (current.state !== 'connected') {
    awaitStep();
    handshake[current.state]?.(frame, current);
  } else if (current.sameLogin()) handleFrame(frame, current.domain, timeRequested);
};

/** Completes when the session is up, and fails with "network" whatever the reason. */
export const xmppConnect = (username: string, token: string, domain: string, resource: string) =>
  new Promise<void>((complete, reject) => {
    // A socket that is left over must not speak into the new session.
    const leftOver = connection?.socket;
    if (leftOver) end();
    leftOver?.close();

    const fail = () => reject(new Error('network'));
    let socket: WebSocket;
    try {
      socket = new WebSocket(`wss://${ServerRegistry.getServer()?.address}/xmpp-websocket`);
    } catch {
      fail();
      return disconnected();
    }
    const mine: Connection = {
      username,
      token,
      domain,
      resource,
      socket,
      state: 'init',
      heard: true,
      lastHeard: Date.now(),
      sameLogin: sameLogin(),
      complete,
      fail,
    };
    connection = mine;
    awaitStep();

    const whileCurrent =
      <E>(handle: (event: E) => void) =>
      (event: E) => {
        if (connection === mine) handle(event);
      };
    socket.onopen = whileCurrent(() => {
      awaitStep();
      advance('waiting_auth_challenge', stanzas.open(domain));
      // The server keeps them with the log-in: those that the app has opened since the last socket closed were for the former one.
      closeSubscriptions();
      openSubscriptions();
    });
    // The close follows.
    socket.onerror = whileCurrent(fail);
    socket.onclose = whileCurrent(() => disconnected());
    socket.onmessage = whileCurrent(({ data }: MessageEvent) => receive(mine, data));
  });

/** Ends the session; `onDisconnected` follows, at the latest after ten seconds. False when there is none, and nothing follows. */
export const xmppClose = () => {
  if (!connection) return false;
  stopTimers();
  send(stanzas.unavailable());
  connection.socket.close();
  awaitStep();
  return true;
};

/** Ends the session at once: for who cannot wait until the socket has closed. */
export const xmppEnd = () => {
  if (connection) giveUp();
};

export const requestServerTime = () => {
  timeRequested = Date.now();
  send(stanzas.time(store().settings.domain ?? ''));
};

export const XmppClient = {
  /** Called whenever the socket has closed, whoever closed it, with the server's time since when nothing can have come. */
  onDisconnected: (callback: typeof onDisconnected) => {
    onDisconnected = callback;
  },
  isConnected: () => connection?.state === 'connected',
  /** These two tell whether the position has gone out. */
  sendLocation: (payload: object) => sendWhenConnected(stanzas.location(payload)),
  sendOwnLocation: (record: object) => sendWhenConnected(stanzas.ownLocation(record)),
};
