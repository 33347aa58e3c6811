import { CrashReporter } from '../../platform/crash';
import { createListeners } from '../../platform/subscription';
import { stopStream } from '../../platform/webrtc';
import { TamsioVisionController } from './controller';
import { Broadcast, Watch } from './peers';
import type { Membership, Role, StreamListeners } from './types';

/** What a room asks of the signalling service. */
export interface RoomEmitters {
  lobby: () => void;
  callJoin: () => void;
  watcher: () => void;
  broadcaster: () => void;
  callLeave: () => void;
  leave: () => void;
  kick: (sid: string) => void;
  requestCallLimit: () => void;
  requestMembership: () => void;
  sendOffer: (id: string, description: RTCSessionDescriptionInit) => void;
  sendAnswer: (id: string, description: RTCSessionDescriptionInit) => void;
  sendCandidate: (id: string, candidate: RTCIceCandidateInit) => void;
}

export type RoomEvent =
  | { type: 'connect'; payload: { sid: string } }
  | { type: 'disconnect' | 'kicked'; payload?: undefined }
  | { type: 'call_limit'; payload: { limit: number } }
  | { type: 'membership_update'; payload: Membership; isWhole?: true }
  | { type: 'offer'; payload: { sid: string; offer: RTCSessionDescriptionInit } }
  | { type: 'answer'; payload: { sid: string; sdp: RTCSessionDescriptionInit } }
  | { type: 'candidate'; payload: { sid: string; candidate: RTCIceCandidateInit } }
  | { type: 'stream_update'; payload: MediaStream | null };
type Picture = Extract<RoomEvent, { type: 'offer' | 'candidate' }>;

const MANAGERS = { broadcaster: Broadcast, watcher: Watch };

/** The place of this device in the room of one set, whatever screens look at it. */
export class RoomManager {
  private sid: string | null = null;
  private connectionLimit: number | null = null;
  private role: Role = 'none';
  private inCall = false;
  /** What the user has asked for and the service has not announced yet, the oldest first. On a slow line more than one can be under way. */
  private awaited: Role[] = [];
  private membership: Membership = {};
  private stream: MediaStream | null = null;
  private rtcManager: Broadcast | Watch | null = null;
  private requests: ((membership: Membership) => void)[] = [];
  /** The newest offer of each member whom the service has not named as broadcaster yet, with the candidates after it. */
  private early = new Map<string, Picture[]>();
  /** A closed room stays here for the next time, but does nothing by itself: nobody may reappear in a lobby that he has left. */
  private isOpen = false;
  /** Told in the order in which they came, the room itself first. */
  private readonly events = createListeners<RoomEvent>();

  constructor(
    readonly id: string,
    private readonly rtcConfiguration: RTCConfiguration,
    private readonly actions: RoomEmitters,
  ) {
    this.events.add((event) => this.handle(event));
  }

  pump(event: RoomEvent) {
    this.events.emit(event);
  }

  createController(listeners: StreamListeners) {
    this.isOpen = true;
    const subscription = this.events.add((event) => this.tell(listeners, event));
    const close = () => {
      subscription.remove();
      this.close();
    };
    const wish = (role: Role) => {
      if (role !== this.role) this.awaited.push(role);
      this.setRole(role);
    };
    return new TamsioVisionController(this.connectionLimit, {
      close,
      getStats: (request) => this.getStats(request),
      kick: this.actions.kick,
      replaceStream: (stream) => {
        this.replaceStream(stream);
        // The broadcast may have ended while the camera opened.
        wish('broadcaster');
      },
      requestMembership: () => this.requestMembership(),
      setRole: wish,
      setStream: (stream) => this.setStream(stream),
    });
  }

  private close() {
    this.isOpen = false;
    this.setRole('none');
  }

  private setRole(role: Role, { force = false, silent = false } = {}) {
    if (role === this.role && !force) return;
    this.role = role;
    this.changeManager();
    if (silent) return;
    if (role === 'none') return this.actions.leave();
    if (role === 'lobby') {
      this.actions.lobby();
      if (this.inCall) this.actions.callLeave();
      this.inCall = false;
      return;
    }
    if (!this.inCall) this.actions.callJoin();
    this.inCall = true;
    this.actions[role]();
    // Those who watch already get the pictures at once.
    if (role === 'broadcaster') this.rtcManager?.onMembershipUpdate(this.membership);
  }

