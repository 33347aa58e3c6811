import { ServiceRegistry } from '../data/services';
import type { TamsioVisionController } from '../data/video/controller';
import type { Membership, StreamListeners, StreamMember } from '../data/video/types';
import { CrashReporter } from '../platform/crash';
import { onPageNews } from '../platform/pages';
import { createListeners } from '../platform/subscription';
import { getDisplayMedia, getUserMedia, stopStream, switchCamera } from '../platform/webrtc';

/** The statistics of a link carry the same numbers. */
export enum StreamRole {
  LOBBY,
  WATCHER,
  BROADCASTER,
}

const ROLES: Record<string, StreamRole | undefined> = {
  lobby: StreamRole.LOBBY,
  watcher: StreamRole.WATCHER,
  broadcaster: StreamRole.BROADCASTER,
};

export interface Notice {
  /** A key of the catalogue. */
  message: string;
  severity?: 'success' | 'warning' | 'error' | 'pending';
  /** After so many milliseconds it goes by itself. */
  timeout?: number;
}

type Source = 'camera' | 'screen';

export interface CallState {
  role: StreamRole;
  /** This device in the room. */
  sid: string | null;
  broadcaster: StreamMember | null;
  membership: Membership;
  limit: number | null;
  isKicked: boolean;
  isStreamMute: boolean;
  isMicMute: boolean;
  /** Only true of a broadcaster: see `isSharing`. */
  isScreenShare: boolean;
  stream: MediaStream | null;
  notification: Notice | null;
  /** What the phone has been asked for and has not given yet. Another wish of the user takes its place. */
  opening: { source: Source } | null;
}

const START: CallState = {
  role: StreamRole.LOBBY,
  sid: null,
  broadcaster: null,
  membership: {},
  limit: null,
  isKicked: false,
  isStreamMute: false,
  isMicMute: false,
  isScreenShare: false,
  stream: null,
  notification: null,
  opening: null,
};

const CONNECTED: Notice = { message: 'stream:state:connected', timeout: 2500 };
const NO_ACCESS: Notice = { message: 'stream:unableToAccess', severity: 'warning' };

/** Somebody else may have taken over meanwhile, so the flag alone does not tell. */
export const isSharing = ({ role, isScreenShare }: CallState) => role === StreamRole.BROADCASTER && isScreenShare;

const enable = (tracks: MediaStreamTrack[], enabled: boolean) => tracks.forEach((track) => (track.enabled = enabled));

