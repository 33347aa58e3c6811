import type { StatsReport } from '../../platform/webrtc';

export type Role = 'none' | 'lobby' | 'watcher' | 'broadcaster';

/** Somebody at one device, as the signalling service knows it. */
export interface StreamMember {
  /** The device's socket: another one after each reconnection. */
  id: string;
  /** The full JID of the device. */
  userId: string;
  /** "none" tells that the member has left. */
  role: Role;
}
/** By socket. */
export type Membership = Record<string, StreamMember>;

export interface StreamListeners {
  onConnectionState?: (state: string, sid?: string) => void;
  onKicked?: () => void;
  onLimitUpdate?: (limit: number) => void;
  onMembershipUpdate?: (membership: Membership) => void;
  onStreamUpdate?: (stream: MediaStream | null) => void;
}

interface PeerStats {
  signalId: string;
  remoteSignalId?: string | null;
}
export type BroadcasterData = { peerConnections: string[]; peerConnection?: StatsReport };
export type StreamStats = (PeerStats & { role: 1; data?: StatsReport }) | (PeerStats & { role: 2; data: BroadcasterData });
