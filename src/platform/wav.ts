/**
 * Builds the 44 bytes that precede raw sound in a WAV file. Numbers are little-endian, while the
 * four-letter marks are written big-endian to keep their letters in order.
 */
const HEADER = 44;
const BYTES = 2;

const letters = (text: string) => new DataView(Uint8Array.from(text, (letter) => letter.charCodeAt(0)).buffer).getUint32(0);

/** What stands before so many bytes of sound: one channel, 16 bits a sample. */
export const wavHeader = (size: number, rate: number): Uint8Array<ArrayBuffer> => {
  const header = new DataView(new ArrayBuffer(HEADER));
  header.setUint32(0, letters('RIFF'));
  // Counts what follows this field: 1000 bytes of sound give 1036.
  header.setUint32(4, HEADER - 8 + size, true);
  header.setUint32(8, letters('WAVE'));
  header.setUint32(12, letters('fmt '));
  header.setUint32(16, 16, true);
  header.setUint16(20, 1, true);
  header.setUint16(22, 1, true);
  header.setUint32(24, rate, true);
  header.setUint32(28, rate * BYTES, true);
  header.setUint16(32, BYTES, true);
  header.setUint16(34, BYTES * 8, true);
  header.setUint32(36, letters('data'));
  header.setUint32(40, size, true);
  return new Uint8Array(header.buffer);
};
