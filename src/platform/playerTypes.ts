import type { Ref } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export type PlayerHandle = { pause: () => void; resume: () => void; seek: (seconds: number) => void };

/** Of a sound both sides are 0. */
export type LoadReport = { duration: number; naturalSize: { width: number; height: number } };

export type PlayerProps = {
  ref?: Ref<PlayerHandle>;
  url: string;
  /** Only how it begins; after that the handle decides. */
  paused: boolean;
  muted: boolean;
  /** The system's own buttons. */
  controls: boolean;
  onLoad: (report: LoadReport) => void;
  onPlaybackStateChange: (state: { isPlaying: boolean }) => void;
  /** The first picture is there. */
  onReadyForDisplay: () => void;
  /** The position in seconds, about once a second. */
  onProgress: (seconds: number) => void;
  onError: () => void;
  style?: StyleProp<ViewStyle>;
};
