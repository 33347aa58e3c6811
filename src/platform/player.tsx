import { useEventListener } from 'expo';
import { useVideoPlayer, VideoView, type VideoPlayer } from 'expo-video';
import { useEffect, useImperativeHandle } from 'react';
import type { PlayerProps } from './playerTypes';

export type { LoadReport, PlayerHandle, PlayerProps } from './playerTypes';

const change = (player: VideoPlayer, values: { muted?: boolean; currentTime?: number }) => void Object.assign(player, values);

/** Plays a film or a sound, and goes back to its start when it has ended. */
export const Player = ({ ref, url, paused, muted, controls, style, ...on }: PlayerProps) => {
  const player = useVideoPlayer(url, (created) => {
    created.timeUpdateEventInterval = 1;
    created.audioMixingMode = 'mixWithOthers';
    created.bufferOptions = { preferredForwardBufferDuration: 50, minBufferForPlayback: 2.5 };
    if (!paused) created.play();
  });
  useEffect(() => change(player, { muted }), [player, muted]);
  useImperativeHandle(
    ref,
    () => ({
      pause: () => player.pause(),
      resume: () => player.play(),
      seek: (currentTime) => change(player, { currentTime }),
    }),
    [player],
  );
  useEventListener(player, 'sourceLoad', ({ duration, availableVideoTracks: [track] }) =>
    on.onLoad({ duration, naturalSize: track?.size ?? { width: 0, height: 0 } }),
  );
  useEventListener(player, 'playingChange', on.onPlaybackStateChange);
  useEventListener(player, 'timeUpdate', ({ currentTime }) => on.onProgress(currentTime));
  useEventListener(player, 'statusChange', ({ status }) => status === 'error' && on.onError());
  useEventListener(player, 'playToEnd', () => {
    player.pause();
    change(player, { currentTime: 0 });
    on.onProgress(0);
  });
  return (
    <VideoView player={player} nativeControls={controls} contentFit="contain" onFirstFrameRender={on.onReadyForDisplay} style={style} />
  );
};
