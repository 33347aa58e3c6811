import type { AudioPlayer } from 'expo-audio';

/** A player that is only removed sounds on, and keeps other apps quiet, until its memory is collected. */
export const endSound = (player: AudioPlayer) => {
  player.pause();
  player.remove();
  player.release();
};