  private changeManager() {
    const { role, sid, actions } = this;
    if (this.rtcManager) this.rtcManager.close();
    else if (role !== 'broadcaster') this.stopUnsent();
    this.rtcManager = null;
    this.early.clear();
    // What was shown has ended with its links; a broadcaster brings a stream.
    if (role !== 'broadcaster') this.setStream(null);
    if (role === 'none' || role === 'lobby' || !sid) return;
    this.rtcManager = new MANAGERS[role](sid, this.stream, this.rtcConfiguration, {
      shouldReconnect: (id) => this.role === 'broadcaster' && this.membership[id]?.role === 'watcher',
      setStream: (stream) => this.setStream(stream),
      sendOffer: actions.sendOffer,
      sendAnswer: actions.sendAnswer,
      sendCandidate: actions.sendCandidate,
    });
  }

  private setStream(stream: MediaStream | null) {
    this.pump({ type: 'stream_update', payload: stream });
  }

  private replaceStream(stream: MediaStream) {
    if (this.rtcManager instanceof Broadcast) this.rtcManager.replaceStream(stream);
    else this.stopUnsent();
    this.setStream(stream);
  }

  /** What is recorded while there is no connection belongs to no manager that would switch it off. */
  private stopUnsent() {
    if (!this.rtcManager && this.stream) stopStream(this.stream);
  }

  private requestMembership() {
    this.actions.requestMembership();
    return new Promise<Membership>((resolve) => this.requests.push(resolve));
  }

  private async getStats(request?: string | null) {
    return this.rtcManager?.getStats(request);
  }

  private handle(event: RoomEvent) {
    const { rtcManager } = this;
    switch (event.type) {
      case 'connect':
        return this.enter(event.payload.sid);
      case 'disconnect':
        this.sid = null;
        return;
      case 'call_limit':
        this.connectionLimit = event.payload.limit;
        return;
      case 'membership_update':
        return this.updateMembership(event.payload, event.isWhole);
      case 'stream_update':
        this.stream = event.payload;
        return;
      case 'answer':
        if (rtcManager instanceof Broadcast) rtcManager.onAnswer(event.payload.sid, event.payload.sdp);
        return;
      case 'offer':
      case 'candidate':
        if (rtcManager instanceof Watch && this.membership[event.payload.sid]?.role !== 'broadcaster') return this.keep(event);
        return this.receive(event);
    }
  }

  /** Everybody in the room can send pictures, but only the broadcaster's are shown. They can be faster than the news of who that is. */
  private keep(picture: Picture) {
    const { sid } = picture.payload;
    if (picture.type === 'offer') this.early.set(sid, [picture]);
    else this.early.get(sid)?.push(picture);
  }

  private receive({ type, payload }: Picture) {
    const { rtcManager } = this;
    // One without a link must not keep the events after it from their work.
    if (type === 'candidate') rtcManager?.onCandidate(payload.sid, payload.candidate).catch(CrashReporter.report);
    else if (rtcManager instanceof Watch) rtcManager.onOffer(payload.sid, payload.offer);
  }

  /** Comes into the room, at first and with each new connection. */
  private enter(sid: string) {
    if (!this.isOpen) return;
    const isNew = sid !== this.sid;
    const isWished = isNew && this.awaited.at(-1) === this.role;
    this.sid = sid;
    // On the same connection the service still tells of what was wished before.
    if (isNew) this.awaited = [];
    // The service lets nobody into a call who has not been in its lobby, and "Join" may be pressed at once.
    if (isWished && this.role !== 'lobby') this.joinAgain();
    else if (isNew || this.role === 'none') this.askForLobby();
    this.membership = {};
    this.actions.requestCallLimit();
    void this.requestMembership().then((membership) => {
      // The service does not know the new connection as the one that was in the call.
      if (this.isOpen && this.sid === sid && !membership[sid]) this.askForLobby();
    });
  }

