/** What sounds as somebody begins or ends to talk: the pitches of each, in hertz. */
export const TONES = { txStart: [660, 880], rxStart: [880], rxEnd: [660, 440] };
export type Tone = keyof typeof TONES;
export const NOTE_MS = 90;
