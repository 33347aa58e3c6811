import { CrashReporter } from '../../platform/crash';
import { getStats, openLink, sendStream, stopStream } from '../../platform/webrtc';
import type { Membership, StreamStats } from './types';

interface Callback {
  /** Whether that member still waits for the pictures of this device. */
  shouldReconnect: (id: string) => boolean;
  setStream: (stream: MediaStream | null) => void;
  sendOffer: (id: string, description: RTCSessionDescriptionInit) => void;
  sendAnswer: (id: string, description: RTCSessionDescriptionInit) => void;
  sendCandidate: (id: string, candidate: RTCIceCandidateInit) => void;
}

/** What the roles in a call have in common: links to other devices, set up through the signalling service. */
abstract class RTCManager {
  constructor(
    protected readonly sessionId: string,
    protected stream: MediaStream | null,
    private readonly config: RTCConfiguration,
    protected readonly callback: Callback,
  ) {}

  protected open(id: string) {
    const link = openLink(this.config);
    link.addEventListener('icecandidate', ({ candidate }) => {
      if (candidate) this.callback.sendCandidate(id, candidate);
    });
    return link;
  }
}

/** Nobody waits for a link that is closed while it is being set up. */
const setUp = async (link: RTCPeerConnection, work: () => Promise<void>) => {
  try {
    await work();
  } catch (error) {
    if (link.signalingState !== 'closed') CrashReporter.report(error);
  }
};

// Some come too late, for a link that another one has replaced.
const addCandidate = (link: RTCPeerConnection, candidate: RTCIceCandidateInit) => link.addIceCandidate(candidate).catch(() => undefined);

const OFFER = { offerToReceiveAudio: true, offerToReceiveVideo: true, voiceActivityDetection: true };

/** Sends the stream of this device to every watcher. */
export class Broadcast extends RTCManager {
  private readonly links = new Map<string, RTCPeerConnection>();
  /** Those whose offer has no answer yet. A link itself knows of its answer too late: a bad line brings several at once. */
  private readonly offered = new WeakSet<RTCPeerConnection>();

  onMembershipUpdate(patch: Membership) {
    for (const { id, role } of Object.values(patch)) {
      if (role === 'none' || role === 'lobby') this.drop(id);
      else if (role === 'watcher' && id !== this.sessionId && !this.links.has(id)) this.connect(id);
    }
  }

  onAnswer(id: string, description: RTCSessionDescriptionInit) {
    const link = this.links.get(id);
    if (!link) return;
    // A second answer to one offer: the first was still meant for the link before this one, and has led it astray.
    if (!this.offered.delete(link)) {
      this.drop(id);
      this.connect(id);
    } else void setUp(link, () => link.setRemoteDescription(description));
  }

  async onCandidate(id: string, candidate: RTCIceCandidateInit) {
    const link = this.links.get(id);
    if (link) await addCandidate(link, candidate);
  }

  replaceStream(stream: MediaStream) {
    const watchers = [...this.links.keys()];
    this.close();
    this.stream = stream;
    watchers.forEach((id) => this.connect(id));
  }

  close() {
    this.dropAll();
    if (this.stream) stopStream(this.stream);
  }

  /** What was sent is still recorded. */
  dropAll() {
    for (const id of this.links.keys()) this.drop(id);
  }

  async getStats(watcher?: string | null): Promise<StreamStats> {
    const link = this.links.get(watcher ?? '');
    const peerConnection = link && this.stream && (await getStats(link, this.stream.getVideoTracks()[0]));
    const data = { peerConnections: [...this.links.keys()], ...(peerConnection && { peerConnection }) };
    return { role: 2, signalId: this.sessionId, remoteSignalId: watcher, data };
  }

  private connect(id: string) {
    const link = this.open(id);
    this.links.set(id, link);
    if (this.stream) sendStream(link, this.stream);
    link.addEventListener('connectionstatechange', () => {
      if (link.connectionState !== 'disconnected' || this.links.get(id) !== link) return;
      if (this.callback.shouldReconnect(id)) void this.offer(id, link, { iceRestart: true });
      else this.drop(id);
    });
    void this.offer(id, link, OFFER);
  }

  private offer(id: string, link: RTCPeerConnection, options: RTCOfferOptions) {
    return setUp(link, async () => {
      await link.setLocalDescription(await link.createOffer(options));
      this.offered.add(link);
      this.callback.sendOffer(id, link.localDescription!);
    });
  }

  private drop(id: string) {
    this.links.get(id)?.close();
    this.links.delete(id);
  }
}

/** Receives the stream of whoever broadcasts. */
export class Watch extends RTCManager {
  private remoteSignalId: string | null = null;
  private link?: RTCPeerConnection;
  private videoTrack?: MediaStreamTrack;

  onOffer(id: string, offer: RTCSessionDescriptionInit) {
    this.close();
    this.remoteSignalId = id;
    // Before anything is waited for: the first candidates follow the offer at once.
    const link = this.open(id);
    this.link = link;
    link.addEventListener('track', ({ streams: [stream] }) => {
      if (!stream) return;
      [this.videoTrack] = stream.getVideoTracks();
      this.callback.setStream(stream);
    });
    void setUp(link, async () => {
      await link.setRemoteDescription(offer);
      await link.setLocalDescription(await link.createAnswer());
      if (this.link === link) this.callback.sendAnswer(id, link.localDescription!);
    });
  }

  async onCandidate(_id: string, candidate: RTCIceCandidateInit) {
    if (!this.link) throw new Error('No PeerConnection');
    await addCandidate(this.link, candidate);
  }

  onMembershipUpdate(patch: Membership) {
    const remote = patch[this.remoteSignalId ?? ''];
    if (!remote || remote.role === 'broadcaster') return;
    this.close();
    this.callback.setStream(null);
  }

  close() {
    this.link?.close();
    this.link = undefined;
    this.videoTrack = undefined;
  }

  async getStats(): Promise<StreamStats> {
    const data = this.link && (await getStats(this.link, this.videoTrack));
    return { role: 1, signalId: this.sessionId, remoteSignalId: this.remoteSignalId, data };
  }
}
