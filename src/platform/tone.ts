import { createAudioPlayer } from 'expo-audio';
import type { Tone } from './toneTypes';

// Their sounds are those of TONES.
const FILES: Record<Tone, number> = {
  txStart: require('./tones/txStart.wav'),
  rxStart: require('./tones/rxStart.wav'),
  rxEnd: require('./tones/rxEnd.wav'),
};

export const playTone = (tone: Tone) => {
  const player = createAudioPlayer(FILES[tone]);
  const subscription = player.addListener('playbackStatusUpdate', ({ didJustFinish }) => {
    if (!didJustFinish) return;
    subscription.remove();
    // One that is only removed keeps its memory.
    player.remove();
    player.release();
  });
  player.play();
};
