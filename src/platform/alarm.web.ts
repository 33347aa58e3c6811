const gestures = ['pointerdown', 'touchend', 'keydown'] as const;
let context: AudioContext | undefined;
let silence: (() => void) | undefined;

const listen = () => gestures.forEach((name) => globalThis.window?.addEventListener?.(name, wake, true));
const rest = () => {
  if (silence) return;
  gestures.forEach((name) => window.removeEventListener(name, wake, true));
  context?.suspend().catch(() => undefined);
};
const wake = () => {
  if (!globalThis.AudioContext) return;
  context ??= new AudioContext();
  context.resume().then(rest, () => undefined);
};
// A page may play only after it has been touched, and in Safari only what has run with a touch: then the alarm may begin by itself.
// The first contact of a finger is not enough yet, so this goes on until it has run.
listen();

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
    silence = () => {
      stopSiren();
      clearInterval(shaking);
    };
    // An alarm from before the first touch starts with that.
    listen();
    wake();
  },
  stop() {
    silence?.();
    silence = undefined;
    if (context?.state === 'running') rest();
  },
};
