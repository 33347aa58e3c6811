import { useEffect } from 'react';
import {
  mediaDevices,
  RTCPeerConnection as NativePeerConnection,
  RTCView,
  type MediaStream as NativeStream,
  type MediaStreamTrack as NativeTrack,
} from 'react-native-webrtc';
import { AudioDeviceManager } from './audioDevices';
import { nameVideoRecords, type StatsReport, type StreamViewProps } from './webrtcTypes';

export type { StatsReport, StreamViewProps } from './webrtcTypes';

// The package offers what a browser does, under types of its own.
const native = (stream: MediaStream) => stream as unknown as NativeStream;
const standard = (stream: unknown) => stream as MediaStream;

export const getUserMedia = async (wanted: MediaStreamConstraints) =>
  standard(await mediaDevices.getUserMedia(wanted as Parameters<typeof mediaDevices.getUserMedia>[0]));
export const getDisplayMedia = async () => standard(await mediaDevices.getDisplayMedia({}));

/** A camera that is only stopped keeps its memory here. */
export const stopStream = (stream: MediaStream) => {
  stream.getTracks().forEach((track) => track.stop());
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
