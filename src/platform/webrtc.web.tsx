import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import { AudioDeviceManager } from './audioDevices';
import { nameVideoRecords, type StatsReport, type StreamViewProps } from './webrtcTypes';

export type { StatsReport, StreamViewProps } from './webrtcTypes';

/** What this device records, and through what its pictures leave. */
const senders = new WeakMap<MediaStream, RTCRtpSender[]>();

const recorded = async (opening: Promise<MediaStream>) => {
  const stream = await opening;
  senders.set(stream, []);
  return stream;
};

// A page without a secure origin has no devices, and some browsers cannot record a screen: both fail like a refusal.
export const getUserMedia = async ({ audio, video }: MediaStreamConstraints) => {
  const open = (sound: typeof audio) => navigator.mediaDevices.getUserMedia({ audio: sound, video });
  const { address } = AudioDeviceManager.microphone();
  if (audio !== true || !address) return recorded(open(audio));
  // The chosen microphone may have been unplugged.
  const withAny = (error: Error) => (error.name === 'OverconstrainedError' ? open(true) : Promise.reject(error));
  return recorded(open({ deviceId: { exact: address } }).catch(withAny));
};
export const getDisplayMedia = async () => recorded(navigator.mediaDevices.getDisplayMedia());

export const stopStream = (stream: MediaStream) => stream.getTracks().forEach((track) => track.stop());

export const openLink = (configuration: RTCConfiguration) => new RTCPeerConnection(configuration);

export const sendStream = (link: RTCPeerConnection, stream: MediaStream) => {
  for (const track of stream.getTracks()) {
    const sender = link.addTrack(track, stream);
    if (track.kind === 'video') senders.get(stream)?.push(sender);
  }
};

export const getStats = async (link: RTCPeerConnection, track?: MediaStreamTrack): Promise<StatsReport> =>
  nameVideoRecords(await link.getStats(track));

/** The camera on the other side of a phone, or a computer's next one; nothing when there is no other. */
const otherCamera = async (track: MediaStreamTrack): Promise<MediaTrackConstraints | undefined> => {
  const { facingMode, deviceId } = track.getSettings();
  if (facingMode) return { facingMode: { exact: facingMode === 'user' ? 'environment' : 'user' } };
  const cameras = (await navigator.mediaDevices.enumerateDevices()).filter(({ kind }) => kind === 'videoinput');
  const next = cameras[(cameras.findIndex((camera) => camera.deviceId === deviceId) + 1) % cameras.length];
  return next && next.deviceId !== deviceId ? { deviceId: { exact: next.deviceId } } : undefined;
};

/** A browser's track keeps its camera, so the other camera's takes its place wherever it is seen. */
export const switchCamera = async (stream: MediaStream) => {
  for (const track of stream.getVideoTracks()) {
    const { deviceId } = track.getSettings();
    const other = await otherCamera(track);
    if (!other) continue;
    const open = (video: MediaTrackConstraints) => navigator.mediaDevices.getUserMedia({ video });
    // Most phones open one camera at a time.
    track.stop();
    const opened = await open(other).catch(() => open({ deviceId }));
    const [replacement] = opened.getVideoTracks();
    stream.removeTrack(track);
    stream.addTrack(replacement);
    // Some of the links may have been closed.
    await Promise.allSettled((senders.get(stream) ?? []).map((sender) => sender.replaceTrack(replacement)));
  }
};

/** The pictures and the sound of a stream. One's own is silent, or the microphone would hear itself. */
export const StreamView = ({ stream, style, onStart }: StreamViewProps) => {
  const video = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    const element = video.current!;
    element.srcObject = stream;
    const release = AudioDeviceManager.carry(element);
    return () => {
      release();
      element.srcObject = null;
    };
  }, [stream]);
  return (
    <View style={style}>
      <video
        ref={video}
        autoPlay
        playsInline
        onPlaying={onStart}
        muted={senders.has(stream)}
        style={{ width: '100%', height: '100%', objectFit: 'contain' }}
      />
    </View>
  );
};
