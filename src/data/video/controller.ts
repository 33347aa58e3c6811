import type { Membership, Role, StreamStats } from './types';

/** What a screen can do in a room. */
interface RoomAction {
  close: () => void;
  getStats: (request?: string | null) => Promise<StreamStats | undefined>;
  kick: (sid: string) => void;
  replaceStream: (stream: MediaStream) => void;
  requestMembership: () => Promise<Membership>;
  setRole: (role: Role) => void;
  setStream: (stream: MediaStream | null) => void;
}

/** A screen's place in a room. Once it is closed, nothing but closing it again is possible. */
export class TamsioVisionController {
  constructor(
    /** How many the call holds, as far as that was known when the room was entered. */
    readonly limit: number | null,
    private roomAction: RoomAction | null,
  ) {}

  close() {
    this.roomAction?.close();
    this.roomAction = null;
  }

  watch() {
    this.room.setRole('watcher');
  }

  broadcast(stream: MediaStream) {
    // In this order, so that the first watchers get it.
    this.room.setStream(stream);
    this.room.setRole('broadcaster');
  }

  lobby() {
    this.room.setRole('lobby');
  }

  setStream(stream: MediaStream | null) {
    this.room.setStream(stream);
  }

  replaceStream(stream: MediaStream) {
    this.room.replaceStream(stream);
  }

  async getMembership() {
    return this.room.requestMembership();
  }

  kick(sid: string) {
    this.room.kick(sid);
  }

  async getStats(request?: string | null) {
    return this.room.getStats(request);
  }

  private get room() {
    if (!this.roomAction) throw new Error();
    return this.roomAction;
  }
}
