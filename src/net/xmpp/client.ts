import { sameLogin } from '../../core/loginNumber';
import { DOMParser, type Document } from '../../core/xml';
import { ServerRegistry } from '../servers';
import { all, attribute } from './elements';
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

/** What the session hears of its socket. */
type Listeners = {
  /** A socket has opened; the log-in follows. */
  opened: () => void;
  /** Something has been pushed. `timeRequested` is when the server was last asked for its time. */
  received: (frame: Document, domain: string, timeRequested: number) => void;
  /** The socket is about to go: what it has brought has to be handed on before anybody is told of its end. */
  closing: () => void;
  /** It has gone, or makes room for another one. */
  closed: () => void;
  /** It has gone, whoever closed it. `since` is the server's time from which on nothing can have come. */
  disconnected: (since: number) => void;
};

const STEP = 10_000;
const PING = 60_000;
const PRESENCE_REFRESH = 300_000;

let connection: Connection | undefined;
const nothing = () => {};
let listeners: Listeners = { opened: nothing, received: nothing, closing: nothing, closed: nothing, disconnected: nothing };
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
  listeners.closed();
  ended?.fail();
};

const disconnected = (since = Date.now()) => {
  listeners.closing();
  end();
  listeners.disconnected(getServerTime(since));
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
  } else if (current.sameLogin()) listeners.received(frame, current.domain, timeRequested);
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
      listeners.opened();
    });
    // The close follows.
    socket.onerror = whileCurrent(fail);
    socket.onclose = whileCurrent(() => disconnected());
    socket.onmessage = whileCurrent(({ data }: MessageEvent) => receive(mine, data));
  });

/** Ends the session; `disconnected` follows, at the latest after ten seconds. False when there is none, and nothing follows. */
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

export const requestServerTime = (domain = '') => {
  timeRequested = Date.now();
  send(stanzas.time(domain));
};

export const XmppClient = {
  listen: (given: Partial<Listeners>) => {
    listeners = { ...listeners, ...given };
  },
  isConnected: () => connection?.state === 'connected',
  /** These two tell whether the position has gone out. */
  sendLocation: (payload: object) => sendWhenConnected(stanzas.location(payload)),
  sendOwnLocation: (record: object) => sendWhenConnected(stanzas.ownLocation(record)),
};
