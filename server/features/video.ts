import type { Server as HttpsServer } from 'node:https';
import { Server, type Socket } from 'socket.io';
import { isRecord, type Feature } from '../routing';
import type { Jid, Session, World } from '../world';

/** Small, so that a full call can be seen. */
const CALL_LIMIT = 3;

export const SIGNALLING_PATH = '/socket.io/';

/** Somebody at one device, by the socket's id; "none" tells that the member has left. */
interface Member {
  id: string;
  userId: Jid;
  role: 'none' | 'lobby' | 'watcher' | 'broadcaster';
}

/** Where the members of a set meet. Those in the call hold a place there before they have a role in it. */
interface Room {
  id: Jid;
  members: Map<string, Member>;
  inCall: Set<string>;
}

/** What this device gets to know of the signalling service: how to reach it, and who it is there. */
export const withVideoToken = (
  { signaling = [], ...others }: World['settings']['external_integrations'],
  { videoToken: token }: Session,
) => ({
  ...others,
  signaling: signaling.map((integration) => ({ ...integration, extra: { ...integration.extra, token } })),
});

const converse = (io: Server, roomOf: (id: unknown) => Room | undefined, socket: Socket, userId: Jid) => {
  const me = socket.id;
  const joined = new Set<Room>();

  /** Tells of changes alone: clients take a record that says "lobby" again for a removal. */
  const setRole = (room: Room, id: string, role: Member['role']) => {
    const member = room.members.get(id) ?? { id, userId, role: 'none' };
    if (member.role === role) return;
    const changed = { ...member, role };
    if (role === 'none') room.members.delete(id);
    else room.members.set(id, changed);
    io.to(room.id).emit('membership', { id: room.id, membership: changed });
  };

  const leave = (room: Room) => {
    joined.delete(room);
    room.inCall.delete(me);
    void socket.leave(room.id);
    setRole(room, me, 'none');
  };

  const relay = (event: string) => (room: Room, to: unknown, body: unknown) => {
    if (room.members.has(me) && room.members.has(String(to)) && isRecord(body)) io.to(String(to)).emit(event, room.id, me, body);
  };

  const events: Record<string, (room: Room, ...further: unknown[]) => void> = {
    lobby: (room) => {
      joined.add(room);
      void socket.join(room.id);
      setRole(room, me, 'lobby');
    },
    call_join: (room) => {
      if (!room.members.has(me)) return;
      if (room.inCall.size < CALL_LIMIT) room.inCall.add(me);
      else if (!room.inCall.has(me)) socket.emit('membership', { id: room.id, membership: room.members.get(me) });
    },
    watcher: (room) => {
      if (room.inCall.has(me)) setRole(room, me, 'watcher');
    },
    broadcaster: (room) => {
      if (!room.inCall.has(me)) return;
      const before = [...room.members.values()].find(({ role }) => role === 'broadcaster');
      if (before && before.id !== me) setRole(room, before.id, 'watcher');
      setRole(room, me, 'broadcaster');
    },
    call_leave: (room) => void room.inCall.delete(me),
    room_leave: leave,
    call_disconnect: (room, id) => {
      if (room.members.has(me) && room.inCall.delete(String(id))) setRole(room, String(id), 'lobby');
    },
    call_limit: ({ id }) => void socket.emit('call_limit', { limit: CALL_LIMIT, roomId: id }),
    call_membership: ({ id, members }) => void socket.emit('call_membership', { id, membership: Object.fromEntries(members) }),
    offer: relay('offer'),
    answer: relay('answer'),
    candidate: relay('candidate'),
  };
  for (const [event, handle] of Object.entries(events))
    socket.on(event, (id: unknown, ...further: unknown[]) => {
      // Whoever has been taken out of the set can still leave its room.
      const room = [...joined].find((one) => one.id === id) ?? roomOf(id);
      if (room) handle(room, ...further);
    });
  socket.on('disconnect', () => joined.forEach(leave));
};

/** The signalling service for live video; its clients speak Socket.IO. The pictures themselves go from device to device. */
const attach = (server: HttpsServer, world: World) => {
  const io = new Server(server, {
    transports: ['websocket'],
    serveClient: false,
    destroyUpgrade: false,
    allowRequest: (_, decide) => decide(null, !world.isUnreachable),
    // A link that has fallen silent is noticed within seconds.
    pingInterval: 4000,
    pingTimeout: 4000,
  });
  const rooms = new Map<Jid, Room>();
  const roomFor = (user: Jid) => (id: unknown) => {
    if (typeof id !== 'string' || !world.members.get(id)?.has(user)) return undefined;
    if (!rooms.has(id)) rooms.set(id, { id, members: new Map(), inCall: new Set() });
    return rooms.get(id);
  };

  io.use((socket, next) => {
    const { token } = socket.handshake.auth;
    const session = [...world.sessions.values()].find(({ videoToken }) => videoToken === token);
    if (!session) return next(new Error('This token is not valid'));
    // A phone that has lost its connection comes back before that is noticed here.
    session.videoSocket?.destroy();
    session.videoSocket = socket.request.socket;
    socket.data = session;
    next();
  });
  io.on('connection', (socket) => {
    const { user, resource } = socket.data as Session;
    converse(io, roomFor(user), socket, `${user}/${resource}`);
  });
  return () => void io.disconnectSockets(true);
};

export const video: Feature = { attach };
