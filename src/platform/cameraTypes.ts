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
  formats: CameraFormat[];
}

export interface CameraProps {
  device: CameraDevice;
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

export const createDevices = (maxZoom: number): Record<CameraPosition, CameraDevice> => ({
  back: { position: 'back', minZoom: 1, maxZoom, neutralZoom: 1, formats },
  front: { position: 'front', minZoom: 1, maxZoom, neutralZoom: 1, formats },
});

export const within = (factor: number, { minZoom, maxZoom }: CameraDevice) => Math.min(Math.max(factor, minZoom), maxZoom);
