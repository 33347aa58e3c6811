import { useImperativeHandle, useRef } from 'react';
import { View } from 'react-native';
import type { PlayerProps } from './playerTypes';

export type { LoadReport, PlayerHandle, PlayerProps } from './playerTypes';

/** Plays a film or a sound, and goes back to its start when it has ended. */
export const Player = ({ ref, url, paused, muted, controls, style, ...on }: PlayerProps) => {
  const element = useRef<HTMLVideoElement>(null);
  useImperativeHandle(
    ref,
    () => ({
      pause: () => element.current?.pause(),
      // A browser may want a touch first: then it stays paused, and the button shows it.
      resume: () => void element.current?.play().catch(() => undefined),
      seek: (seconds) => {
        if (element.current) element.current.currentTime = seconds;
      },
    }),
    [],
  );
  const load = ({ duration, videoWidth: width, videoHeight: height }: HTMLVideoElement) =>
    on.onLoad({ duration, naturalSize: { width, height } });
  return (
    <View style={style}>
      <video
        ref={element}
        src={url}
        autoPlay={!paused}
        muted={muted}
        controls={controls}
        playsInline
        style={{ width: '100%', height: '100%', objectFit: 'contain' }}
        onLoadedMetadata={({ currentTarget }) => {
          if (Number.isFinite(currentTarget.duration)) load(currentTarget);
          // What a phone has recorded tells its length only at its end.
          else currentTarget.currentTime = Number.MAX_SAFE_INTEGER;
        }}
        onDurationChange={({ currentTarget }) => {
          if (currentTarget.currentTime <= 0 || !Number.isFinite(currentTarget.duration)) return;
          currentTarget.currentTime = 0;
          load(currentTarget);
        }}
        onLoadedData={({ currentTarget }) => currentTarget.videoWidth > 0 && on.onReadyForDisplay()}
        onPlaying={() => on.onPlaybackStateChange({ isPlaying: true })}
        onPause={() => on.onPlaybackStateChange({ isPlaying: false })}
        onTimeUpdate={({ currentTarget }) => on.onProgress(currentTarget.currentTime)}
        onEnded={({ currentTarget }) => {
          currentTarget.currentTime = 0;
        }}
        onError={on.onError}
      />
    </View>
  );
};
