/*
 * Plays a tone as a row of oscillator notes in an audio context made for that one call, which is
 * given back when the last note ends.
 */
import { AudioDeviceManager } from './audioDevices';
import { NOTE_MS, TONES, type Tone } from './toneTypes';

export const playTone = (tone: Tone) => {
  if (!globalThis.AudioContext) return;
  const context = new AudioContext();
  const release = AudioDeviceManager.carry(context);
  const end = () => {
    release();
    context.close().catch(() => undefined);
  };
  const volume = new GainNode(context, { gain: 0.3 });
  volume.connect(context.destination);
  const notes = TONES[tone].map((frequency, index) => {
    const note = new OscillatorNode(context, { frequency });
    note.connect(volume);
    // Times are in seconds: the second note runs from 0.09 to 0.18, right after the first.
    note.start((index * NOTE_MS) / 1000);
    note.stop(((index + 1) * NOTE_MS) / 1000);
    return note;
  });
  notes[notes.length - 1].onended = end;
  // A page that nobody has touched yet may not play, and the moment passes.
  if (context.state === 'suspended') setTimeout(() => context.state === 'suspended' && end(), 1000);
};
