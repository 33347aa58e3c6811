/*
 * Speaks XMPP over a WebSocket, one XML element per frame. A client opens the stream, signs in
 * with its token, opens again, binds a device name, and after its presence receives pushes and may
 * report positions. The session belongs to the world and outlives the connection; its socket field
 * says which connection speaks for the device now. Handlers compare that field with their own
 * socket, so a replaced connection can't disturb its successor.
 */
import type { WebSocket } from 'ws';
import { report, setPresence } from '../presence';
import { isRecord, isRecords, type Feature } from '../routing';
import { chatTime, type Session, type World } from '../world';
import { element, firstIn, parse, type Xml } from '../xml';

const FRAMING = 'urn:ietf:params:xml:ns:xmpp-framing';
const SASL = 'urn:ietf:params:xml:ns:xmpp-sasl';
const BIND = 'urn:ietf:params:xml:ns:xmpp-bind';
const STREAM = 'http://etherx.jabber.org/streams';

/** Nothing reaches this device until it connects again. */
const detach = (session: Session) => Object.assign(session, { socket: undefined, send: undefined });

/** One socket from its first frame to its end. */
const converse = (world: World, socket: WebSocket) => {
  let session: Session | undefined;
  // Cuts both directions once set: send drops what goes out and the message handler ignores what
  // comes in. Nothing sets it back for this socket.
  let silent = false;

  const send = ({ xml }: Xml) => {
    if (!silent) socket.send(xml);
  };
  // The reason has to go out before the closing frame, and both before the socket closes.
  const end = (condition: string) => {
    send(element('stream:error', { 'xmlns:stream': STREAM }, element(condition, { xmlns: 'urn:ietf:params:xml:ns:xmpp-streams' })));
    send(element('close', { xmlns: FRAMING }));
    socket.close();
  };
  const isCurrent = () => session?.socket === socket;
  const device = () => `${session!.user}/${session!.resource}`;

  const authenticate = (credentials: string) => {
    // SASL PLAIN joins three parts with zero bytes: an identity to act as, the name and the
    // password. The first is skipped; the token comes as the password.
    const [, name, token] = Buffer.from(credentials, 'base64').toString().split('\0');
    // Token and user must both fit. A failed attempt also clears an earlier session, so later
    // frames are turned away until a new sign-in succeeds.
    session = [...world.sessions.values()].find(({ user, xmppToken }) => xmppToken === token && user === `${name}@${world.domain}`);
    send(session ? element('success', { xmlns: SASL }) : element('failure', { xmlns: SASL }, element('not-authorized')));
  };

  /** A phone that lost its connection comes back before the server has noticed: the newest socket of a device counts. */
  const bind = (resource: string) => {
    // Set before the search, which therefore finds this session too and clears what an earlier
    // socket left in it.
    session!.resource = resource;
    for (const other of [...world.sessions.values()].filter((one) => one.user === session!.user && one.resource === resource)) {
      const former = other.socket;
      // Detached before closing: when the old socket's close event arrives, isCurrent is false
      // there and the device isn't reported as unavailable.
      detach(other);
      // Binding again on the same connection must not close it.
      if (former !== socket) former?.close();
    }
    session!.socket = socket;
    session!.fallSilent = () => {
      silent = true;
      // Not even a close gets through, as when the phone has left the cell.
      socket.pause();
      detach(session!);
    };
  };

  const query = (frame: ReturnType<typeof parse> & object) => {
    const answer = (...children: Xml[]) =>
      send(element('iq', { xmlns: 'jabber:client', type: 'result', id: frame.getAttribute('id') }, ...children));
    if (firstIn(frame, 'bind')) {
      // A client that names no resource, or an empty one, keeps the one its session already has.
      bind(firstIn(frame, 'resource')?.textContent || session!.resource);
      answer(element('bind', { xmlns: BIND }, element('jid', {}, device())));
    } else if (firstIn(frame, 'time')) {
      answer(element('time', { xmlns: 'urn:xmpp:time' }, element('tzo', {}, '+00:00'), element('utc', {}, chatTime())));
    } else if (firstIn(frame, 'session') || firstIn(frame, 'ping')) {
      answer();
    } else {
      // Unknown queries get an error with their own id, so that the client need not wait for an
      // answer.
      const unknown = element('feature-not-implemented', { xmlns: 'urn:ietf:params:xml:ns:xmpp-stanzas' });
      const id = frame.getAttribute('id');
      send(element('iq', { xmlns: 'jabber:client', type: 'error', id }, element('error', { type: 'cancel' }, unknown)));
    }
  };

  const appear = (presence: string) => {
    // Nothing is pushed before this: the client takes the next frame for the answer it waits for.
    session!.send = presence === 'online' ? (xml) => send({ xml }) : undefined;
    // By now send is in place, or gone for a device that leaves, so pushes caused by this change
    // already follow the new state.
    setPresence(world, device(), presence);
  };

  const locate = (content: string | null, own: boolean) => {
    try {
      // Missing content becomes an empty text, which JSON.parse rejects, so it ends in the catch
      // like any other unreadable position.
      const data = JSON.parse(content ?? '');
      if (own && isRecord(data)) report(world, device(), [data]);
      else if (!own && isRecord(data) && isRecords(data.locations ?? [])) {
        // A missing list counts as an empty one, and the positions are historical only if the flag
        // is exactly true.
        report(world, device(), (data.locations ?? []) as Record<string, unknown>[], data.historical === true);
      }
    } catch {
      // A position that cannot be read has no answer in this protocol.
    }
  };

  socket.on('message', (data) => {
    if (silent) return;
    const frame = parse(String(data));
    if (!frame) return end('not-well-formed');
    if (frame.tagName === 'open') {
      send(element('open', { xmlns: FRAMING, from: world.domain, id: `s${world.nextId()}`, version: '1.0' }));
      const mechanisms = element('mechanisms', { xmlns: SASL }, element('mechanism', {}, 'PLAIN'));
      // The second opening, after sign-in, offers binding in place of the sign-in mechanisms.
      return send(element('stream:features', { 'xmlns:stream': STREAM }, session ? element('bind', { xmlns: BIND }) : mechanisms));
    }
    if (frame.tagName === 'auth') return authenticate(frame.textContent ?? '');
    if (frame.tagName === 'close') return socket.close();
    if (!session) return end('not-authorized');
    // Queries come before the check for the current socket, since the bind query is what makes
    // this socket current.
    if (frame.tagName === 'iq') return query(frame);
    if (!isCurrent()) return end('not-authorized');
    // A presence without a type, or with any other type, counts as online.
    if (frame.tagName === 'presence') appear(frame.getAttribute('type') === 'unavailable' ? 'unavailable' : 'online');
    else if (frame.tagName === 'location') locate(frame.textContent, false);
    else if (frame.tagName === 'own_location') locate(frame.textContent, true);
  });

  socket.on('close', () => {
    if (!isCurrent()) return;
    detach(session!);
    // The device name still works after detaching, which clears the socket and send alone. A
    // presence other than online is left as it is.
    if (world.presences.get(device()) === 'online') setPresence(world, device(), 'unavailable');
  });
  // "close" follows and cleans up, but an error that nobody listens to would end the server.
  socket.on('error', () => undefined);
};

export const xmpp: Feature = { sockets: { '/xmpp-websocket': converse } };
