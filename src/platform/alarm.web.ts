const gestures = ['pointerdown', 'touchend', 'keydown'] as const;
let context: AudioContext | undefined;
let silence: (() => void) | undefined;

// A page may play only after it has been touched; an alarm that came earlier starts with the next touch.
const wake = () => {
  context?.resume().catch(() => undefined);
};

const siren = (audio: AudioContext) => {
  const tone = new OscillatorNode(audio, { type: 'square', frequency: 820 });
  const swing = new OscillatorNode(audio, { type: 'square', frequency: 1.6 });
  const depth = new GainNode(audio, { gain: 180 });
  const volume = new GainNode(audio, { gain: 0.4 });
  swing.connect(depth).connect(tone.frequency);
  tone.connect(volume).connect(audio.destination);
  tone.start();
  swing.start();
  return () => {
    tone.stop();
    swing.stop();
    volume.disconnect();
  };
};

/** The alarm sounds until it is stopped; starting it twice changes nothing. */
export const alarm = {
  start(vibrate: boolean) {
    if (silence || !globalThis.AudioContext) return;
    context ??= new AudioContext();
    const stopSiren = siren(context);
    const shake = () => vibrate && navigator.vibrate?.(500);
    const shaking = setInterval(shake, 1000);
    gestures.forEach((name) => window.addEventListener(name, wake, true));
    wake();
    silence = () => {
      stopSiren();
      clearInterval(shaking);
      gestures.forEach((name) => window.removeEventListener(name, wake, true));
      context?.suspend().catch(() => undefined);
    };
  },
  stop() {
    silence?.();
    silence = undefined;
  },
};
