import type { Ref } from 'react';
import type { Animated, StyleProp, ViewStyle } from 'react-native';

export type CameraPosition = 'back' | 'front';

export interface CameraFormat {
  photoWidth: number;
  photoHeight: number;
  videoWidth: number;
  videoHeight: number;
}

export interface CameraDevice {
  position: CameraPosition;
  minZoom: number;
  maxZoom: number;
  neutralZoom: number;
  /** It flashes for a photo. */
  hasFlash: boolean;
  /** Its light can stay on. */
  hasTorch: boolean;
  formats: CameraFormat[];
}

export interface Photo {
  path: string;
  /** In pixels. */
  width: number;
  height: number;
}

export interface Video {
  path: string;
  /** Whoever sends the file deletes it then. */
  isTempFile: true;
}

export interface RecordingOptions {
  torch: boolean;
  onRecordingStarted: () => void;
  /** Also when something else than `stopRecording` has ended it: the camera's screen has gone, or the app is in the background. */
  onRecordingFinished: (video: Video) => void;
  onRecordingError: (error: unknown) => void;
}

export interface CameraHandle {
  takePhoto(): Promise<Photo>;
  startRecording(options: RecordingOptions): void;
  stopRecording(): void;
}

export interface CameraProps {
  ref?: Ref<CameraHandle>;
  device: CameraDevice;
  /** What it takes; photos unless it says otherwise. */
  mode?: 'image' | 'video';
  /** The size of what it takes. With one, the whole picture is shown; otherwise it fills the view. */
  format?: CameraFormat;
  /** For photos. */
  flash?: 'off' | 'on' | 'auto';
  /** Whether videos have sound; nothing leaves it to the device. */
  audio?: boolean;
  /** A factor between the device's bounds. The picture follows it without its owner being drawn anew. */
  zoom?: Animated.Value;
  /** The QR codes of one look at the picture, again and again while they are in sight. */
  onCodesRead?: (codes: { value: string }[]) => void;
  style?: StyleProp<ViewStyle>;
}

const sizes = [
  [3840, 2160],
  [1920, 1080],
  [1280, 720],
  [854, 480],
];

/** Neither system tells what a camera can do before it runs, so these are the sizes that cameras share. */
const formats = sizes.map(([width, height]) => ({ photoWidth: width, photoHeight: height, videoWidth: width, videoHeight: height }));

export const createDevice = (position: CameraPosition, maxZoom: number, hasLight: boolean): CameraDevice => ({
  position,
  minZoom: 1,
  maxZoom,
  neutralZoom: 1,
  hasFlash: hasLight,
  hasTorch: hasLight,
  formats,
});

export const within = (factor: number, { minZoom, maxZoom }: CameraDevice) => Math.min(Math.max(factor, minZoom), maxZoom);
