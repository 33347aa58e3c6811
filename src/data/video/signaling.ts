import { io } from 'socket.io-client';
import { RoomManager, type RoomEvent } from './room';
import type { Membership, StreamListeners, StreamMember } from './types';

const isMember = (given: unknown): given is StreamMember => {
  const { id, userId, role } = Object(given);
  return [id, userId, role].every((field) => typeof field === 'string');
};

const membersIn = (list: unknown[]): Membership => Object.fromEntries(list.filter(isMember).map((member) => [member.id, member]));

const SHORT_PAUSE = 5000;
/** The service may be away for a whole shift, and each try wakes the phone. */
const LONGEST_PAUSE = 60_000;

/** The one connection of a log-in to the signalling service, shared by all its rooms. */
export class RTCSignalManager {
  private socket;
  private readonly rtcConfiguration: RTCConfiguration;
  private readonly rooms = new Map<string, RoomManager>();
  private nextTry?: ReturnType<typeof setTimeout>;
  private pause = SHORT_PAUSE;
  private connectedAt = 0;

  constructor(
    private signalUri: string,
    iceServers: RTCIceServer[],
    private token: string,
  ) {
    this.rtcConfiguration = { iceServers };
    this.socket = this.createSocket();
  }

  /** Takes over what a new log-in has brought: the former token has ended with its own, and the service may have moved. The rooms stay. */
  renew(signalUri: string, iceServers: RTCIceServer[], token: string) {
    this.rtcConfiguration.iceServers = iceServers;
    if (token !== this.token) this.pause = SHORT_PAUSE;
    this.token = token;
    clearTimeout(this.nextTry);
    if (signalUri !== this.signalUri) {
      this.signalUri = signalUri;
      this.socket.disconnect().off();
      this.socket = this.createSocket();
    }
    // While the socket pauses between two tries, connecting alone would do nothing.
    if (!this.socket.connected) this.socket.disconnect().connect();
  }

  /** Answers how the first attempt has gone. The socket goes on trying by itself until it is closed. */
  async connect(): Promise<[true] | [false, Error]> {
    const { socket } = this;
    if (socket.connected) {
      this.tellAll(this.connected());
      return [true];
    }
    return new Promise((resolve) => {
      socket.once('connect', () => resolve([true]));
      socket.once('connect_error', (error) => {
        resolve([false, error]);
        this.tellAll({ type: 'disconnect' });
      });
      socket.connect();
    });
  }

  close() {
    clearTimeout(this.nextTry);
    this.socket.close();
  }

  createController(roomId: string, listeners: StreamListeners) {
    const room = this.rooms.get(roomId) ?? this.createRoom(roomId);
    const controller = room.createController(listeners);
    if (this.socket.connected) room.pump(this.connected());
    return controller;
  }

  private createRoom(id: string) {
    // Without a connection nothing is kept for later: with the next one the room says anew what is wanted by then.
    const emitter =
      (event: string) =>
      (...further: unknown[]) =>
        void (this.socket.connected && this.socket.emit(event, id, ...further));
    const room = new RoomManager(id, this.rtcConfiguration, {
      lobby: emitter('lobby'),
      callJoin: emitter('call_join'),
      watcher: emitter('watcher'),
      broadcaster: emitter('broadcaster'),
      callLeave: emitter('call_leave'),
      leave: emitter('room_leave'),
      kick: emitter('call_disconnect'),
      requestCallLimit: emitter('call_limit'),
      requestMembership: emitter('call_membership'),
      sendOffer: emitter('offer'),
      sendAnswer: emitter('answer'),
      sendCandidate: emitter('candidate'),
    });
    this.rooms.set(id, room);
    return room;
  }

  /** For when Socket.IO itself gives up. */
  private tryAfter(ms: number) {
    clearTimeout(this.nextTry);
    this.nextTry = setTimeout(() => this.socket.connect(), ms);
  }

  private createSocket() {
    const auth = (give: (data: object) => void) => give({ token: this.token });
    const tell = (id: string, event: RoomEvent) => this.rooms.get(id)?.pump(event);
    const socket = io(this.signalUri, { transports: ['websocket'], autoConnect: false, auth, reconnectionDelayMax: LONGEST_PAUSE });
    socket
      .on('connect', () => {
        this.connectedAt = performance.now();
        this.tellAll(this.connected());
      })
      .on('disconnect', (reason) => {
        this.tellAll({ type: 'disconnect' });
        if (performance.now() - this.connectedAt > LONGEST_PAUSE) this.pause = SHORT_PAUSE;
        if (reason !== 'io server disconnect') return;
        this.tryAfter(this.pause);
        // With a token that has run out, the service ends the next one just as soon.
        this.pause = Math.min(2 * this.pause, LONGEST_PAUSE);
      })
      // Refused: the next log-in brings another token, and the service may have been mistaken.
      .on('connect_error', () => this.socket.active || this.tryAfter(LONGEST_PAUSE))
      .on('call_limit', ({ limit, roomId }) => tell(roomId, { type: 'call_limit', payload: { limit } }))
      .on('membership', ({ id, membership }) => tell(id, { type: 'membership_update', payload: membersIn([membership]) }))
      .on('call_membership', ({ id, membership }) =>
        tell(id, { type: 'membership_update', payload: membersIn(Object.values(membership)), isWhole: true }),
      )
      .on('offer', (id, sid, offer) => tell(id, { type: 'offer', payload: { sid, offer } }))
      .on('answer', (id, sid, sdp) => tell(id, { type: 'answer', payload: { sid, sdp } }))
      .on('candidate', (id, sid, candidate) => tell(id, { type: 'candidate', payload: { sid, candidate } }));
    return socket;
  }

  private connected(): RoomEvent {
    return { type: 'connect', payload: { sid: this.socket.id! } };
  }

  private tellAll(event: RoomEvent) {
    this.rooms.forEach((room) => room.pump(event));
  }
}