  /** Whoever presses "Join" before the service has answered this stays in the call. */
  private askForLobby() {
    this.awaited.push('lobby');
    this.setRole('lobby', { force: true });
  }

  /** Somebody has joined or begun to broadcast while there was no connection: the service has not let them in. */
  private joinAgain() {
    const { role } = this;
    if (role !== 'watcher' && role !== 'broadcaster') return;
    this.awaited = ['lobby', role];
    if (this.rtcManager instanceof Broadcast) {
      this.rtcManager.dropAll();
      this.rtcManager = null;
    }
    this.changeManager();
    this.actions.lobby();
    this.actions.callJoin();
    this.actions[role]();
  }

  private updateMembership(news: Membership, isWhole = false) {
    const patch = isWhole ? { ...this.missingIn(news), ...news } : news;
    this.rtcManager?.onMembershipUpdate(patch);
    const merged = { ...this.membership, ...patch };
    for (const { id, role } of Object.values(patch)) if (role === 'none') delete merged[id];
    const mine = patch[this.sid ?? ''];
    // The list is as old as the question for it, and answers no wish.
    if (mine && !isWhole) this.settle(mine.role, this.membership[mine.id]?.role);
    this.membership = merged;
    this.showBroadcaster(patch);
    if (isWhole) for (const answer of this.requests.splice(0)) answer(merged);
    this.followService(patch);
  }

  /** Whoever has left while this device was not in the room, as it would have been told. */
  private missingIn(list: Membership): Membership {
    const missing = Object.values(this.membership).filter(({ id }) => !list[id] && id !== this.sid);
    return Object.fromEntries(missing.map((member) => [member.id, { ...member, role: 'none' }]));
  }

  /** Everybody as the service has named them, and the user as he wishes to be. */
  private wishedMembership(): Membership {
    const mine = this.membership[this.sid ?? ''];
    return mine && this.awaited.length > 0 ? { ...this.membership, [mine.id]: { ...mine, role: this.role } } : this.membership;
  }

  private showBroadcaster(patch: Membership) {
    for (const { id, role } of Object.values(patch)) {
      const pictures = this.early.get(id) ?? [];
      if (role === 'broadcaster') pictures.forEach((picture) => this.receive(picture));
      if (role === 'broadcaster' || role === 'none') this.early.delete(id);
    }
  }

  private settle(role: Role, before?: Role) {
    // Somebody else has begun to broadcast, which answers no wish.
    if (before === 'broadcaster' && role === 'watcher' && this.awaited.length > 0 && this.awaited[0] !== role) return;
    const place = this.awaited.indexOf(role);
    // Something else than what was asked for: the service has decided.
    this.awaited = place < 0 ? [] : this.awaited.slice(place + 1);
  }

  /** The service has the last word on who is in the call, and on who broadcasts. */
  private followService(patch: Membership) {
    // What it says now is older than the user's last wish.
    if (this.awaited.length > 0) return;
    const mine = patch[this.sid ?? ''];
    if (mine?.role === 'lobby' && this.inCall) {
      this.inCall = false;
      this.setRole('lobby', { silent: true });
      return this.pump({ type: 'kicked' });
    }
    if (this.role !== 'broadcaster') return;
    const broadcaster = Object.values(patch).find(({ role }) => role === 'broadcaster');
    if (mine && mine.role !== 'broadcaster') this.setRole(mine.role);
    else if (broadcaster && broadcaster.id !== this.sid) this.setRole('watcher');
  }

  /** Runs after the room's own handling, so that a screen hears what the room has made of it. */
  private tell(listeners: StreamListeners, { type, payload }: RoomEvent) {
    if (type === 'connect') listeners.onConnectionState?.('connected', payload.sid);
    else if (type === 'disconnect') listeners.onConnectionState?.('disconnected');
    else if (type === 'kicked') listeners.onKicked?.();
    else if (type === 'call_limit') listeners.onLimitUpdate?.(payload.limit);
    else if (type === 'membership_update') listeners.onMembershipUpdate?.(this.wishedMembership());
    else if (type === 'stream_update') listeners.onStreamUpdate?.(this.stream);
  }
}