/** What the user does in the call of one set, from the moment its screen opens until it closes. */
export const createCall = (channel: string) => {
  let state = START;
  let controller: TamsioVisionController | undefined;
  let isOpen = false;
  /** The stream that this device records. */
  let own: MediaStream | undefined;
  let camera: string | undefined = 'default';
  const changed = createListeners<void>();
  const set = (change: Partial<CallState>) => {
    state = { ...state, ...change };
    changed.emit();
  };

  const onConnectionState = (connection: string, sid?: string) => {
    if (connection === 'connecting') set({ notification: { message: 'stream:state:connecting' } });
    if (connection === 'connected')
      set({ sid: sid ?? null, notification: state.limit === null ? { message: 'stream:state:initialising' } : CONNECTED });
    if (connection === 'disconnected' || connection === 'closed')
      set({ notification: { message: 'stream:state:reconnecting', severity: 'warning' } });
    if (connection === 'failed') set({ notification: { message: 'stream:state:disconnected', severity: 'error' }, stream: null });
  };

  const listeners: StreamListeners = {
    onConnectionState,
    // A camera that opens only now must not bring him back.
    onKicked: () => set({ isKicked: true, opening: null }),
    onLimitUpdate: (limit) => set({ limit, notification: CONNECTED }),
    onMembershipUpdate: (membership) => {
      const broadcaster = Object.values(membership).find(({ role }) => role === 'broadcaster') ?? null;
      const role = ROLES[membership[state.sid ?? '']?.role] ?? state.role;
      set({ membership, broadcaster, role });
    },
    onStreamUpdate: (stream) => {
      // Whoever has switched the sound off does not want to hear the next stream either.
      if (stream && stream !== own) enable(stream.getAudioTracks(), !state.isStreamMute);
      set({ stream });
    },
  };

  const leave = () => {
    controller?.lobby();
    set({ role: StreamRole.LOBBY, isKicked: false, isScreenShare: false, opening: null });
  };

  const open = () => {
    isOpen = true;
    const join = async () => {
      const joined = await ServiceRegistry.VideoStream.join(channel, listeners);
      if (!isOpen) return joined.close();
      controller = joined;
      if (state.limit === null) set({ limit: joined.limit });
      if (!state.sid) onConnectionState('connecting');
    };
    join().catch((error) => {
      CrashReporter.report(error);
      onConnectionState('failed');
    });
    // Nobody knows that a page behind another one still films.
    const taken = onPageNews('session', leave);
    return () => {
      isOpen = false;
      taken.remove();
      controller?.close();
      if (state.stream) stopStream(state.stream);
      set({ opening: null });
    };
  };

  const watch = () => {
    controller?.watch();
    set({ role: StreamRole.WATCHER, isKicked: false, isScreenShare: false, opening: null });
  };

  const record = async (source: Source) => {
    if (source === 'camera') return getUserMedia({ audio: true, video: { deviceId: camera } });
    const voice = await getUserMedia({ audio: true });
    try {
      const screen = await getDisplayMedia();
      const [track] = voice.getAudioTracks();
      if (track) screen.addTrack(track);
      return screen;
    } catch (error) {
      stopStream(voice);
      throw error;
    }
  };

  /** A camera is pulled out, or the system's own button ends the sharing: nobody shall look at a frozen picture. */
  const followEnd = (stream: MediaStream) =>
    stream.getVideoTracks().forEach((track) => track.addEventListener('ended', () => own === stream && watch()));

  const broadcast = async (source: Source) => {
    if (state.opening?.source === source) return;
    const opening = { source };
    set({ opening });
    const stream = await record(source).catch(() => undefined);
    const isWanted = state.opening === opening;
    const [video] = stream?.getVideoTracks() ?? [];
    if (!isWanted || !stream || !video) {
      if (stream) stopStream(stream);
      if (isWanted) set({ opening: null, notification: NO_ACCESS });
      return;
    }
    const [audio] = stream.getAudioTracks();
    if (source === 'camera') camera = video.getSettings().deviceId;
    if (audio) audio.enabled = !state.isMicMute;
    own = stream;
    followEnd(stream);
    if (state.role === StreamRole.BROADCASTER) controller?.replaceStream(stream);
    else controller?.broadcast(stream);
    set({ role: StreamRole.BROADCASTER, isScreenShare: source === 'screen', isKicked: false, opening: null });
  };

  let isSwitching = false;
  const changeCamera = async () => {
    const stream = own;
    if (!stream || isSwitching) return;
    isSwitching = true;
    await switchCamera(stream).catch(() => set({ notification: NO_ACCESS }));
    isSwitching = false;
    const [video] = stream.getVideoTracks();
    if (!isOpen || state.stream !== stream) stopStream(stream);
    else if (video?.readyState !== 'live') watch();
    else {
      camera = video.getSettings().deviceId;
      followEnd(stream);
    }
  };

  return {
    getState: () => state,
    subscribe: (listener: () => void) => changed.add(listener).remove,
    /** Comes into the room; what it gives leaves it again. */
    open,
    watch,
    /** Begins to broadcast, changes from the screen to the camera, or ends what the camera sends. */
    toggleCamera: () => (state.role === StreamRole.BROADCASTER && !state.isScreenShare ? watch() : void broadcast('camera')),
    togglePresent: () => (isSharing(state) ? watch() : void broadcast('screen')),
    leave,
    toggleMicrophone: () => {
      const isMicMute = !state.isMicMute;
      enable(state.stream?.getAudioTracks().slice(0, 1) ?? [], !isMicMute);
      set({ isMicMute });
    },
    toggleSound: () => {
      const isStreamMute = !state.isStreamMute;
      enable(state.stream?.getAudioTracks() ?? [], !isStreamMute);
      set({ isStreamMute });
    },
    switchCamera: () => void changeCamera(),
    clearNotification: () => set({ notification: null }),
    kick: (sid: string) => controller?.kick(sid),
    getStats: async (request: string | null) => controller?.getStats(request),
  };
};

export type Call = ReturnType<typeof createCall>;
