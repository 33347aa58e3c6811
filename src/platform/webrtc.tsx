import { useEffect } from 'react';
import {
  mediaDevices,
  RTCPeerConnection as NativePeerConnection,
  RTCView,
  type MediaStream as NativeStream,
  type MediaStreamTrack as NativeTrack,
} from 'react-native-webrtc';
import { AppState } from './appState';
import { AudioDeviceManager } from './audioDevices';
import { Background } from './background';
import { CrashReporter } from './crash';
import { nameVideoRecords, type StatsReport, type StreamViewProps } from './webrtcTypes';

export type { StatsReport, StreamViewProps } from './webrtcTypes';

// The package offers what a browser does, under types of its own.
const native = (stream: MediaStream) => stream as unknown as NativeStream;
const standard = (stream: unknown) => stream as MediaStream;

/** Of the microphone and the camera. */
const recorded = new Set<MediaStreamTrack>();
const isRecorded = (wanted: string) => [...recorded].some(({ kind }) => kind === wanted);

const changeRecorded = (change: () => void) => {
  change();
  try {
    Background.record(isRecorded('audio'), isRecorded('video'));
  } catch (error) {
    // It goes on for as long as the app is seen.
    CrashReporter.report(error);
  }
};

// The system may have taken the camera meanwhile, and tells nobody: others would see the last picture for good.
AppState.add((to) => {
  if (to !== 'active') return;
  for (const track of recorded) {
    if (track.kind !== 'video' || !track.enabled) continue;
    track.enabled = false;
    track.enabled = true;
  }
});

export const getUserMedia = async (wanted: MediaStreamConstraints) => {
  const stream = standard(await mediaDevices.getUserMedia(wanted as Parameters<typeof mediaDevices.getUserMedia>[0]));
  changeRecorded(() => stream.getTracks().forEach((track) => recorded.add(track)));
  return stream;
};
export const getDisplayMedia = async () => standard(await mediaDevices.getDisplayMedia({}));

/** A camera that is only stopped keeps its memory here. */
export const stopStream = (stream: MediaStream) => {
  const tracks = stream.getTracks();
  tracks.forEach((track) => track.stop());
  if (tracks.some((track) => recorded.has(track))) changeRecorded(() => tracks.forEach((track) => recorded.delete(track)));
  native(stream).release();
};

export const openLink = (configuration: RTCConfiguration) =>
  new NativePeerConnection(configuration as ConstructorParameters<typeof NativePeerConnection>[0]) as unknown as RTCPeerConnection;

export const sendStream = (link: RTCPeerConnection, stream: MediaStream) =>
  stream.getTracks().forEach((track) => link.addTrack(track, stream));

export const getStats = async (link: RTCPeerConnection, track?: MediaStreamTrack): Promise<StatsReport> =>
  nameVideoRecords(await link.getStats(track));

export const switchCamera = async (stream: MediaStream) => {
  for (const track of native(stream).getVideoTracks() as NativeTrack[]) {
    const { width, height, frameRate, facingMode } = track.getSettings();
    await track.applyConstraints({ width, height, frameRate, facingMode: facingMode === 'user' ? 'environment' : 'user' });
  }
};

/** The pictures of a stream; its sound is heard wherever it is shown. */
export const StreamView = ({ stream, style, onStart }: StreamViewProps) => {
  useEffect(() => AudioDeviceManager.carry(stream), [stream]);
  return <RTCView streamURL={native(stream).toURL()} objectFit="contain" style={style} onDimensionsChange={onStart} />;
};
