/*
 * Plays a film or a sound through expo-video and passes the player's events on to the callbacks in
 * the props. Once the source has loaded, a small thumbnail shows whether the film is turned, and
 * only then is onLoad called.
 */
import { useEventListener } from 'expo';
import { useVideoPlayer, VideoView, type VideoPlayer } from 'expo-video';
import { useEffect, useImperativeHandle } from 'react';
import type { LoadReport, PlayerProps } from './playerTypes';

export type { LoadReport, PlayerHandle, PlayerProps } from './playerTypes';

/**
 * The void matters to the effect below: React would take a returned player for a cleanup function.
 */
const change = (player: VideoPlayer, values: { muted?: boolean; currentTime?: number }) => void Object.assign(player, values);

type Size = LoadReport['naturalSize'];

/** The system tells how a film lies in its file. Those of a phone that was held upright are turned only when they are shown. */
const uprightSize = async (player: VideoPlayer, lying: Size): Promise<Size> => {
  const [picture] = await player.generateThumbnailsAsync(0, { maxWidth: 100, maxHeight: 100 });
  // A film lying as 1920 × 1080 with a thumbnail of 56 × 100 differs in shape, so its sides are
  // swapped to 1080 × 1920.
  const isTurned = picture.width > picture.height !== lying.width > lying.height;
  picture.release();
  return isTurned ? { width: lying.height, height: lying.width } : lying;
};

/** Plays a film or a sound, and goes back to its start when it has ended. */
export const Player = ({ ref, url, paused, muted, controls, style, ...on }: PlayerProps) => {
  const player = useVideoPlayer(url, (created) => {
    created.timeUpdateEventInterval = 1;
    created.audioMixingMode = 'mixWithOthers';
    created.bufferOptions = { preferredForwardBufferDuration: 50, minBufferForPlayback: 2.5 };
    // Read only when a player is created; later changes of paused do nothing here.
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
  useEventListener(player, 'sourceLoad', ({ duration, availableVideoTracks: [track] }) => {
    const tell = (naturalSize: Size) => on.onLoad({ duration, naturalSize });
    // When no thumbnail can be made, the size in the file is told, so onLoad is still called.
    if (track) uprightSize(player, track.size).then(tell, () => tell(track.size));
    else tell({ width: 0, height: 0 });
  });
  useEventListener(player, 'playingChange', on.onPlaybackStateChange);
  useEventListener(player, 'timeUpdate', ({ currentTime }) => on.onProgress(currentTime));
  useEventListener(player, 'statusChange', ({ status }) => status === 'error' && on.onError());
  // Paused before going back, so that it does not play again from the start; the position 0 is
  // told at once.
  useEventListener(player, 'playToEnd', () => {
    player.pause();
    change(player, { currentTime: 0 });
    on.onProgress(0);
  });
  return (
    <VideoView player={player} nativeControls={controls} contentFit="contain" onFirstFrameRender={on.onReadyForDisplay} style={style} />
  );
};
