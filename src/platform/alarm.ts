import { createAudioPlayer, setAudioModeAsync, type AudioPlayer } from 'expo-audio';
import { Vibration } from 'react-native';
import { CrashReporter } from './crash';
import { endSound } from './sound';

let player: AudioPlayer | undefined;

/** The alarm sounds until it is stopped; starting it twice changes nothing. */
export const alarm = {
  start(vibrate: boolean) {
    if (player) return;
    setAudioModeAsync({ playsInSilentMode: true, shouldPlayInBackground: true, interruptionMode: 'duckOthers' }).catch(
      CrashReporter.report,
    );
    player = createAudioPlayer(require('./alarm.wav'));
    player.loop = true;
    player.play();
    if (vibrate) Vibration.vibrate([0, 500, 500], true);
  },
  stop() {
    if (player) endSound(player);
    player = undefined;
    Vibration.cancel();
  },
};
