import { sameLogin } from '../../core/loginNumber';
import { bareJid, isUserJid } from '../../core/jid';
import { uuid } from '../../core/utils';
import { DOMParser, first, type Document } from '../../core/xml';
import { AppState } from '../../platform/appState';
import { onNetwork } from '../../platform/network';
import { ServerRegistry } from '../servers';
import { all, attribute } from './elements';
import { watchLink } from './link';
import { stanzas } from './stanzas';
import { getServerTime, hasLostTime } from './time';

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
  link: ReturnType<typeof watchLink>;
  /** By the id of the ping behind them: who waits to hear that the server has what was sent. */
  deliveries: Map<string, (isDelivered: boolean) => void>;
  /** By the server's time. */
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
const PRESENCE_REFRESH = 300_000;

let connection: Connection | undefined;
const nothing = () => {};
let listeners: Listeners = { opened: nothing, received: nothing, closing: nothing, closed: nothing, disconnected: nothing };
let timeRequested = NaN;
let step: ReturnType<typeof setTimeout> | undefined;
let presenceRefresh: ReturnType<typeof setInterval> | undefined;

const send = (stanza: string, isQuestion = false) => {
  if (connection?.socket.readyState !== WebSocket.OPEN) return false;
  connection.socket.send(stanza);
  connection.link.sent(stanza.length, isQuestion);
  return true;
};
/** The server has something to say to it. */
const ask = (stanza: string) => send(stanza, true);
const sendWhenConnected = (stanza: string) => XmppClient.isConnected() && send(stanza);

const stopTimers = () => {
  clearTimeout(step);
  connection?.link.end();
  clearInterval(presenceRefresh);
};

const end = () => {
  const ended = connection;
  stopTimers();
  connection = undefined;
  ended?.deliveries.forEach((tell) => tell(false));
  listeners.closed();
  ended?.fail();
};

const disconnected = () => {
  // A link may have been dead for long before it closes, and what came meanwhile has not been seen.
  const since = connection?.lastHeard ?? getServerTime();
  listeners.closing();
  end();
  listeners.disconnected(since);
};

/** A dead link reports the close of its socket minutes later, so nobody waits for it. */
const giveUp = () => {
  xmppClose();
  disconnected();
};

const awaitStep = () => {
  clearTimeout(step);
  step = setTimeout(giveUp, STEP);
};

const advance = (state: XmppConnectionState, stanza: string) => {
  connection!.state = state;
  ask(stanza);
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
  waiting_start_session_result: (frame, { complete, link }) => {
    if (isResult(frame)) {
      connection!.state = 'connected';
      send(stanzas.available());
    }
    stopTimers();
    link.heard();
    presenceRefresh = setInterval(() => sendWhenConnected(stanzas.refreshPresence()), PRESENCE_REFRESH);
    complete();
  },
};

/** Servers hand on what people send each other. It may look like a push, or like an answer of the server. */
const isFromSomebodyElse = (frame: Document, { username, domain }: Connection) => {
  const from = attribute(frame.documentElement ?? undefined, 'from');
  return isUserJid(from) && from.includes('/') && bareJid(from).toLowerCase() !== `${username}@${domain}`.toLowerCase();
};

/** What the server asks, and what it answers to a ping, is this client's own affair. */
const converse = ({ documentElement: root }: Document, { link, deliveries }: Connection) => {
  if (root?.tagName !== 'iq') return;
  const [id, type] = [attribute(root, 'id'), attribute(root, 'type')];
  if (type === 'result' || type === 'error') {
    link.answered();
    deliveries.get(id)?.(true);
    deliveries.delete(id);
  }
  // A server may end a session that does not answer.
  if (type === 'get' && first(root, 'ping')) send(stanzas.pong(id, attribute(root, 'from')));
};

const receive = (current: Connection, text: unknown) => {
  const frame = new DOMParser().parseFromString(String(text));
  if (isFromSomebodyElse(frame, current)) return;
  if (frame.documentElement?.tagName === 'close') xmppClose();
  else if (current.state !== 'connected') {
    awaitStep();
    current.link.answered();
    handshake[current.state]?.(frame, current);
  } else {
    current.link.heard();
    converse(frame, current);
    if (current.sameLogin()) listeners.received(frame, current.domain, timeRequested);
    checkTime();
  }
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
      link: watchLink({ ping: () => ask(stanzas.ping()), died: giveUp }),
      deliveries: new Map(),
      lastHeard: getServerTime(),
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
    socket.onmessage = whileCurrent(({ data }: MessageEvent) => {
      receive(mine, data);
      // Not before: it may have told the server's time.
      mine.lastHeard = getServerTime();
    });
  });

const checkLink = () => {
  if (XmppClient.isConnected()) connection?.link.ask();
};
const checkTime = () => {
  if (XmppClient.isConnected() && hasLostTime()) requestServerTime(connection?.domain);
};
onNetwork(checkLink);
AppState.add((state) => {
  if (state !== 'active') return;
  checkLink();
  // Nobody sets a clock without leaving the app, and the next message carries the time.
  checkTime();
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
  timeRequested = performance.now();
  send(stanzas.time(domain));
};

export const XmppClient = {
  listen: (given: Partial<Listeners>) => {
    listeners = { ...listeners, ...given };
  },
  isConnected: () => connection?.state === 'connected',
  /** By the server's clock: everything until then has come, if there is a connection. */
  heardUntil: () => connection?.lastHeard ?? getServerTime(),
  /** Tells whether everything that was sent so far has reached the server, or the connection has ended before. */
  isDelivered: () =>
    new Promise<boolean>((resolve) => {
      const id = uuid();
      if (XmppClient.isConnected() && ask(stanzas.ping(id))) connection!.deliveries.set(id, resolve);
      else resolve(false);
    }),
  /** These two tell whether the position has gone out. */
  sendLocation: (payload: object) => sendWhenConnected(stanzas.location(payload)),
  sendOwnLocation: (record: object) => sendWhenConnected(stanzas.ownLocation(record)),
};
